#include <algorithm>
#include <functional>
#include <memory>
#include <utility>

#include "base/Log.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/campaign/MultiplayerCampaign.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/publisher/AnalyticsFactory.hpp"
#include "client/screens/recaps/YearRecap.hpp"
#include "client/town/street/Jill.hpp"
#include "client/town/street/MainStreet.hpp"

// What an online town tells of the years that all players have finished.
namespace Gushmere::Client {

using namespace Engine;

namespace {

// Until it has come.
Routine AskForYear(std::function<void()> next) {
    constexpr float RetryDelay = 2;  // seconds
    for (bool isKnown = false; !isKnown;) {
        try {
            auto asked = MultiplayerCampaign::Instance()->GetOccasionData();
            co_await asked;
            isKnown = true;
        } catch (const std::exception& error) {
            Base::Log("MainStreet").Info("The year's data hasn't come: {}", error.what());
        }
        if (!isKnown) co_await RealSeconds{RetryDelay};
    }
    next();
}

// Years are told one after the other. Several may end while the player reads something: a later one, of which there is
// less to say, must not come before.
class Turn {
public:
    Turn(Scene& scene, int year) : line(Line::Of(scene)), number(line->Last++) {
        line->Year = std::max(line->Year, year);
    }
    ~Turn() { ++line->Next; }
    Turn(const Turn&) = delete;
    bool HasCome() const { return line->Next == number; }
    // The latest that is told in this scene, or will be.
    static int GetYear(Scene& scene) { return Line::Of(scene)->Year; }

private:
    struct Line {
        static std::shared_ptr<Line>& Of(Scene& scene) {
            return scene.Members.GetOrAdd<std::shared_ptr<Line>>(std::make_shared<Line>());
        }
        int Last = 0, Next = 0, Year = 0;
    };
    const std::shared_ptr<Line> line;
    const int number;
};

}  // namespace

void MainStreet::ShowDueRecap() {
    if (const auto watched = arrival.RecapOccasion.Take()) {
        StartRoutine(TellYear({.Occasion = *watched, .WasSeen = true}, false));
        return;
    }
    const CampaignManager& campaigns = *CampaignManager::Instance();
    const MultiplayerCampaign& online = *MultiplayerCampaign::Instance();
    const int latest = online.GetRecapOccasion();
    const int known = std::max(campaigns.CampaignSave->MultiplayerData->OccasionRecapSeen, Turn::GetYear(GetScene()));
    if (known >= latest || !online.FindRecap(latest)) return;
    if (latest > campaigns.Campaign()->GetMaxOccasions()) return DisplayStockAuctionRecap(latest, false, true);
    DisplayLevelRecap(latest, false);
}

void MainStreet::DisplayLevelRecap(int occasion, bool fromTownhallTicket) {
    StartRoutine(TellYear({.Occasion = occasion}, !fromTownhallTicket));
}

void MainStreet::DisplayStockAuctionRecap(int occasion, bool fromTownhallTicket, bool isEndgame) {
    StartRoutine(TellYear({occasion, RecapPage::Stocks, isEndgame}, !fromTownhallTicket));
}

void MainStreet::DisplayLatestRecap() {
    const int latest = MultiplayerCampaign::Instance()->GetRecapOccasion();
    if (latest > CampaignManager::Instance()->Campaign()->GetMaxOccasions()) {
        return DisplayStockAuctionRecap(latest, true, true);
    }
    const auto& year = MultiplayerCampaign::Instance()->LastOccasionData;
    AnalyticsFactory::Instance()->CustomEvent("open_recap", "occasion",
                                              std::to_string(year ? year->PlayerOccasion : 0));
    DisplayLevelRecap(latest, true);
}

// First the mayor says what there is to say; nothing is shown before all of it was heard. Who leaves before it is shown
// is told when he comes back.
Routine MainStreet::TellYear(RecapOrder order, bool isIntroduced) {
    const Turn turn(GetScene(), order.Occasion);
    co_await Until{[&turn] { return turn.HasCome(); }};
    GetJill()->ClosePanel();  // what she said of the others is over
    if (isIntroduced) {
        const bool isFirst = order.Occasion == 1 && order.Page == RecapPage::Level &&
                             activePanel != BuildingType::TOWNHALL && RecapOccasionToDisplay == -1;
        const auto untold = std::make_shared<int>(0);
        if (isFirst) {
            co_await NextFrame{};
            for (const char* key : {"narrative_campaign_firstrecap1_mp", "narrative_campaign_firstrecap2_mp"}) {
                Announce(Localization::GetString(key), untold);
            }
        }
        ShowPlayerAFKDialog(order.Occasion, untold);
        co_await Until{[&] { return *untold < 1; }};
    }
    co_await Until{[this] { return !screen; }};
    if (IsDeparting()) co_return;
    RecapOccasionToDisplay = order.Occasion;
    const auto show = [this] {
        MultiplayerCampaign::Instance()->UpdateOccasionData(*CampaignManager::Instance()->CampaignData());
        CampaignManager::Instance()->SaveMeanwhile();
        TownEvents& events = TownEvents::Of(GetScene());
        events.Raise(events.Changed);
    };
    // If the recap is closed before the server has answered, the new land shows as soon as it is known.
    const auto isClosed = std::make_shared<bool>(false);
    StartRoutine(AskForYear([show, isClosed] {
        if (*isClosed) show();
    }));
    auto* recap = dynamic_cast<YearRecap*>(&OpenScreen("screens/recaps/year"));
    if (!recap) co_return;
    recap->Show(order);
    int& seen = CampaignManager::Instance()->CampaignSave->MultiplayerData->OccasionRecapSeen;
    seen = std::max(seen, order.Occasion);
    Listen(recap->Closed, [show, isClosed] {
        *isClosed = true;
        show();
    });
}

// What waits to be said isn't queued twice, so nobody would hear of its end.
void MainStreet::Announce(const std::string& text, const std::shared_ptr<int>& untold) {
    const auto says = [&](const GuyDialog& other) { return other.Dialog == text; };
    if (guyManager->ContainsDialog(says)) return;
    ++*untold;
    AddBuildingMessage({BuildingType::TOWNHALL, text, [untold] { --*untold; }});
}

// Whose year passed without him.
void MainStreet::ShowPlayerAFKDialog(int occasion, const std::shared_ptr<int>& untold) {
    const MultiplayerCampaign& online = *MultiplayerCampaign::Instance();
    if (!online.LastOccasionData) return;
    for (const auto& info : online.LastOccasionData->PlayerInfo) {
        if (info.IsBot || std::ranges::find(info.AfkOccasions, occasion) == info.AfkOccasions.end()) continue;
        const bool isPlayer = info.UserID == MultiplayerManager::Instance()->Session.UserID;
        Announce(isPlayer ? Localization::GetString("mp_player_afk_skipped_self")
                          : Localization::GetString("mp_player_afk_skipped", {"name", online.GetUserName(info)}),
                 untold);
    }
}

}  // namespace Gushmere::Client
