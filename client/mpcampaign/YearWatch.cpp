/*
 * Polls the campaign's status while the player is in a year of an online campaign, and leaves the
 * scene when that year or the campaign is over. Start launches Watch, which loops until it has a
 * reason to stop and then lets Tell show a popup whose closing changes the scene.
 */
#include "client/mpcampaign/YearWatch.hpp"

#include "base/Log.hpp"
#include "client/app/SaveQuestions.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/campaign/MpCampaignRequestClientWrapper.hpp"
#include "client/campaign/MultiplayerCampaign.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(YearWatch);

void YearWatch::Start() {
    if (!GameKind::Now().IsOnlineCampaign() || SceneSwitcher::Instance()->HasReplay()) return;
    if (CampaignManager::Instance()->CampaignData()) StartRoutine(Watch());
}

Routine YearWatch::Watch() {
    CampaignManager& campaigns = *CampaignManager::Instance();
    MultiplayerCampaign& online = *MultiplayerCampaign::Instance();
    // Remembers the game and year at the start, because both can change during each wait below.
    // isPlayed therefore has to be asked again after every co_await.
    const int game = campaigns.MultiplayerGameID, year = campaigns.CampaignData()->Occasion;
    const auto isPlayed = [&] {
        return campaigns.MultiplayerGameID == game && campaigns.CampaignData() &&
               campaigns.CampaignData()->Occasion == year;
    };
    while (true) {
        // Waiting at the top means that each `continue` and each failed request also pauses before
        // the next try.
        co_await RealSeconds{pollSeconds};
        if (!isPlayed()) co_return;  // stops when the player has finished the year or left the campaign
        try {
            auto asked = online.GetCampaignStatus();
            co_await asked;
            const auto* player = online.CurrentPlayerStatus();
            if (!player || player->PlayerOccasion <= year || !isPlayed()) continue;
            // The player may have finished the year on another device. This scene then closes.
            auto refreshing = SaveQuestions::Instance().BeforePlay();
            co_await refreshing;
            if (!isPlayed()) co_return;
            co_return Tell(Localization::GetString("mp_year_over"), [] { SceneSwitcher::Instance()->BackToTown(); });
        } catch (const CampaignRequestError& error) {
            // An error without an explanation doesn't end the campaign, so polling goes on.
            if (error.ExplainEnd().empty() || !isPlayed()) continue;
            online.HasAnnouncedLostSeat |= error.IsSeatLost();
            co_return Tell(error.ExplainEnd(), [] { SceneSwitcher::Instance()->LoadMenu(MenuState::MULTIPLAYER); });
        } catch (const std::exception& error) {
            Base::Log("YearWatch").Info("The other players' progress couldn't be loaded: {}", error.what());
        }
    }
}

// Holds the time before the popup appears and keeps the hold in a member, so that it outlasts this
// call. `leave` is a plain function pointer, so it can't capture anything.
void YearWatch::Tell(const std::string& text, void (*leave)()) {
    pause = TimeManager::Of(GetScene()).Hold();
    GlobalPopupConfig popup = GlobalPopupConfig::Notice(text);
    popup.PopupClosedCallback = {this, leave};
    GlobalPopup::Display(std::move(popup));
}

}  // namespace Gushmere::Client
