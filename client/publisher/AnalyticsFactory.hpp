#pragma once
#include <functional>
#include <string>
#include <utility>
#include <vector>

namespace Gushmere::Client {

// Reports named events about the game's use.
//
//   AnalyticsFactory::Instance()->CustomEvent("open_recap", "occasion", "7");
class IAnalyticsProvider {
public:
    using Parameters = std::vector<std::pair<std::string, std::string>>;

    virtual ~IAnalyticsProvider() = default;
    virtual void CustomEvent(const std::string& name, const Parameters& parameters) = 0;
    void CustomEvent(const std::string& name, const std::string& parameterKey, const std::string& parameterValue) {
        CustomEvent(name, {{parameterKey, parameterValue}});
    }
    void CustomEvent(const std::string& name) { CustomEvent(name, Parameters()); }
    virtual void LoginEvent() = 0;
    virtual void OpenEvent() = 0;
};

// Discards all events.
class DudAnalyticsProvider : public IAnalyticsProvider {
public:
    void CustomEvent(const std::string&, const Parameters&) override {}
    void LoginEvent() override {}
    void OpenEvent() override {}
};

// Sends events with all their parameters to a service. This edition has no such service.
class EngineAnalyticsProvider : public IAnalyticsProvider {
public:
    using Service = std::function<void(const std::string& name, const Parameters& parameters)>;
    explicit EngineAnalyticsProvider(Service service) : service(std::move(service)) {}
    void CustomEvent(const std::string& name, const Parameters& parameters) override { service(name, parameters); }
    void LoginEvent() override { service("login", {}); }
    void OpenEvent() override { service("app_open", {}); }

private:
    Service service;
};

class AnalyticsFactory {
public:
    static IAnalyticsProvider* Instance();  // returns the provider that receives the game's events
};

}  // namespace Gushmere::Client
