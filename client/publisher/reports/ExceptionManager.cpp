/*
 * Turns certain error lines of the log into reports that are posted to a configured address.
 * GetConfig starts listening and then requests the configuration. The log listener picks out
 * matching lines and passes them to the main thread, where ReceiveError handles them at once or
 * holds them until the request has ended. Begin stores the configuration before the held errors
 * are handled, so they are judged by it.
 */
#include "client/publisher/reports/ExceptionManager.hpp"

#include <algorithm>
#include <cctype>

#include "client/foundation/running/Logging.hpp"
#include "core/records/JsonFields.hpp"
#include "engine/net/Http.hpp"

namespace Gushmere::Client {
namespace {

constexpr Base::Log ReportLog("ExceptionManager");

// The number of errors held while the configuration is loading. ReceiveError drops further ones,
// so the list stays short even if the answer takes long.
constexpr size_t MostEarly = 20;

// How uncaught exceptions appear in the log: the beginning of the line, and the separator between location and message.
struct Kind {
    std::string_view Begin, Middle;
};
// The third beginning is a prefix of the second, so the more specific one comes first. For
// example, "[Engine] Error: Tick failed: no memory" yields the location "Tick" and the message "no
// memory".
constexpr Kind Kinds[]{{"[Engine] Error: ", " failed: "},
                       {"[RuntimeInitialization] Error: Initialization exception: ", ": "},
                       {"[RuntimeInitialization] Error: ", "Unhandled failure: "}};

}  // namespace

ExceptionManager::~ExceptionManager() {
    // Puts back the plain engine target; otherwise log lines would still pass through the listener
    // after this object is gone.
    if (isListening) Base::ConfigureLogging(EngineLogTarget("engine"));
}

void ExceptionManager::Listen() {
    isListening = true;
    Base::ConfigureLogging([target = EngineLogTarget("engine")](Base::LogLevel level, std::string_view line) {
        target(level, line);
        for (const auto& [begin, between] : Kinds) {
            // Searching behind the beginning keeps the length of the location from becoming
            // negative. If the line is shorter than that, find returns npos.
            const size_t middle = line.find(between, begin.size());
            if (!line.starts_with(begin) || middle == std::string_view::npos || !HasRunningApp()) continue;
            // The texts are copied because the posted task runs later, when the viewed line may no
            // longer exist.
            const std::string where(line.substr(begin.size(), middle - begin.size()));
            const std::string what(line.substr(middle + between.size()));
            // Returning at the first match means that a line is reported once at most. The manager
            // is looked up again in the task, because it may be gone by then.
            return GetRunningApp().MainThread.Post([where, what] {
                if (auto* reports = ExceptionManager::Instance()) reports->ReceiveError(what, where);
            });
        }
    });
}

void ExceptionManager::ReceiveError(const std::string& what, const std::string& where) {
    if (!isAsking) return HandleException(what, where);
    if (early.size() < MostEarly) early.emplace_back(what, where);
}

void ExceptionManager::GetConfig(const std::string& uri) {
    // Set before listening begins, so that errors are held from the first line on.
    isAsking = true;
    Listen();
    GetRunningApp()
        .Http.Send({.Url = uri})
        .Then(Engine::NoOwner,
              [this](const Engine::HttpResponse& answer) { Begin(FromJson<ExceptionManagerConfig>(answer.Body)); })
        .Catch(Engine::NoOwner,
               [uri](const std::exception&) {
                   ReportLog.Info(
                       "[ExceptionManager] Could not load ExceptionManager config from '{}'. ExceptionManager will not "
                       "be used.",
                       uri);
               })
        .Finally(Engine::NoOwner, [this] {
            isAsking = false;
            // Runs after success and failure alike. The list is emptied before the errors are
            // handled.
            for (const auto& [what, where] : std::exchange(early, {})) HandleException(what, where);
        });
}

void ExceptionManager::Begin(ExceptionManagerConfig found) {
    config = std::move(found);
    if (config.Enabled) ReportLog.Info("[ExceptionManager] Enabling exception manager on url '{}'", config.Uri);
}

void ExceptionManager::HandleException(const std::string& logString, const std::string& stackTrace) const {
    std::string lower = logString;
    std::ranges::transform(lower, lower.begin(), [](unsigned char letter) { return std::tolower(letter); });
    // Errors that mention a RequestException, in upper or lower case, are skipped, so a failed
    // request doesn't lead to a further one.
    if (!config.Enabled || lower.find("requestexception") != std::string::npos) return;
    ReportLog.Info("[ExceptionManager] ==> Sending error report");
    std::string body = logString + "\nStack trace:\n\t";
    // Adds a tab after each line break, so that all lines of the trace are indented like the
    // first.
    for (const char letter : stackTrace) body += letter == '\n' ? std::string("\n\t") : std::string(1, letter);
    GetRunningApp()
        .Http.Send({.Method = "POST", .Url = config.Uri, .Body = std::move(body), .ContentType = "text/plain"})
        .Catch(Engine::NoOwner, [](const std::exception&) {});
}

}  // namespace Gushmere::Client
