#include "client/menus/MainMenu.hpp"

#include <algorithm>

#include "base/Log.hpp"
#include "client/app/CampaignOptions.hpp"
#include "client/app/NotificationManager.hpp"
#include "client/app/SaveQuestions.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/app/ServerConnection.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/popups/LoadingOverlay.hpp"
#include "client/foundation/popups/NoConnectionPopup.hpp"
#include "client/foundation/running/QuitButton.hpp"
#include "client/foundation/running/Sounds.hpp"
#include "client/foundation/start/Versions.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/widgets/DeactivateWithEscape.hpp"
#include "client/foundation/widgets/InputNavigator.hpp"
#include "client/menus/InfoBox.hpp"
#include "client/menus/hub/SelectUsername.hpp"
#include "client/menus/settings/SettingsMenu.hpp"
#include "client/online/HalvaneLoginManager.hpp"
#include "client/online/MultiplayerManager.hpp"
#include "client/online/Refusals.hpp"
#include "client/publisher/AnalyticsFactory.hpp"
#include "client/publisher/CloseApplicationDialog.hpp"
#include "client/publisher/Links.hpp"
#include "client/publisher/RichPresence.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "engine/input/Input.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(MainMenu);

void MainMenu::Created() {
    AnalyticsFactory::Instance()->OpenEvent();
    Listen(continueCampaign->Clicked, &MainMenu::ContinueCampaign);
    for (const auto& button : {newCampaign, firstCampaign})
        Listen(button->Clicked, [this] { campaignMenu->OpenCampaignMenu(true); });
    Listen(singleGame->Clicked,
           [this] { SaveQuestions::Instance().BeforePlay().Then(this, [this] { OnClickSingleGame(); }); });
    Listen(drillfest->Clicked, [this] { drillfestMenu->GetNode().SetActive(true); });
    Listen(online->Clicked, &MainMenu::OpenMultiplayerMenu);
    Listen(settings->Clicked, [this] { OpenSettings("game"); });
    Listen(credits->Clicked, [this] { OpenSettings("credits"); });
    Listen(account->Clicked, [this] { OpenSettings("user"); });
    Listen(rate->Clicked, RateUs::PressRateUs);
    rate->GetNode().SetActive(RateUs::IsAvailable());
    Listen(server->Clicked, [] { ServerConnection::Instance().AskForOtherServer(); });
    Listen(quit->Clicked, &MainMenu::OpenExitDialog);
    Listen(mouseSettings->Clicked, [this] { OpenSettings("mouse"); });
    ShowWords();
    ShowNews(0);
    Listen(multiplayerMenu->lobbyMenu->Refreshed, [this](auto&, int waiting) { ShowNews(waiting); });
    Listen(Localization::LanguageChanged, [this] { ShowWords(); });
    // Updates the texts when saves arrive from a slow server, and when the player chooses another one.
    Listen(SavefileHelper::Instance()->Replaced, [this] { ShowWords(); });
    Listen(ServerConnection::Instance().Changed, [this] { ShowWords(); });
    Listen(MultiplayerManager::Instance()->ChangeLoginEvent, [this] { RequestNews(); });
    Listen(NotificationManager::Instance()->OnlineMenuWanted, [this] {
        ShowOnline(false);  // closes the online menu, so that it reopens with the list of games
        OpenOnline();
    });
    Listen(challengePanel->leaderboardButton->Clicked, [this] { leaderboard->GetNode().SetActive(true); });
    Listen(multiplayerMenu->Closed, [this] { ShowOnline(false); });
}

void MainMenu::Start() {
    SceneSwitcher::Instance()->PlayMenuMusic();
    Social::RichPresence::GetProvider().Clear();
    Social::RichPresence::GetProvider().SetStatusMainMenu();
    const MenuState state = std::exchange(SceneSwitcher::Instance()->MenuState, MenuState::START);
    RequestNews();
    const bool isFromFest = std::exchange(SceneSwitcher::Instance()->OpensDrillfest, false);
    if (isFromFest && state == MenuState::START) drillfestMenu->GetNode().SetActive(true);
    if (state == MenuState::MULTIPLAYER) OpenOnline();
    if (state == MenuState::CHALLENGE) leaderboard->GetNode().SetActive(true);
    NotificationManager::Instance()->CheckForPressedNotification();
}

