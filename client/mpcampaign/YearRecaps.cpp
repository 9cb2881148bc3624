#include "client/mpcampaign/YearRecaps.hpp"

#include <algorithm>
#include <functional>

#include "base/Log.hpp"
#include "client/app/GameKind.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/campaign/MultiplayerCampaign.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/mpcampaign/TownNews.hpp"
#include "client/publisher/AnalyticsFactory.hpp"
#include "client/town/street/Jill.hpp"
#include "client/town/street/MainStreet.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(YearRecaps);

namespace {

// Requests the year's data until it has arrived, then calls `next`.
Routine RequestYearData(std::function<void()> next) {
    constexpr float RetryDelay = 2;  // the delay between two requests, in seconds
    for (bool isKnown = false; !isKnown;) {
        try {
            auto asked = MultiplayerCampaign::Instance()->GetOccasionData();
            co_await asked;
            isKnown = true;
        } catch (const std::exception& error) {
            Base::Log("YearRecaps").Info("The year's data couldn't be loaded: {}", error.what());
        }
        if (!isKnown) co_await RealSeconds{RetryDelay};
    }
    next();
}

// A place in the queue of recaps. The queue ensures that years are shown in order, even if a later one is ready first.
class Turn {
public:
    Turn(Scene& scene, int year) : line(Line::Of(scene)), number(line->Last++) {
        line->Year = std::max(line->Year, year);
    }
    ~Turn() { ++line->Next; }
    Turn(const Turn&) = delete;
    bool HasCome() const { return line->Next == number; }
    // Returns the latest year whose recap this scene has shown or will show.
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

// Shows the recap that is due as soon as the town is ready. If the player has just watched a recording, shows the recap
// from which it was started instead.
void YearRecaps::Start() {
    if (!GameKind::Now().IsOnlineCampaign()) return;
    const auto watched = SceneSwitcher::Instance()->HandOver.Town.RecapOccasion.Take();
    Listen(TownEvents::Of(GetScene()).TownInitialized, [this, watched] {
        if (!watched) return ShowDue();
        StartRoutine(Tell({.Occasion = *watched, .WasSeen = true}, false));
    });
}

// Returns the latest finished year, and which page of its recap to show first. Years at the end of a campaign only have
// a page about shares.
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

// Shows the recap when the player has heard the mayor's introduction and isn't busy. If the player leaves earlier, the
// recap is shown the next time.
Routine YearRecaps::Tell(RecapOrder order, bool isIntroduced) {
    MainStreet& street = MainStreet::Of(GetScene());
    const Turn turn(GetScene(), order.Occasion);
    co_await Until{[&turn] { return turn.HasCome(); }};
    street.GetJill()->ClosePanel();  // closes the outdated message about players who are still busy
    if (isIntroduced) {
        Routine introduction = Introduce(order);
        co_await introduction;
    }
    // The recap doesn't open automatically while the player is in a shop.
    co_await Until{
        [&] { return !street.GetOpenScreen() && (!isIntroduced || street.activePanel == BuildingType::NONE); }};
    if (!street.IsDeparting()) Open(order);
}

// Lets the mayor explain the first recap and name the players who missed the year. Ends when the player has read all.
Routine YearRecaps::Introduce(RecapOrder order) {
    const bool isFirst = order.Occasion == 1 && order.Page == RecapPage::Level &&
                         MainStreet::Of(GetScene()).activePanel != BuildingType::TOWNHALL && shown == -1;
    const auto unread = std::make_shared<int>(0);
    if (isFirst) {
        co_await NextFrame{};
        for (const char* key : {"narrative_campaign_firstrecap1_mp", "narrative_campaign_firstrecap2_mp"}) {
            Announce(Localization::GetString(key), unread);
        }
    }
    Routine names = WaitForNames(GetClock());
    co_await names;
    AnnounceAbsentPlayers(order.Occasion, unread);
    co_await Until{[&] { return *unread < 1; }};
}

void YearRecaps::Open(const RecapOrder& order) {
    shown = order.Occasion;
    const auto show = [this] {
        MultiplayerCampaign::Instance()->UpdateOccasionData(*CampaignManager::Instance()->CampaignData());
        CampaignManager::Instance()->SaveDuringLevel();
        TownEvents& events = TownEvents::Of(GetScene());
        events.Raise(events.Changed);
    };
    // True when the player has closed the recap. If the server only answers afterwards, the new land appears at once.
    const auto isClosed = std::make_shared<bool>(false);
    StartRoutine(RequestYearData([show, isClosed] {
        if (*isClosed) show();
    }));
    auto* recap = dynamic_cast<YearRecap*>(&MainStreet::Of(GetScene()).OpenScreen("screens/recaps/year"));
    if (!recap) return;
    recap->Show(order);
    int& seen = CampaignManager::Instance()->CampaignSave->MultiplayerData->OccasionRecapSeen;
    seen = std::max(seen, order.Occasion);
    Listen(recap->Closed, [show, isClosed] {
        *isClosed = true;
        show();
    });
}

// Announces a text, unless the same text is already waiting. `unread` counts the texts that the player hasn't closed
// yet.
void YearRecaps::Announce(const std::string& text, const std::shared_ptr<int>& unread) {
    const auto says = [&](const GuyDialog& other) { return other.Dialog == text; };
    MainStreet& street = MainStreet::Of(GetScene());
    if (street.guyManager->ContainsDialog(says)) return;
    ++*unread;
    street.AddBuildingMessage({BuildingType::TOWNHALL, text, [unread] { --*unread; }});
}

// Announces which players missed the year.
void YearRecaps::AnnounceAbsentPlayers(int occasion, const std::shared_ptr<int>& unread) {
    const MultiplayerCampaign& online = *MultiplayerCampaign::Instance();
    if (!online.LastOccasionData) return;
    for (const auto& info : online.LastOccasionData->PlayerInfo) {
        if (info.IsBot || std::ranges::find(info.AfkOccasions, occasion) == info.AfkOccasions.end()) continue;
        const bool isPlayer = info.UserID == MultiplayerManager::Instance()->Session.UserID;
        Announce(isPlayer ? Localization::GetString("mp_player_afk_skipped_self")
                          : Localization::GetString("mp_player_afk_skipped", {"name", online.GetUserName(info)}),
                 unread);
    }
}

}  // namespace Gushmere::Client
