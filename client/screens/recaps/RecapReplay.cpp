#include "client/screens/recaps/RecapReplay.hpp"

#include "client/app/SceneSwitcher.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/foundation/content/Rules.hpp"
#include "client/publisher/RichPresence.hpp"
#include "core/multiplayer/LevelCheck.hpp"

namespace Gushmere::Client {

void OpenReplay(const Multiplayer::Models::EstateReplay& replay, const LevelRecapRow& row) {
    auto land = replay.LevelGenInput;
    const SceneSwitcher::ServerLevel level{land.ToLevelGenInput(*CampaignManager::Instance()->Campaign()),
                                           ReadLevelRules(land.LevelConfig), "", ""};
    const std::string name = MultiplayerCampaign::Instance()->GetUserName(row.Info);
    Social::IRichPresence& presence = Social::RichPresence::GetProvider();
    presence.SetDetailParameter(Social::DetailParameter::Replay);
    presence.SetUsernameParameter(name);
    SceneSwitcher::Instance()->LoadReplay({.ReplayVersion = replay.ReplayVersion,
                                           .Commands = Multiplayer::LevelCheck::Unpack(replay.ReplayCommandsBase64),
                                           .EstateCost = land.Price,
                                           .Info = ReplayInfo::CreateMultiplayerInfo(name, row.Occasion),
                                           .RecapOccasion = row.Occasion},
                                          level);
}

}  // namespace Gushmere::Client
