#include "client/mpcampaign/MultiplayerStreet.hpp"

#include <algorithm>
#include <utility>

#include "base/Log.hpp"
#include "client/app/GameKind.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/campaign/MultiplayerCampaign.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Years.hpp"
#include "client/mpcampaign/TownNews.hpp"
#include "client/mpcampaign/cinematic/EndGameCinematics.hpp"
#include "client/online/PersonPage.hpp"
#include "client/publisher/AnalyticsFactory.hpp"
#include "client/publisher/RichPresence.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "client/screens/TownScreen.hpp"
#include "client/town/Train.hpp"
#include "client/town/cards/TenantCards.hpp"
#include "client/town/street/Jill.hpp"
#include "client/town/street/MainStreetBuilding.hpp"
#include "client/town/street/TownEnd.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(MultiplayerStreet);

// Shows another player's profile over the town.
class ProfileScreen : public TownScreen {
public:
    GUSHMERE_MEMBERS((Child<PersonPage>, profileMenu), (Child<Button>, closeButton))

    bool HidesStreet() const override { return false; }
    void Created() override {
        Listen(closeButton->Clicked, [this] { Close(); });
    }
};
ENGINE_COMPONENT(ProfileScreen);

constexpr float AnnouncementDelay = 0.3f;  // seconds until an announcement appears, so that recaps come first
constexpr float RetryDelay = 2;            // the delay between two requests, in seconds
constexpr float LastWalk = 120;            // the driver's speed towards the train, in interface units per second

static void UpdateRichPresence(const OnlineTown& town) {
    Social::IRichPresence& presence = Social::RichPresence::GetProvider();
    const auto& players = town.Online.LastOccasionData->PlayerInfo;
    presence.SetStatusMpCampaign();
    presence.SetDetailParameter(Social::DetailParameter::TownNoMoney);
    presence.SetSharesParameter(town.Player().Stocks);
    presence.SetYearParameter(GetYear(town.Data.Occasion));
    presence.SetGroupID("gameid_" + std::to_string(CampaignManager::Instance()->MultiplayerGameID));
    presence.SetGroupSize(
        static_cast<int>(std::ranges::count(players, false, &MultiplayerCampaign::PlayerInfo::IsBot)));
}

static void KeepHighestArea(const TownState& town) {
    int& highest = SavefileHelper::Instance()->Progress().HighestMPArea;
    if (town.Data.GetCurrentAreaIndex() <= highest) return;
    highest = town.Data.GetCurrentAreaIndex();
    SavefileHelper::Instance()->SaveProgress();
}

void MultiplayerStreet::Created() {
    if (!GameKind::Now().IsOnlineCampaign()) return;
    TownEvents& events = TownEvents::Of(GetScene());
    Listen(events.TownInitialized, &MultiplayerStreet::Greet);
    Listen(events.TownEntered, &MultiplayerStreet::EnterTown);
    Listen(events.Changed, [this] { hasUnseenChanges = true; });
}

void MultiplayerStreet::Start() {
    if (!GameKind::Now().IsOnlineCampaign()) return;
    StartRoutine(Watch());
    Node& street = *MainStreet::Of(GetScene()).streetRoot;
    if (street.GetAllBelow<Locomotive>().empty()) street.AddTemplate("mpcampaign/railway", "railway");
}

void MultiplayerStreet::Greet() {
    const auto town = OnlineTown::Now();
    KeepHighestArea(*town);
    const auto* seat = town->Online.CurrentPlayerStatus();
    if (!seat || seat->LatestLevelPlayedOccasion > 0) return;
    Say({BuildingType::TOWNHALL, Localization::GetString("narrative_campaignstart_mp")});
}

void MultiplayerStreet::EnterTown() {
    hasUnseenChanges = true;
    const auto town = OnlineTown::Now();
    if (town->Online.LastOccasionData) UpdateRichPresence(*town);
}