void MainMenu::Update() {
    constexpr float RefreshSeconds = 12;
    if (GetApp().GetWallTime() - newsRequestedAt > RefreshSeconds) RequestNews();
    if (GetApp().Input.WentDown(Engine::Key::Escape) && AllMenusClosed()) CloseApplicationDialog::Show();
}

// Shows the menu's own buttons in the same frame in which a sub-menu closes.
void MainMenu::LateUpdate() {
    const bool hasReturnedToMenu = !menu->IsActive() && !IsMenuOpen();
    menu->SetActive(!IsMenuOpen());
    if (hasReturnedToMenu) ShowWords();  // updates the texts, because a save may have turned out to be unreadable
    FitMiddle();
}

// Enlarges the title and the large buttons in upright windows, where they have the whole width below the panels in the
// upper corners.
void MainMenu::FitMiddle() {
    constexpr float Panels = 970, Height = 1080, LargestScale = 1.8f;
    const float page = GetNode().GetRect().Height(), scale = std::min(LargestScale, (page - Panels) / Height);
    const bool isUpright = scale > 1;
    middle->SetScale(isUpright ? scale : 1);
    middle->SetPosition({0, isUpright ? -Panels / 2 : 0});
    middle->SetSize({0, isUpright ? Height - page : 0});
}

const Engine::Node* MainMenu::FindOpenMenu() const {
    for (size_t i = 0; i < menusRoot->ChildCount(); ++i) {
        if (menusRoot->GetChild(i).IsActive()) return &menusRoot->GetChild(i);
    }
    return nullptr;
}

bool MainMenu::AllMenusClosed() const {
    if (const Engine::Node* open = FindOpenMenu()) {
        Base::Log("MainMenu").Info("Open menu: {}", open->GetId());
        return false;
    }
    return !DeactivateWithEscape::AnyInStack();
}

// ---- Campaigns

// Updates the texts of the buttons. The largest button is the most likely next step: continue a campaign, or for new
// players begin the first one.
void MainMenu::ShowWords() {
    const CampaignKind& last = GetLastPlayedCampaign();
    const bool hasSave = last.HasSave();
    continueCampaign->GetNode().SetActive(hasSave);
    newCampaign->GetNode().SetActive(hasSave);
    firstCampaign->GetNode().SetActive(!hasSave);
    GetNode().Require<InputNavigator>().answer = hasSave ? *continueCampaign : *firstCampaign;
    if (hasSave) continueCampaign->GetNode().Find("lastCampaign")->Require<Engine::Label>().Text = DescribeSaves(last);
    SavefileHelper& saves = *SavefileHelper::Instance();
    const bool isNewcomer = !saves.Progress().HasWonGushmere &&
                            !saves.CampaignSaveExists(SavefileHelper::SAVENAME_CAMPAIGN_GUSHMERE) &&
                            !saves.CampaignSaveExists(SavefileHelper::SAVENAME_CAMPAIGN_VANTREL);
    for (const auto& button : {newCampaign, firstCampaign}) button->GetNode().Find("highlight")->SetActive(isNewcomer);
    server->GetNode().Find("label")->Require<Engine::Label>().Text = ServerConnection::GetServerButtonText();
}

// Describes the last save, and mentions if there are other saves.
std::string MainMenu::DescribeSaves(const CampaignKind& last) {
    const auto count = std::ranges::count_if(CampaignKinds, &CampaignKind::HasSave);
    const std::string words = DescribeCampaignSave(last);
    if (count < 2) return words;
    return Localization::GetString("menu_campaign_more", {"save", words, "count", std::to_string(count - 1)});
}

void MainMenu::ContinueCampaign() {
    const auto count = std::ranges::count_if(CampaignKinds, &CampaignKind::HasSave);
    if (count > 1) return campaignMenu->OpenCampaignMenu(false);
    if (count == 0) return ShowWords();  // the save has been removed
    CampaignMenu::LoadGame(GetLastPlayedCampaign()).Then(this, [this] {
        ShowWords();  // a damaged save has been archived
    });
}

// ---- Single lands

