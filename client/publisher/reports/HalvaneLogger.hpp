#pragma once
#include <memory>
#include <string>

namespace Gushmere::Client {

// The interface for sending events to the publisher.
class IHalvaneLogger {
public:
    virtual ~IHalvaneLogger() = default;
    virtual void LogEvent(const std::string& eventKey, const std::string& eventValue) = 0;
};

class HalvaneLogger {
public:
    // Returns the logger for the current distribution channel. While the channel is unknown, returns a logger that only
    // logs errors.
    static std::shared_ptr<IHalvaneLogger> Instance();
};

}  // namespace Gushmere::Client
