#pragma once
#include <string>
#include <utility>
#include <vector>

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

    // A JSON text that lies there. What fails until it has come is told then.
    void GetConfig(const std::string& uri);
    // What failed, and where. A report's own failure is no news.
    void HandleException(const std::string& logString, const std::string& stackTrace) const;
    bool Enabled() const { return config.Enabled; }
    const std::string& Uri() const { return config.Uri; }

private:
    void Listen();
    void Hear(const std::string& what, const std::string& where);
    void Begin(ExceptionManagerConfig found);
    ExceptionManagerConfig config;
    bool isListening = false, isAsking = false;
    std::vector<std::pair<std::string, std::string>> early;
};

}  // namespace Gushmere::Client
