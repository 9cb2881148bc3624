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
    // Returns the logger for the current distribution channel. While the channel is unknown, this is a logger that only
    // logs errors. Once the channel is known, one of the SDK's plugins is chosen for the rest of the session.
    static std::shared_ptr<IHalvaneLogger> Instance();
};

}  // namespace Gushmere::Client
