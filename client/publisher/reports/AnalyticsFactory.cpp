/*
 * Hands out the running app's analytics provider, which is made on first request and then kept
 * among the app's members. Custom events pass through it to HalvaneLogger; if the SDK can't be
 * started, a DudAnalyticsProvider takes its place.
 */
#include "client/publisher/AnalyticsFactory.hpp"

#include <memory>

#include "base/Log.hpp"
#include "client/publisher/HalvaneWrapper.hpp"
#include "client/publisher/reports/HalvaneLogger.hpp"

namespace Gushmere::Client {
namespace {

class HalvaneAnalyticsProvider : public IAnalyticsProvider {
public:
    HalvaneAnalyticsProvider() { HalvaneWrapper::Instance(); }  // throws if the SDK can't be started

    void CustomEvent(const std::string& name, const Parameters& parameters) override {
        // Sends only the first parameter's value and drops its name: level=3, mode=hard becomes
        // "3". Without parameters the value is empty.
        HalvaneLogger::Instance()->LogEvent(name, parameters.empty() ? std::string() : parameters.front().second);
    }
    void LoginEvent() override {}  // not needed, because account reports already contain logins
    void OpenEvent() override {}
};

struct KeptProvider {
    std::unique_ptr<IAnalyticsProvider> Provider;
};

std::unique_ptr<IAnalyticsProvider> MakeProvider() {
    try {
        return std::make_unique<HalvaneAnalyticsProvider>();
    } catch (const std::exception& error) {
        Base::Log("AnalyticsFactory").Error("Could not initialize analytics provider. Using Dud. {}", error.what());
        return std::make_unique<DudAnalyticsProvider>();
    }
}

}  // namespace

IAnalyticsProvider* AnalyticsFactory::Instance() {
    auto& provider = GetRunningApp().Members.GetOrAdd<KeptProvider>().Provider;
    // A dud is kept too, so a failed start isn't tried again on later calls. The members own the
    // provider; callers only borrow it.
    if (!provider) provider = MakeProvider();
    return provider.get();
}

}  // namespace Gushmere::Client
