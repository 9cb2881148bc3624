#include "client/town/street/MainStreet.hpp"

#include <algorithm>
#include <stdexcept>
#include <utility>

#include "client/app/GameKind.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/campaign/CampaignKind.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/foundation/running/Scenes.hpp"
#include "client/foundation/running/Settings.hpp"
#include "client/foundation/running/Sounds.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"
#include "client/foundation/widgets/DeactivateWithEscape.hpp"
#include "client/publisher/AnalyticsFactory.hpp"
#include "client/town/cards/TenantCards.hpp"
#include "client/town/street/BuildingPanel.hpp"
#include "client/town/street/Jill.hpp"
#include "client/town/street/MainStreetBuilding.hpp"
#include "client/town/street/TownEnd.hpp"
#include "client/town/street/TownPauseMenu.hpp"
#include "engine/input/Input.hpp"
#include "engine/motion/Entrance.hpp"
#include "engine/render/Renderer.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(MainStreet);

constexpr int DeepestDebt = -25000;

// Preloads the pictures of all screens that can open in town, the most likely first, and then those of the next land.
static void PreloadPictures(Renderer& renderer, const Campaign::CampaignData& data) {
    const Campaign::Campaign& definition = *data.Campaign;
    const std::string map = "map/" + definition.Map.Value;
    for (const char* path : {"map/table", "auction", "area"}) renderer.PreloadPictures(path);
    renderer.PreloadPictures(map);
    for (int i = 0; i < definition.ProvinceAmount(); ++i)
        renderer.PreloadPictures(map + "_" + definition.ProvinceOrdered(i));
    for (const char* path : {"stocks", "games", "tips", "water", "money"}) renderer.PreloadPictures(path);
    if (!definition.Artifacts.empty()) renderer.PreloadPictures("collection");
    for (const char* path : {"hud", "world"}) renderer.PreloadPictures(path);
    if (data.GetCurrentAreaIndex() < 0) return;
    for (const char* half : {"_wide_1", "_wide_2"}) {
        renderer.PreloadPictures("levelbackgrounds/bkg_air_" + data.CurrentProvince() + half);
    }
}

static void ReportEnd(const char* won) {
    AnalyticsFactory::Instance()->CustomEvent(
        "finish_campaign",
        {{"won", won}, {"campaign_name", CampaignManager::Instance()->CampaignData()->Campaign->Name}});
}

void MainStreet::Created() {
    RegisterSingleton(*this);
    const CampaignManager& campaigns = *CampaignManager::Instance();
    if (!campaigns.CampaignInitialized()) throw std::logic_error("CampaignData has to be set");
    streetRoot->AddTemplate(std::string("town/street_") + CampaignKind::Now().SaveName, "street");
    for (const Campaign::TownBuilding& one : Campaign::TownBuildings) {
        auto* building = streetRoot->Find<MainStreetBuilding>(std::string("street/") + one.Name);
        if (!building) continue;
        building->type = one.Type;
        buildings.emplace(one.Type, building);
    }
    const auto wagons = streetRoot->GetAllBelow<Jill>();
    if (wagons.empty()) throw std::logic_error("the street has no wagon to the land");
    jill = wagons.front();
    guyManager->MayInterrupt = [this] { return end->MaySpeak() && !IsReading() && GetAttention().CanReceiveSpeech(); };
    cards->IsCalm = [this] { return IsCalm(); };
    Listen(leave->Clicked, [this] { pauseMenu->GetNode().SetActive(true); });
}

// ---- Opening the town

void MainStreet::Start() {
    CampaignManager& campaigns = *CampaignManager::Instance();
    // The player may have returned to the menu while the town was loading, so that no campaign is open any more.
    if (!campaigns.CampaignInitialized() || !GameKind::Now().IsCampaign()) return;
    SceneSwitcher& scenes = *SceneSwitcher::Instance();
    TownEvents& events = TownEvents::Of(GetScene());
    Listen(events.OnGameWin, [] { ReportEnd("1"); });
    Listen(events.OnGameLost, [] { ReportEnd("0"); });
    Listen(events.Changed, [this] { needPointerUpdate = true; });
    Listen(events.TownEntered, [this] { needPointerUpdate = true; });
    Listen(GetApp().FocusLost, [] { CampaignManager::Instance()->SaveCurrentCampaign(false); });

    arrival = std::exchange(scenes.HandOver.Town, {.IsSameVisit = true});
    if (arrival.HasPlayed) events.Raise(events.StartOccasion);
    events.Raise(events.TownInitialized);
    AskDebtor();
    events.Raise(events.TownEntered);
    if (arrival.HasPlayed && end->MaySpeak()) PlaySound(*this, "town/bell");  // the bell announces a new year
    BeginSpeech();
    PreloadPictures(GetApp().Renderer, *campaigns.CampaignData());
}

// Asks a player with too many debts whether to continue the campaign.
void MainStreet::AskDebtor() {
    const auto town = TownState::Now();
    if (town->Player().Money() >= DeepestDebt || town->HasLost()) return;
    const std::string debt = FormatMoney(-town->Player().Money());
    const bool hasSeat = town->HasSeat();
    AddBuildingMessage(
        {.Building = BuildingType::BANK,
         .Text = Localization::GetString(hasSeat ? "big_dept_giveup_mp" : "big_dept_giveup_sp", {"dept", debt}),
         .OnOk = [this, hasSeat] { hasSeat ? pauseMenu->LeaveGame() : pauseMenu->ReturnToMenu(); },
         .HasCancelButton = true});
}