// Opens the menu for single lands. If there is an unfinished land, first asks whether to continue it. Its save is kept
// until another land begins.
void MainMenu::OnClickSingleGame() {
    const auto open = [this] { singleGameMenu->GetNode().SetActive(true); };
    const auto save = SavefileHelper::Instance()->LoadSingleGameSave(SingleGameSaveType::SingleGame);
    if (!save || !save->LevelProgressData) return open();
    const LevelProgressData& left = *save->LevelProgressData;
    const std::string province = left.IsDeepMode ? left.DeepModeLevelGenInput.value_or(DeepModeLevelGenInput{}).Province
                                                 : left.SingleGameLevelInput.value_or(LevelGenInput{}).Province;
    GlobalPopupConfig question = GlobalPopupConfig::Question(
        Localization::GetString("single_resume", {"land", Localization::GetString("province_name_" + province)}),
        "single_resume_yes", "single_resume_no");
    question.HasCloseButton = question.HighlightsCancel = true;
    question.OkButtonCallback = {this, [] {
                                     AnalyticsFactory::Instance()->CustomEvent("continue_single_game", "", "");
                                     SceneSwitcher::Instance()->ContinueSingleGame();
                                 }};
    question.CancelButtonCallback = {this, open};
    GlobalPopup::Display(std::move(question));
}

// ---- The buttons in the corners

void MainMenu::OpenSettings(std::string_view page) {
    menusRoot->AddTemplate<SettingsMenu>("menus/settings").Open(page);
}

void MainMenu::OpenExitDialog() {
    OpenInfoBox("exit", "really_exit", {this, [] { QuitButton::Instance()->Go(); }});
}

// ---- Online

// Tells players who haven't completed the first lessons that nobody explains the rules online. The message appears only
// once.
void MainMenu::OpenMultiplayerMenu() {
    SavefileHelper& saves = *SavefileHelper::Instance();
    if (saves.Progress().HasCompletedClassicTutorial || !saves.TakeWarning("mp")) return OpenOnline();
    OpenInfoBox("multiplayer", "warning_multiplayer", {this, [this] { OpenOnline(); }});
}

// Opens the online menu. Asks the server for its version each time, since the server may have been updated.
void MainMenu::OpenOnline() {
    LoadingOverlay::During([] {
        return MultiplayerManager::Instance()->Ask(Endpoints::GetLatestGameVersion,
                                                   {{"platform", Versions::Instance()->Platform}});
    })
        .Then(this,
              [this](const std::optional<Models::GameVersion>& newest) {
                  Versions::Instance()->ServerGameVersion = newest.value().MajorVersion;
                  if (!Versions::Instance()->CheckGameVersionUpToDate()) return;
                  HalvaneLoginManager::Instance()->CheckLoginThenLogin().Then(this, [this](bool isLoggedIn) {
                      if (isLoggedIn) CheckOnlineAccess(this, [this] { ShowOnline(true); });
                  });
              })
        .Catch(this, [](const std::exception& error) {
            Base::Log("MainMenu").Info("The server doesn't tell its version: {}", error.what());
            // Not shown if a message about the player's finished year is open. The player may just have left a level,
            // so the text also says that it is saved.
            if (!NoConnectionPopup::ShowIfNetworkError(error, "online_no_connection")) DisplayRefusal(error);
        });
}

void MainMenu::ShowOnline(bool isShown) {
    multiplayerMenu->GetNode().SetActive(isShown);
    menu->SetActive(!IsMenuOpen());
    if (!isShown) RequestNews();
}

// ---- Online games that are waiting for the player. The list of games requests them itself while it is open.

void MainMenu::RequestNews() {
    newsRequestedAt = GetApp().GetWallTime();
    if (menu->IsActive() && MultiplayerManager::Instance()->LoggedIn()) multiplayerMenu->lobbyMenu->Refresh();
}

void MainMenu::ShowNews(int waiting) {
    if (std::exchange(ready, waiting) < waiting && menu->IsActive()) PlaySound(*this, "interface/message");
    Engine::Node& news = *online->GetNode().Find("news");
    news.SetActive(waiting > 0);
    news.Find("newsCount")->Require<Engine::Label>().Text = std::to_string(waiting);
}

}  // namespace Gushmere::Client