void MultiplayerStreet::Update() {
    const bool isCalm = GameKind::Now().IsOnlineCampaign() && MainStreet::Of(GetScene()).IsCalm();
    calm = isCalm ? calm + GetClock().Delta : 0;
}

// ---- Profiles

void MultiplayerStreet::ListenToCards() {
    const TenantCards& cards = *MainStreet::Of(GetScene()).cards;
    for (int i = 0; i < cards.GetCount(); ++i) {
        auto& card = cards.GetCard(i).card->GetNode().Require<Touchable>();
        Listen(card.Clicked, [this, seat = static_cast<size_t>(i)] { OpenProfile(seat); });
    }
}

void MultiplayerStreet::OpenProfile(size_t seat) {
    const MultiplayerCampaign& online = *MultiplayerCampaign::Instance();
    if (!online.LastOccasionData || seat >= online.LastOccasionData->PlayerInfo.size()) return;
    const auto& info = online.LastOccasionData->PlayerInfo[seat];
    if (info.UserID == -1 || isOver) return;
    // Closes the open building first. If the player has to answer a question before that, the profile opens afterwards.
    if (!MainStreet::Of(GetScene()).BuildingClicked(BuildingType::NONE, [this, seat] { OpenProfile(seat); })) return;
    AnalyticsFactory::Instance()->CustomEvent(
        "open_player_profile_other",
        {{"location", "town"}, {"occasion", std::to_string(online.LastOccasionData->PlayerOccasion)}});
    ShowProfileMenu(info.UserID, online.GetUserName(info));
}

void MultiplayerStreet::ShowProfileMenu(int userID, const std::string& name) {
    auto* screen = dynamic_cast<ProfileScreen*>(&MainStreet::Of(GetScene()).OpenScreen("mpcampaign/profile"));
    if (screen) screen->profileMenu->ShowPlayer(userID, name);
}

// Reopens the profile from which the player has watched a recording.
void MultiplayerStreet::ReturnFromReplay() {
    const auto from = SceneSwitcher::Instance()->HandOver.PreReplayMenuState.TakeIf(
        [](const PreReplayMenuState& page) { return page.type == MenuReplayState::PROFILE_MENU; });
    if (from) ShowProfileMenu(from->profileUserID, from->profileUserName);
}

// ---- News

Routine MultiplayerStreet::Watch() {
    co_await NextFrame{};  // waits one frame until the tenants' cards exist
    ListenToCards();
    ReturnFromReplay();
    const MultiplayerCampaign& online = *MultiplayerCampaign::Instance();
    while (true) {
        co_await Until{
            [this, &online] { return hasUnseenChanges && calm > AnnouncementDelay && AreAnswersOfSameYear(online); }};
        hasUnseenChanges = false;
        Routine names = WaitForNames(GetClock());
        co_await names;
        // Skips the announcement if the data has changed in the meantime or the player is leaving.
        if (!AreAnswersOfSameYear(online) || !GameKind::Now().IsOnlineCampaign()) continue;
        Tell();
        if (online.FindWinner()) break;
    }
    Routine end = EndGameSequence();
    co_await end;
}

void MultiplayerStreet::Tell() {
    const auto town = OnlineTown::Now();
    for (const TownNews& news : CollectNews(*town)) Say(news);
    const MultiplayerCampaign& online = town->Online;
    if (const auto* winner = online.FindWinner()) {
        MainStreet::Of(GetScene()).end->Celebrate();
        Say(MakeEndNews(*town));
        TownEvents& events = TownEvents::Of(GetScene());
        events.Raise(winner == online.CurrentPlayerInfo() ? events.OnGameWin : events.OnGameLost);
    } else if (!std::exchange(wasAskedToWait, true) && online.PlayerKnockedOut() && online.IsEndgame()) {
        Say({BuildingType::TOWNHALL, Localization::GetString("mp_endgameloser_wait")});
    }
    CampaignManager::Instance()->SaveDuringLevel();
}

