#include "client/town/street/MainStreet.hpp"

#include <algorithm>
#include <stdexcept>
#include <utility>

#include "client/app/GameKind.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/campaign/CampaignKind.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/campaign/MultiplayerCampaign.hpp"
#include "client/campaign/TenantNames.hpp"
#include "client/foundation/running/Scenes.hpp"
#include "client/foundation/running/Settings.hpp"
#include "client/foundation/running/Sounds.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"
#include "client/foundation/widgets/DeactivateWithEscape.hpp"
#include "client/publisher/AnalyticsFactory.hpp"
#include "client/town/Feast.hpp"
#include "client/town/cards/TenantCards.hpp"
#include "client/town/street/BuildingPanel.hpp"
#include "client/town/street/CampaignEventSubscriber.hpp"
#include "client/town/street/DrillfestLimits.hpp"
#include "client/town/street/Jill.hpp"
#include "client/town/street/MainStreetBuilding.hpp"
#include "client/town/street/StreetSounds.hpp"
#include "client/town/street/TownPauseMenu.hpp"
#include "engine/input/Input.hpp"
#include "engine/render/Renderer.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(MainStreet);

namespace {

constexpr int DeepestDebt = -25000;  // beyond it the mayor asks whether to go on

// All that may open over the street, the most likely first, and then the land that the wagon goes to.
void ReadAhead(Renderer& renderer, const Campaign::CampaignData& data) {
    const Campaign::Campaign& definition = *data.Campaign;
    const std::string map = "map/" + definition.Map.Value;
    for (const char* path : {"map/table", "auction", "area"}) renderer.ReadAhead(path);
    renderer.ReadAhead(map);
    for (int i = 0; i < definition.ProvinceAmount(); ++i) renderer.ReadAhead(map + "_" + definition.ProvinceOrdered(i));
    for (const char* path : {"stocks", "games", "tips", "water", "money"}) renderer.ReadAhead(path);
    if (!definition.Artifacts.empty()) renderer.ReadAhead("collection");
    for (const char* path : {"hud", "world"}) renderer.ReadAhead(path);
    if (data.GetCurrentAreaIndex() < 0) return;
    for (const char* half : {"_wide_1", "_wide_2"}) {
        renderer.ReadAhead("levelbackgrounds/bkg_air_" + data.CurrentProvince() + half);
    }
}

}  // namespace

MainStreet::MainStreet() = default;
MainStreet::~MainStreet() = default;

MainStreet& MainStreet::Of(Scene& scene) { return FindTheOne<MainStreet>(scene); }

void MainStreet::Created() {
    BeTheOne(*this);
    const CampaignManager& campaigns = *CampaignManager::Instance();
    isOnline = campaigns.IsOnline();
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
    ApplyDrillfestLimits(*this);
    guyManager->MayInterrupt = [this] {
        const bool isEndHeard = !isEndDue && GetClock().RealTime >= silentUntil;
        return isEndHeard && GetAttention().MayBeSpokenTo();
    };
    cards->IsCalm = [this] { return IsCalm(); };
    Listen(leave->Clicked, [this] { pauseMenu->GetNode().SetActive(true); });
    Listen(beginAgain->Clicked, [this] { GetJill()->DisplayPanel(); });
    Listen(toMenu->Clicked, [this] { pauseMenu->BackToMenu(false); });
}

// ---- The town opens

