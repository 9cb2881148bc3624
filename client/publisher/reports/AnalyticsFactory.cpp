#include "client/publisher/AnalyticsFactory.hpp"

#include "client/publisher/reports/HalvaneLogger.hpp"

namespace Gushmere::Client {
namespace {

class HalvaneAnalyticsProvider : public IAnalyticsProvider {
public:
    void CustomEvent(const std::string& name, const Parameters& parameters) override {
        Send(name, parameters.empty() ? std::string() : parameters.front().second);
    }
    void CustomEvent(const std::string& name, const std::string&, const std::string& parameterValue) override {
        Send(name, parameterValue);
    }
    void CustomEvent(const std::string& name) override { Send(name, {}); }
    void LoginEvent() override {}  // account reports tell of both
    void OpenEvent() override {}

private:
    static void Send(const std::string& name, const std::string& value) {
        HalvaneLogger::Instance()->LogEvent(name, value);
    }
};

}  // namespace

IAnalyticsProvider* AnalyticsFactory::Instance() {
    static HalvaneAnalyticsProvider provider;
    return &provider;
}

}  // namespace Gushmere::Client
