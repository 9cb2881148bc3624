#pragma once
#include <string>

#include "base/Fields.hpp"
#include "client/foundation/running/Singleton.hpp"

namespace Gushmere::Client {

struct ExceptionManagerConfig {
    GUSHMERE_MEMBERS((bool, Enabled), (std::string, Uri))  // where reports go
};

// Tells somebody of each failure that the game logs, where a configuration names an address for that. Nothing leaves
// the game without one: data/links.json has none.
class ExceptionManager : public Singleton<ExceptionManager> {
public:
    ~ExceptionManager();

    void GetConfig(const std::string& uri);  // a JSON text that lies there; until it has come, nobody is told
    // What failed, and where. A report's own failure is no news.
    void HandleException(const std::string& logString, const std::string& stackTrace) const;
    bool Enabled() const { return config.Enabled; }
    const std::string& Uri() const { return config.Uri; }

private:
    void Begin(ExceptionManagerConfig found);
    ExceptionManagerConfig config;
};

}  // namespace Gushmere::Client