void MultiplayerStreet::Say(const TownNews& news) {
    MainStreet::Of(GetScene())
        .AddBuildingMessage({.Building = news.Speaker,
                             .Text = news.Text,
                             .OnClose =
                                 [news] {
                                     RecordAsHeard(*OnlineTown::Now(), news);
                                     CampaignManager::Instance()->SaveDuringLevel();
                                 },
                             .Invites = news.Then});
}

// ---- The end of the campaign

Routine MultiplayerStreet::EndGameSequence() {
    MainStreet& street = MainStreet::Of(GetScene());
    isOver = true;
    calm = 0;
    StartRoutine(RequestEndGameStats());
    CallTrain();
    co_await Until{[this] { return calm > AnnouncementDelay; }};
    const auto trains = street.streetRoot->GetAllBelow<Locomotive>();
    co_await Until{
        [&trains] { return std::ranges::none_of(trains, [](const Locomotive* train) { return train->driving; }); }};
    DepartByTrain();
    co_await Seconds{departFadeDelay};
    const double latest = GetClock().Time + patience;
    co_await Until{[&] { return endGameStats || GetClock().Time > latest; }};
    OpenFarewellOrMenu();
}

Routine MultiplayerStreet::RequestEndGameStats() {
    const int game = CampaignManager::Instance()->MultiplayerGameID;
    while (!endGameStats) {
        const auto asked =
            MultiplayerCampaign::Instance()
                ->GetEndgameStats(game)
                .Then(this,
                      [this](const Multiplayer::Models::EndGameStats& stats) {
                          endGameStats = stats;
                          UpdateGameResults();
                      })
                .Catch(this, [](const std::exception& error) {
                    Base::Log("MultiplayerStreet").Info("The final ranks couldn't be loaded: {}", error.what());
                });
        co_await Until{[&asked] { return asked.IsSettled(); }};
        co_await RealSeconds{RetryDelay};
    }
}

void MultiplayerStreet::UpdateGameResults() {
    SavefileHelper& saves = *SavefileHelper::Instance();
    auto& results = saves.Progress().MpGameResults[CampaignManager::Instance()->MultiplayerGameID];
    results.clear();
    for (const auto& player : endGameStats->playerStats) results.push_back({player.PlayerID, player.Rank});
    saves.SaveProgress();
}

// Lets a train arrive while the mayor is speaking, if there is none at the station.
void MultiplayerStreet::CallTrain() {
    Node* train = MainStreet::Of(GetScene()).streetRoot->Find("railway/train");
    if (!train) return;
    train->SetActive(true);
    train->Require<Locomotive>().StartEntrance();
}

// Makes the train depart. The driver follows it to wave goodbye, and the houses' name plates disappear.
void MultiplayerStreet::DepartByTrain() {
    MainStreet& street = MainStreet::Of(GetScene());
    for (MainStreetBuilding* building : street.streetRoot->GetAllBelow<MainStreetBuilding>()) building->ShowName(false);
    for (Locomotive* train : street.streetRoot->GetAllBelow<Locomotive>()) train->StartDeparture(true);
    GuyAnimation& driver = *street.GetJill()->guy;
    driver.MoveToPoint(
        street.GetJill()->moveLocationEndGame->GetPosition(), [] {}, LastWalk);
}

void MultiplayerStreet::OpenFarewellOrMenu() {
    CampaignManager& campaigns = *CampaignManager::Instance();
    SceneSwitcher& scenes = *SceneSwitcher::Instance();
    MainStreet& street = MainStreet::Of(GetScene());
    auto* farewell = endGameStats && !endGameStats->playerStats.empty()
                         ? dynamic_cast<EndGameCinematics*>(&street.OpenScreen("mpcampaign/cinematic"))
                         : nullptr;
    if (farewell) {
        campaigns.CampaignSave->MultiplayerData->SeenEndgameCinematic = true;
        farewell->Show(*endGameStats);
    }
    campaigns.SaveCurrentCampaign(true);
    if (farewell) return;
    scenes.LoadMenu(MenuState::MULTIPLAYER);
}

}  // namespace Gushmere::Client