void MainStreet::Start() {
    CampaignManager& campaigns = *CampaignManager::Instance();
    // The player may have gone back to the menu while the town was loading: then its campaign isn't open any more.
    if (!campaigns.CampaignInitialized() || GameKind::Now().IsMultiplayer() != isOnline) return;
    SceneSwitcher& scenes = *SceneSwitcher::Instance();
    TownEvents& events = TownEvents::Of(GetScene());
    Listen(events.OnGameWin, [] { AnalyticsFactory::Instance()->CustomEvent("finish_campaign", "won", "1"); });
    Listen(events.OnGameLost, [] { AnalyticsFactory::Instance()->CustomEvent("finish_campaign", "won", "0"); });
    Listen(events.Changed, [this] { arePointersDue = true; });
    Listen(events.TownEntered, [this] { arePointersDue = true; });
    Listen(GetApp().FocusLost, [] { CampaignManager::Instance()->SaveCurrentCampaign(false); });

    if (!isOnline) {
        campaigns.CampaignData()->CheckAndFixGlitchedBonusIsland();
        subscriber = std::make_unique<CampaignEventSubscriber>(*campaigns.CampaignData(), *this);
    }
    arrival = std::exchange(scenes.HandOver.Town, {.IsSameVisit = true});
    useMessageQueue = arrival.HasPlayed || campaigns.CampaignData()->Occasion == 1;
    if (arrival.HasPlayed) events.Raise(events.StartOccasion);
    Greet();
    events.Raise(events.TownInitialized);
    events.Raise(events.TownEntered);
    if (arrival.HasPlayed && !isEndDue) PlaySound(*this, "town/bell");  // a new year
    if (isOnline) ShowDueRecap();
    BeginSpeech();
    ReadAhead(GetApp().Renderer, *campaigns.CampaignData());
}

void MainStreet::Greet() {
    const auto town = TownState::Now();
    const Campaign::CampaignData& data = town->Data;
    const auto* seat = town->Online ? town->Online->CurrentPlayerStatus() : nullptr;
    if (seat && seat->LatestLevelPlayedOccasion <= 0) {
        AddBuildingMessage({BuildingType::TOWNHALL, Localization::GetString("narrative_campaignstart_mp")});
    }
    if (!town->Online && !town->Player().HasMajority() && data.Occasion == town->Definition().GetMaxOccasions() + 1 &&
        !town->Player().Away && !town->HasWon()) {
        AddBuildingMessage({BuildingType::TOWNHALL, Localization::GetString("introduce_area5start_mayor_done")});
    }
    if (town->Player().Money() >= DeepestDebt || town->HasLost()) return;
    const std::string debt = FormatMoney(-town->Player().Money());
    const auto giveUp = [this, isOnline = town->Online != nullptr] {
        isOnline ? pauseMenu->LeaveGame() : SceneSwitcher::Instance()->LoadMenu(MenuState::START);
    };
    AddBuildingMessage(
        {.Building = BuildingType::BANK,
         .Text = Localization::GetString(town->Online ? "big_dept_giveup_mp" : "big_dept_giveup_sp", {"dept", debt}),
         .OnOk = giveUp,
         .HasCancelButton = true});
}

// After a level its profits are counted first; then people may speak.
void MainStreet::BeginSpeech() {
    const auto town = TownState::Now();
    const bool isCounted = arrival.HasPlayed && !arrival.WasOnIsland && !town->Online && town->Data.Occasion >= 2;
    if (town->WasLeft(Due::Land)) return Attend(Due::Land);
    if (!isCounted || !Settings::ShowProfitsPanel.IsOn()) return guyManager->StartDequeue();
    OpenScreen("screens/profits");
}

void MainStreet::EnterTown() {
    TownEvents& events = TownEvents::Of(GetScene());
    events.Raise(events.TownEntered);
}

void MainStreet::ShowEnd() {
    const auto town = TownState::Now();
    const bool hasWon = town->HasWon();
    const Campaign::TenantData* winner = town->Online ? nullptr : town->FindWinner();
    const std::string words =
        winner && winner != &town->Player()
            ? Localization::GetString("game_over_winner", {"name", NameOnCard(winner->Name, false)})
            : Localization::GetString(hasWon ? "game_won" : "game_over");
    gameoverText->SetActive(true);
    auto& label = gameoverText->Find("words")->Require<Label>();
    label.Text = words;
    label.Tint = GetApp().Resources.GetColor(hasWon ? "teal" : "red");
    feast->GetNode().SetActive(hasWon);
    // Nobody is left standing in a town that has nothing more to do.
    toMenu->GetNode().GetParent()->SetActive(!town->IsBonusIslandDue());
    beginAgain->GetNode().SetActive(AllowedStart(*town).MayBeginAnew);
}

