#pragma once
#include <memory>
#include <string>

namespace Gushmere::Client {

// Takes events for the publisher.
class IHalvaneLogger {
public:
    virtual ~IHalvaneLogger() = default;
    virtual void LogEvent(const std::string& eventKey, const std::string& eventValue) = 0;
};

class HalvaneLogger {
public:
    // The one to use now. Until the channel is known, events are errors; then the channel decides for the whole run
    // which of the SDK's plugins delivers them.
    static std::shared_ptr<IHalvaneLogger> Instance();
};

}  // namespace Gushmere::Client
