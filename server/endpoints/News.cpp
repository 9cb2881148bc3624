#include "server/endpoints/Endpoints.hpp"

// Answers requests for the game's version, the next update and messages from the host. If a client has another version,
// it informs the player itself.
namespace Gushmere::Server {

std::optional<Models::GameVersion> GetLatestGameVersion(Call& call) {
    const int version = call.Server.Rules.GameVersion();
    return Models::GameVersion{version, version, 1, call.Server.Settings.ServerName};
}

// Returns when the next update is due, according to the host's settings. Throws if no date is set or the date has
// passed.
Models::GameUpdate GetNextUpdate(Call& call) {
    const int64_t update = call.Server.Settings.NextUpdate;
    if (update <= call.Now.UnixSeconds()) throw Refusal(404);
    return {true, DateTime::FromUnixSeconds(update).Ticks, call.Server.Rules.GameVersion() + 1};
}

Models::GetLatestMotd GetLatestMotd(Call& call) {
    const std::string& message = call.Server.Settings.Message;
    if (message.empty()) return {};
    return {{{message, call.Now.Ticks, DateTime::MaxTicks}}};
}

}  // namespace Gushmere::Server