void MainStreet::PlayEnd() {
    constexpr double Moment = 3.5;  // of the tune, until somebody speaks
    ShowEnd();
    if (std::exchange(wasEndPlayed, true)) return;
    const bool hasWon = TownState::Now()->HasWon();
    silentUntil = GetClock().RealTime + Moment;
    sounds->PlayOnce(hasWon ? "music/victory" : "music/defeat");
    if (hasWon) feast->Begin();
}

// ---- Arrows follow from the state; nobody sets them by hand

void MainStreet::Update() {
    if (std::exchange(arePointersDue, false)) UpdatePointers();
    if (activePanel == BuildingType::NONE && !IsDeparting()) guyManager->ResumeSpeeches();
    const bool isComing = useMessageQueue && guyManager->HasActivePanel();  // the last to speak
    if (awaited != BuildingType::NONE && MayVisit(awaited) && !isComing)
        BuildingClicked(std::exchange(awaited, BuildingType::NONE));
    if (std::exchange(wasReading, bool(report)) && !IsCovered()) guyManager->StartDequeue();
    if (isEndDue && !IsCovered()) {
        isEndDue = false;
        PlayEnd();
    }
    // A scroll that is open stays; the speech comes after it.
    Node& speech = guyManager->guyPanel->GetNode();
    speech.SetOpacity(cards->IsReading() ? 0.f : 1.f);
    speech.SetTouchable(!cards->IsReading());
    ForgetNews();
    const Input& input = GetApp().Input;
    const bool isBack = input.WentDown(Key::Escape) || input.WentDown(Key::Back);
    if (isBack && !wasBusy && !IsBusy() && !AnswerSpeech()) pauseMenu->GetNode().SetActive(true);
}

// Only called once all news were read: a player who closes the game earlier hears them the next time.
void MainStreet::ForgetNews() {
    CampaignManager& campaigns = *CampaignManager::Instance();
    if (!campaigns.CampaignSave || !campaigns.CampaignSave->IsYearNew || !IsCalm()) return;
    campaigns.CampaignSave->IsYearNew = false;
    campaigns.SaveMeanwhile();
}

// Ends the speech that is open, for a player who goes elsewhere: a question is answered with no, other words count as
// read.
bool MainStreet::AnswerSpeech() {
    if (!guyManager->IsPanelOpen()) return false;
    for (Button* button : {&*guyManager->guyPanel->CancelButton, &*guyManager->guyPanel->OkButton}) {
        if (!button->GetNode().IsActiveInScene()) continue;
        button->Clicked.Raise(*button, {});
        return true;
    }
    return false;
}

void MainStreet::LateUpdate() { wasBusy = IsBusy(); }

// Something else answers Escape.
bool MainStreet::IsBusy() const {
    return GetAttention().IsElsewhere() || pauseMenu->GetNode().IsActive() || DeactivateWithEscape::AnyInStack();
}

void MainStreet::UpdatePointers() {
    const auto town = TownState::Now();
    if (!town) return;
    const bool isFree = GetAttention().IsLedOn();
    if (!isFree) arePointersDue = true;
    const Campaign::TenantData& player = town->Player();
    const bool isOut = player.Away || (player.HasMajority() && town->Data.IsEndGame() && !town->IsBonusIslandDue());
    for (const auto& [type, building] : buildings) {
        building->ShowPointer(isFree && !isOut && building->IsConstructed() && type != activePanel &&
                              !(sawMarket && type == BuildingType::UNDERGROUND) &&
                              BuildingOffers::Of(type).WantsAttention(*town));
    }
    GetJill()->ShowPointer(isFree);
}

