#include "client/mpcampaign/YearRecaps.hpp"

#include <algorithm>
#include <functional>
#include <utility>

#include "base/Log.hpp"
#include "client/app/GameKind.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/campaign/MultiplayerCampaign.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/publisher/AnalyticsFactory.hpp"
#include "client/town/street/Jill.hpp"
#include "client/town/street/MainStreet.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(YearRecaps);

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
            Base::Log("YearRecaps").Info("The year's data hasn't come: {}", error.what());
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

void YearRecaps::Created() {
    TownEvents& events = TownEvents::Of(GetScene());
    Listen(events.RecapWanted, &YearRecaps::ShowLatest);
}

// Once the town is there. Who comes back from watching a year finds its recap as he left it.
void YearRecaps::Start() {
    if (!GameKind::Now().IsOnlineCampaign()) return;
    const auto watched = SceneSwitcher::Instance()->HandOver.Town.RecapOccasion.Take();
    Listen(TownEvents::Of(GetScene()).TownInitialized, [this, watched] {
        if (!watched) return ShowDue();
        StartRoutine(Tell({.Occasion = *watched, .WasSeen = true}, false));
    });
}

// Of the last years only stocks are left to tell.
RecapOrder YearRecaps::FindLatest() const {
    const int latest = MultiplayerCampaign::Instance()->GetRecapOccasion();
    if (latest <= CampaignManager::Instance()->Campaign()->GetMaxOccasions()) return {.Occasion = latest};
    return {.Occasion = latest, .Page = RecapPage::Stocks, .IsEndgame = true};
}

void YearRecaps::ShowDue() {
    const RecapOrder latest = FindLatest();
    const int seen = CampaignManager::Instance()->CampaignSave->MultiplayerData->OccasionRecapSeen;
    const int known = std::max(seen, Turn::GetYear(GetScene()));
    const bool isTold = MultiplayerCampaign::Instance()->FindRecap(latest.Occasion);
    if (known < latest.Occasion && isTold) StartRoutine(Tell(latest, true));
}

void YearRecaps::ShowLatest() {
    const RecapOrder latest = FindLatest();
    const auto& year = MultiplayerCampaign::Instance()->LastOccasionData;
    if (!latest.IsEndgame) {
        AnalyticsFactory::Instance()->CustomEvent("open_recap", "occasion",
                                                  std::to_string(year ? year->PlayerOccasion : 0));
    }
    StartRoutine(Tell(latest, false));
}

// First the mayor says what there is to say; nothing is shown before all of it was heard. Who leaves before it is shown
// is told when he comes back.
Routine YearRecaps::Tell(RecapOrder order, bool isIntroduced) {
    MainStreet& street = MainStreet::Of(GetScene());
    const Turn turn(GetScene(), order.Occasion);
    co_await Until{[&turn] { return turn.HasCome(); }};
    street.GetJill()->ClosePanel();  // what she said of the others is over
    if (isIntroduced) {
        const bool isFirst = order.Occasion == 1 && order.Page == RecapPage::Level &&
                             street.activePanel != BuildingType::TOWNHALL && shown == -1;
        const auto untold = std::make_shared<int>(0);
        if (isFirst) {
            co_await NextFrame{};
            for (const char* key : {"narrative_campaign_firstrecap1_mp", "narrative_campaign_firstrecap2_mp"}) {
                Announce(Localization::GetString(key), untold);
            }
        }
        NameAbsent(order.Occasion, untold);
        co_await Until{[&] { return *untold < 1; }};
    }
    // What comes by itself doesn't open over a shop, either.
    co_await Until{
        [&] { return !street.GetOpenScreen() && (!isIntroduced || street.activePanel == BuildingType::NONE); }};
    if (street.IsDeparting()) co_return;
    shown = order.Occasion;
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
    auto* recap = dynamic_cast<YearRecap*>(&street.OpenScreen("screens/recaps/year"));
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
void YearRecaps::Announce(const std::string& text, const std::shared_ptr<int>& untold) {
    const auto says = [&](const GuyDialog& other) { return other.Dialog == text; };
    MainStreet& street = MainStreet::Of(GetScene());
    if (street.guyManager->ContainsDialog(says)) return;
    ++*untold;
    street.AddBuildingMessage({BuildingType::TOWNHALL, text, [untold] { --*untold; }});
}

// Whose year passed without him.
void YearRecaps::NameAbsent(int occasion, const std::shared_ptr<int>& untold) {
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
