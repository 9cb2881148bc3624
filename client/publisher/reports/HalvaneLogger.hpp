#pragma once
#include <memory>
#include <string>

namespace Gushmere::Client {

// Receives events for the publisher.
class IHalvaneLogger {
public:
    virtual ~IHalvaneLogger() = default;
    virtual void LogEvent(const std::string& eventKey, const std::string& eventValue) = 0;
};

class HalvaneLogger {
public:
    // Returns the logger for the current channel. Until the channel is known, events cause errors. Afterwards one of
    // the SDK's plugins is chosen for the rest of the session.
    static std::shared_ptr<IHalvaneLogger> Instance();
};

}  // namespace Gushmere::Client
