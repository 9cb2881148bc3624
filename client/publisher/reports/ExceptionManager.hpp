#pragma once
#include <string>
#include <utility>
#include <vector>

#include "base/Fields.hpp"
#include "client/foundation/running/Singleton.hpp"

namespace Gushmere::Client {

struct ExceptionManagerConfig {
    GUSHMERE_MEMBERS((bool, Enabled), (std::string, Uri))  // Uri: the address to which reports are sent
};

// Sends reports of logged errors if a configuration provides an address for them. data/links.json has none, so by
// default nothing is sent.
class ExceptionManager : public Singleton<ExceptionManager> {
public:
    ~ExceptionManager();

    // Loads the configuration from a JSON file at this address. Errors that occur before it has arrived are reported
    // afterwards.
    void GetConfig(const std::string& uri);
    // Reports an error and its location. Errors of this class itself aren't reported.
    void HandleException(const std::string& logString, const std::string& stackTrace) const;
    bool Enabled() const { return config.Enabled; }
    const std::string& Uri() const { return config.Uri; }

private:
    void Listen();
    void ReceiveError(const std::string& what, const std::string& where);
    void Begin(ExceptionManagerConfig found);
    ExceptionManagerConfig config;
    bool isListening = false, isAsking = false;
    std::vector<std::pair<std::string, std::string>> early;
};

}  // namespace Gushmere::Client