// ---- Visits

MainStreetBuilding* MainStreet::FindBuilding(BuildingType type) const {
    const auto found = buildings.find(type);
    return found == buildings.end() ? nullptr : &*found->second;
}

Jill* MainStreet::GetJill() const {
    if (!jill) throw std::logic_error("the street has no wagon to the land");
    return &*jill;
}

bool MainStreet::IsDeparting() const { return isFlying || GetJill()->StartedLevel; }

StreetAttention MainStreet::GetAttention() const {
    const auto holds = [](const auto& condition) { return condition(); };
    return {.IsLeaving = IsDeparting(),
            .IsCovered = IsCovered(),
            .IsVisiting = activePanel != BuildingType::NONE,
            .IsAsked = GetJill()->IsPanelOpen(),
            .IsStaged = !std::ranges::all_of(sendTownMessagesConditions, holds),
            .IsShut = !canClickBuildings,
            .IsHeard = !guyManager->IsSilent(),
            .IsHeardOut = useMessageQueue && (guyManager->QueueActive() || guyManager->IsPanelOpen())};
}

void MainStreet::Visit(BuildingType type) {
    if (!BuildingClicked(type) && GetAttention().IsPressRemembered()) awaited = type;
}

bool MainStreet::BuildingClicked(BuildingType type) {
    if (!MayVisit(type) || (type != BuildingType::NONE && type == activePanel)) return false;
    GetJill()->ClosePanel();
    if (activePanel != BuildingType::NONE && !panel->MayLeave()) return false;
    LeaveBuilding();
    // The words that were open count as read, if there was time for it. That may have opened a screen.
    constexpr double Glance = 0.7;
    if (guyManager->IsPanelOpen() && GetClock().RealTime - spokenAt > Glance) guyManager->CloseCurrentPanel();
    if (screen) return false;
    if (type != BuildingType::NONE || guyManager->IsPanelOpen()) guyManager->SetSpeechesAside();
    if (type == BuildingType::NONE) return true;
    Meet(type);
    if (FindBuilding(type)) ShowBuilding(type);
    return true;
}

// His introduction counts as heard.
void MainStreet::Meet(BuildingType type) {
    const auto introduction = introductions.extract(type);
    if (!introduction.empty()) guyManager->SkipSpeech(introduction.mapped());
}

// Only the visit ends. Speeches that are waiting stay.
void MainStreet::LeaveBuilding() {
    activePanel = awaited = BuildingType::NONE;
    panel->Hide();
    leave->GetNode().SetActive(true);
    guyManager->RemoveQueuedDialog([](const GuyDialog& dialog) { return dialog.Dialog.empty(); });
    arePointersDue = true;
}

void MainStreet::ShowBuilding(BuildingType type) {
    const auto town = TownState::Now();
    const BuildingOffers& offers = BuildingOffers::Of(type);
    if (type == BuildingType::UNDERGROUND && FindBuilding(type)->IsConstructed()) {
        sawMarket = true;
        OpenScreen("screens/underground");
        return;
    }
    const BuildingType speaker = offers.GetSpeaker(*town);
    if (speaker != type || !FindBuilding(type)->IsConstructed()) {
        return AddBuildingMessage({.Building = speaker, .Text = offers.GetSheetText(*town)});
    }
    activePanel = type;
    cards->CloseScrolls();
    FindBuilding(type)->ShowPointer(false);
    GuyDialog dialog = MakeDialog(type);
    dialog.WalkGuy = !offers.FindStandIn(*town);
    dialog.OnOpenCallback = [this, type] {
        if (activePanel != type) return;
        panel->Show(type);
        leave->GetNode().SetActive(false);  // the panel has a way out of its own
    };
    guyManager->QueueGuyDialog(std::move(dialog));
}

