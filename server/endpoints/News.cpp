#include "server/endpoints/Endpoints.hpp"

// Messages from the host. Clients of another version show the players their own message.
namespace Gushmere::Server {

Models::GameVersion GetLatestGameVersion(Call& call) {
    const int version = call.Server.Rules.GameVersion();
    return {version, version, 1, call.Server.Settings.ServerName};
}

// A date in the past is ignored, because the host may have forgotten it in the settings.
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