// Lets the townspeople speak. After a level the profits are shown first. The new year is stamped on the town hall when
// the player can see it.
void MainStreet::BeginSpeech() {
    const auto town = TownState::Now();
    const auto stampYear = [this] {
        for (Node* year : streetRoot->FindAll("yearText")) year->Require<Entrance>().Play(0.2f);
    };
    const bool isCounted = arrival.HasPlayed && !arrival.WasOnIsland && town->AreProfitsKnown();
    if (town->WasInterrupted(Due::Land)) return OpenDueScreen(Due::Land);
    if (!isCounted || !Settings::ShowProfitsPanel.IsOn()) {
        if (arrival.HasPlayed) stampYear();
        return guyManager->StartDequeue();
    }
    Listen(OpenScreen("screens/profits").Closed, stampYear);
}

void MainStreet::EnterTown() {
    TownEvents& events = TownEvents::Of(GetScene());
    events.Raise(events.TownEntered);
}

// ---- Updates in each frame, and the arrows over buildings

void MainStreet::Update() {
    if (std::exchange(needPointerUpdate, false)) UpdatePointers();
    if (activePanel == BuildingType::NONE && !IsDeparting()) guyManager->ResumeSpeeches();
    if (awaited != BuildingType::NONE && MayVisit(awaited)) BuildingClicked(std::exchange(awaited, BuildingType::NONE));
    Node& speech = guyManager->guyPanel->GetNode();  // would cover what the player is reading
    speech.SetOpacity(IsReading() ? 0.f : 1.f);
    speech.SetTouchable(!IsReading());
    MarkNewsAsRead();
    const bool isBusy = GetAttention().IsAwayFromStreet() || DeactivateWithEscape::AnyInStack();
    if (GetApp().Input.WentDown(Key::Escape) && !isBusy && !AnswerSpeech()) pauseMenu->GetNode().SetActive(true);
}

// Marks the year's news as read when nothing is left to announce. A player who quits earlier gets the same news again.
void MainStreet::MarkNewsAsRead() {
    CampaignManager& campaigns = *CampaignManager::Instance();
    if (!campaigns.CampaignSave || !campaigns.CampaignSave->IsYearNew || !IsCalm()) return;
    campaigns.CampaignSave->IsYearNew = false;
    campaigns.SaveDuringLevel();
}

// Ends the current speech because the player wants to do something else. A question is answered with "no"; other texts
// count as read.
bool MainStreet::AnswerSpeech() {
    if (!guyManager->IsPanelOpen()) return false;
    for (Button* button : {&*guyManager->guyPanel->CancelButton, &*guyManager->guyPanel->OkButton}) {
        if (!button->GetNode().IsActiveInScene()) continue;
        button->Clicked.Raise(*button, {});
        return true;
    }
    return false;
}

void MainStreet::UpdatePointers() {
    const auto town = TownState::Now();
    if (!town) return;
    const StreetAttention attention = GetAttention();
    const bool isWagonOpen = attention.IsOpen(BuildingType::NONE);
    if (!isWagonOpen) needPointerUpdate = true;
    const Campaign::TenantData& player = town->Player();
    const bool isOut = player.Away || (player.HasMajority() && town->Data.IsEndGame());
    for (const auto& [type, building] : buildings) {
        const BuildingOffers& offers = BuildingOffers::Of(type);
        building->ShowPointer(attention.IsOpen(type) && !isOut && building->IsConstructed() && type != activePanel &&
                              !(visited.contains(type) && offers.NeedsOneVisit()) && offers.WantsAttention(*town));
    }
    // In the first lesson, the arrow at the wagon waits until nobody is speaking any more.
    const bool isLessonHeard = town->IsInitialTutorial && !guyManager->IsSilent();
    if (isLessonHeard) needPointerUpdate = true;
    GetJill()->ShowPointer(isWagonOpen && !isLessonHeard);
}

// ---- Buildings and attention

MainStreetBuilding* MainStreet::FindBuilding(BuildingType type) const {
    const auto found = buildings.find(type);
    return found == buildings.end() ? nullptr : &*found->second;
}

// Throws if there is no wagon, as in a street that is opened without a campaign.
Jill* MainStreet::GetJill() const {
    if (!jill) throw std::logic_error("the street has no wagon to the land");
    return &*jill;
}

bool MainStreet::IsReading() const { return cards->IsReading() || challengeNote->IsActive(); }

void MainStreet::StopReading() {
    cards->CloseScrolls();
    challengeNote->SetActive(false);
}

bool MainStreet::IsDeparting() const { return isFlying || GetJill()->StartedLevel; }

StreetAttention MainStreet::GetAttention() const {
    const auto town = TownState::Now();
    const auto holds = [](const auto& condition) { return condition(); };
    return {.IsLeaving = IsDeparting(),
            .IsCovered = IsCovered(),
            .IsVisiting = activePanel != BuildingType::NONE,
            .IsAsked = GetJill()->IsPanelOpen(),
            .IsCutsceneRunning = !std::ranges::all_of(sendTownMessagesConditions, holds),
            .IsShut = town && town->AreBuildingsClosed(),
            .IsDeserted = town && town->AwaitsTrain(),
            .IsSomebodySpeaking = !guyManager->IsSilent()};
}

}  // namespace Gushmere::Client
