#pragma once
#include <string>
#include <utility>
#include <vector>

namespace Gushmere::Client {

// Named events of what is played.
//
//   AnalyticsFactory::Instance()->CustomEvent("open_recap", "occasion", "7");
class IAnalyticsProvider {
public:
    using Parameters = std::vector<std::pair<std::string, std::string>>;

    virtual ~IAnalyticsProvider() = default;
    virtual void CustomEvent(const std::string& name, const Parameters& parameters) = 0;
    virtual void CustomEvent(const std::string& name, const std::string& parameterKey,
                             const std::string& parameterValue) = 0;
    virtual void CustomEvent(const std::string& name) = 0;
    virtual void LoginEvent() = 0;
    virtual void OpenEvent() = 0;
};

class AnalyticsFactory {
public:
    static IAnalyticsProvider* Instance();  // of the publisher, which hears of each event only its first value
};

}  // namespace Gushmere::Client
