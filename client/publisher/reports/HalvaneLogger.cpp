/*
 * Chooses where events go: to a plugin of the publisher's SDK once the channel number is known,
 * and until then to the log as errors. The plugin logger is kept among the running app's members
 * and shared by later callers, while the error logger is made anew for each call.
 */
#include "client/publisher/reports/HalvaneLogger.hpp"

#include "base/Log.hpp"
#include "client/publisher/HalvaneSdkHelper.hpp"
#include "client/publisher/HalvaneWrapper.hpp"

namespace Gushmere::Client {
namespace {

constexpr Base::Log EventLog("HalvaneLogger");

class ErrorLogger : public IHalvaneLogger {
public:
    explicit ErrorLogger(std::string error) : _error(std::move(error)) {}
    // Logs that the event couldn't be reported. The event's value is left out, because it may be private.
    void LogEvent(const std::string& eventKey, const std::string& eventValue) override {
        EventLog.Error("{} with key '{}' ({} bytes)", _error, eventKey, eventValue.size());
    }

private:
    std::string _error;
};

class HalvanePluginLogger : public IHalvaneLogger {
public:
    explicit HalvanePluginLogger(std::string pluginName) : _pluginName(std::move(pluginName)) {}
    void LogEvent(const std::string& eventKey, const std::string& eventValue) override {
        // Logs the size instead of the value, as ErrorLogger does; only the SDK receives the value
        // itself.
        EventLog.Info("[HalvaneLogger] LogEvent: '{}', '{}' ({} bytes)", _pluginName, eventKey, eventValue.size());
        HalvaneWrapper::Instance()->EventReport(_pluginName, eventKey, eventValue);
    }

private:
    std::string _pluginName;
};

struct KeptLogger {
    std::shared_ptr<IHalvaneLogger> Plugin;
};

}  // namespace

std::shared_ptr<IHalvaneLogger> HalvaneLogger::Instance() {
    auto& kept = GetRunningApp().Members.GetOrAdd<KeptLogger>().Plugin;
    if (kept) return kept;
    const HalvaneSdkHelper& publisher = *HalvaneSdkHelper::Instance();
    // This logger isn't kept, so the next call checks the channel number again. A caller that
    // holds on to it would go on logging errors after the number is set.
    if (publisher.ChannelNumber.empty())
        return std::make_shared<ErrorLogger>("Attempting to log event before channel number is set");
    // The plugin is chosen once; a later change of the channel has no effect on the kept logger.
    return kept = std::make_shared<HalvanePluginLogger>(publisher.IsOverseas() ? "Kochava" : "LogMonitor");
}

}  // namespace Gushmere::Client