// ---- Speech

// The keeper walks out of his door and stops somewhere before it.
GuyDialog MainStreet::MakeDialog(BuildingType type) {
    MainStreetBuilding& building = *buildings.at(type);
    const auto onStage = [&](const Node& node) { return guyManager->GetNode().FromPixels(node.GetPixelPosition()); };
    const Vec2 one = onStage(*building.walkClamp1), other = onStage(*building.walkClamp2);
    const Vec2 door = onStage(building.door ? *building.door : building.GetNode());
    const float way = GetScene().Random.Range(0.f, 1.f);
    GuyDialog dialog(TownState::Now()->Find(type)->Guy, {door.X, std::max(one.Y, other.Y)}, one + (other - one) * way,
                     &building);
    dialog.StartWalkCallback = [&building] { building.SetDoor(true); };
    dialog.EndWalkCallback = [&building] { building.SetDoor(false); };
    return dialog;
}

// She stands by her wagon already.
GuyDialog MainStreet::MakeWagonDialog() {
    GuyAnimation& driver = *GetJill()->guy;
    const Vec2 place = guyManager->GetNode().FromPixels(driver.GetNode().GetPixelPosition());
    GuyDialog dialog(GetJill()->guyID, place, place, &driver);
    dialog.WalkGuy = false;
    dialog.Mouth = *driver.speechAnchor;
    return dialog;
}

void MainStreet::AddBuildingMessage(Message message) {
    const BuildingType type = message.Building;
    AddMessage(type == BuildingType::NONE ? MakeWagonDialog() : MakeDialog(type), std::move(message));
}

void MainStreet::AddMessage(GuyDialog dialog, Message message) {
    dialog.Dialog = std::move(message.Text);
    dialog.HasOkButton = true;
    dialog.HasCancelButton = message.HasCancelButton;
    dialog.OkButtonCallback = std::move(message.OnOk);
    dialog.AlwaysLast = message.AlwaysLast;
    if (message.IsIntroduction) introductions[message.Building] = dialog.Dialog;
    dialog.OnOpenCallback = [this, next = std::move(message.OnOpen)] {
        spokenAt = GetClock().RealTime;
        cards->CloseScrolls();  // he would stand behind them
        if (next) next();
    };
    if (message.Invites) {
        dialog.MaySpeak = [what = *message.Invites] {
            const auto town = TownState::Now();
            return town && town->IsDue(what);
        };
    }
    dialog.CloseDialogCallback = [this, next = std::move(message.OnClose), invites = message.Invites] {
        arePointersDue = true;
        if (next) next();
        if (invites) Attend(*invites);
    };
    guyManager->QueueGuyDialog(std::move(dialog));
}

// ---- Full screens

TownScreen& MainStreet::OpenScreen(std::string_view layout) {
    LeaveBuilding();
    guyManager->PauseDequeue();
    if (guyManager->IsPanelOpen()) guyManager->CloseCurrentPanel();
    if (screen) return *screen;  // his last word has led there
    cards->CloseScrolls();
    TownScreen& opened = windows->AddTemplate<TownScreen>(layout);
    screen = opened;
    SetTownAudio(true);
    const bool hasTune = !opened.GetTune().empty();
    if (hasTune) sounds->PlayMusic(opened.GetTune());
    opened.GetNode().Add<DeactivateWithEscape>([&](auto& escape) { escape.Close = [&opened] { opened.Leave(); }; });
    Listen(opened.PauseWanted, [this] { pauseMenu->GetNode().SetActive(true); });
    Listen(opened.Closed, [this, hasTune] {
        screen = nullptr;
        if (hasTune) sounds->PlayMusic({});
        SetTownAudio(false);
        EnterTown();
        guyManager->StartDequeue();
    });
    return opened;
}

void MainStreet::SetTownAudio(bool mute) { sounds->SetMuted(mute); }

}  // namespace Gushmere::Client
