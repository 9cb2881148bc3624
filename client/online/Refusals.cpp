#include "client/online/Refusals.hpp"

#include "base/Log.hpp"
#include "client/foundation/popups/NoConnectionPopup.hpp"
#include "client/foundation/start/Versions.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "core/level/PlayableRules.hpp"
#include "engine/net/Http.hpp"
#include "engine/text/RichText.hpp"

namespace Gushmere::Client {

// Returns the key of the text that explains why the request has failed.
static std::string FindReason(const std::exception& error) {
    if (dynamic_cast<const UnknownRulesError*>(&error)) return "startup_newer_version";
    const auto* request = dynamic_cast<const Engine::HttpError*>(&error);
    if (!request) return "online_unusable";
    if (request->Response.Failure == Engine::HttpFailure::TooLarge) return "online_too_much";
    const int status = request->Response.Status;
    const bool isExplained = (status == 400 || status == 403) && Localization::IsRefusal(request->Response.Body);
    return isExplained ? request->Response.Body : "online_refused";
}

bool HasServerAnswered(const std::exception& error) {
    const auto* request = dynamic_cast<const Engine::HttpError*>(&error);
    return !request || !request->IsNetworkError();
}

std::string ExplainRefusal(const std::exception& error) {
    if (const auto* rules = dynamic_cast<const UnplayableRules*>(&error))
        return Localization::GetString("unplayable_rules", {"faults", Engine::PlainText(rules->Faults)});
    return Localization::GetString(HasServerAnswered(error) ? FindReason(error) : "startup_no_connection");
}

void DisplayRefusal(const std::exception& error) {
    if (NoConnectionPopup::ShowIfNetworkError(error)) return;
    Base::Log("Refusals").Warn("{}: {}", error.what(), FindReason(error));
    GlobalPopup::Display(ExplainRefusal(error));
}

}  // namespace Gushmere::Client
