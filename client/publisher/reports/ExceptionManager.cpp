#include "client/publisher/reports/ExceptionManager.hpp"

#include <algorithm>
#include <cctype>

#include "client/foundation/running/Logging.hpp"
#include "core/records/JsonFields.hpp"
#include "engine/app/App.hpp"

namespace Gushmere::Client {
namespace {

constexpr Base::Log ReportLog("ExceptionManager");

// As the engine writes down what its guards have caught: "[Engine] Error: WHERE failed: WHAT".
void PassOn(std::string_view line) {
    constexpr std::string_view Begin = "[Engine] Error: ", Middle = " failed: ";
    const size_t middle = line.find(Middle);
    if (!line.starts_with(Begin) || middle == std::string_view::npos || !HasRunningApp()) return;
    const std::string where(line.substr(Begin.size(), middle - Begin.size()));
    const std::string what(line.substr(middle + Middle.size()));
    GetRunningApp().MainThread.Post([where, what] {
        if (const auto* reports = ExceptionManager::Instance()) reports->HandleException(what, where);
    });
}

}  // namespace

ExceptionManager::~ExceptionManager() {
    if (config.Enabled) Base::ConfigureLogging(EngineLogTarget("engine"));
}

void ExceptionManager::GetConfig(const std::string& uri) {
    GetRunningApp()
        .Http.Send({.Url = uri})
        .Then(Engine::NoOwner,
              [this](const Engine::HttpResponse& answer) { Begin(FromJson<ExceptionManagerConfig>(answer.Body)); })
        .Catch(Engine::NoOwner, [uri](const std::exception&) {
            ReportLog.Info(
                "[ExceptionManager] Could not load ExceptionManager config from '{}'. ExceptionManager will not be "
                "used.",
                uri);
        });
}

void ExceptionManager::Begin(ExceptionManagerConfig found) {
    config = std::move(found);
    if (!config.Enabled) return;
    ReportLog.Info("[ExceptionManager] Enabling exception manager on url '{}'", config.Uri);
    Base::ConfigureLogging([target = EngineLogTarget("engine")](Base::LogLevel level, std::string_view line) {
        target(level, line);
        PassOn(line);
    });
}

void ExceptionManager::HandleException(const std::string& logString, const std::string& stackTrace) const {
    std::string lower = logString;
    std::ranges::transform(lower, lower.begin(), [](unsigned char letter) { return std::tolower(letter); });
    if (!config.Enabled || lower.find("requestexception") != std::string::npos) return;
    ReportLog.Info("[ExceptionManager] ==> Sending error report");
    std::string body = logString + "\nStack trace:\n\t";
    for (const char letter : stackTrace) body += letter == '\n' ? std::string("\n\t") : std::string(1, letter);
    GetRunningApp()
        .Http.Send({.Method = "POST", .Url = config.Uri, .Body = std::move(body), .ContentType = "text/plain"})
        .Catch(Engine::NoOwner, [](const std::exception&) {});
}

}  // namespace Gushmere::Client
