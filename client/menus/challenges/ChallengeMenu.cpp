#include "client/menus/challenges/ChallengeMenu.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <optional>

#include "base/Log.hpp"
#include "client/app/GameUpdateManager.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/app/WaitingResults.hpp"
#include "client/foundation/content/Rules.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/popups/LoadingOverlay.hpp"
#include "client/foundation/popups/PromiseExtensions.hpp"
#include "client/foundation/start/Versions.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/TextLocalizer.hpp"
#include "client/menus/ChallengeTexts.hpp"
#include "client/menus/challenges/WatchChallenge.hpp"
#include "client/menus/hub/SelectUsername.hpp"
#include "client/online/HalvaneLoginManager.hpp"
#include "client/online/Refusals.hpp"
#include "client/publisher/AnalyticsFactory.hpp"
#include "client/publisher/RichPresence.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "engine/net/Http.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(ChallengeMenu);

constexpr Base::Log MenuLog("ChallengeMenu");
constexpr RequestHelper WithoutSpinner{.ShowSpinner = false};

static std::string NumberText(int number) { return std::to_string(number); }

// Returns whether an unfinished attempt belongs to the given challenge.
static bool IsSameLand(const LevelProgressData& left, const Models::GetChallengeLevelInput& level) {
    const auto areEqual = [](const auto& one, const auto& other, auto... fields) {
        return ((one.*fields == other.*fields) && ...);
    };
    if (left.ReplayVersion != level.ReplayVersion || left.IsDeepMode != level.DeepMode) return false;
    if (level.DeepMode) {
        using Input = DeepModeLevelGenInput;
        return left.DeepModeLevelGenInput &&
               areEqual(*left.DeepModeLevelGenInput, level.ToDeepModeLevelGenInput(), &Input::Seed, &Input::Province,
                        &Input::RockSupplyPerCheckpoint, &Input::WaterSupplyPerCheckpoint);
    }
    using Input = LevelGenInput;
    return left.SingleGameLevelInput &&
           areEqual(*left.SingleGameLevelInput, level.ToLevelGenInput(), &Input::Seed, &Input::Province,
                    &Input::OilSupply, &Input::GasSupply, &Input::HardRockAmount, &Input::WaterSupply,
                    &Input::LavaAmount, &Input::RockAmount);
}

// Returns the unfinished attempt at a challenge, which may be an earlier one. A level that hasn't begun doesn't count,
// because the player has only read its description.
static std::optional<SingleGameSave> FindAttempt() {
    auto save = SavefileHelper::Instance()->LoadSingleGameSave(SingleGameSaveType::WeeklyChallenge);
    return save && save->LevelProgressData && save->LevelProgressData->LastTick > 0 ? std::move(save) : std::nullopt;
}

void ChallengeMenu::Created() {
    if (!MultiplayerManager::Instance()->IsMultiplayerEnabled) return GetNode().SetActive(false);
    Listen(playButton->Clicked, &ChallengeMenu::PlayChallenge);
    // The leaderboard loads the latest scores, and this list must agree with it.
    Listen(leaderboardButton->Clicked, &ChallengeMenu::RequestHighscores);
    Listen(MultiplayerManager::Instance()->ChangeLoginEvent, &ChallengeMenu::OnChangeLogin);
    Listen(MultiplayerManager::Instance()->ChangeUserEvent, &ChallengeMenu::UpdateHighscores);
    Listen(Localization::LanguageChanged, &ChallengeMenu::UpdateHighscores);
    Listen(WaitingResults::Instance()->Settled, &ChallengeMenu::UpdateHighscores);
}

void ChallengeMenu::OnChangeLogin() {
    MenuLog.Info("OnChangeLogin");
    MultiplayerManager::Instance()->HasSubmittedChallenge = false;
    UpdateHighscores();
}

// ---- Loading the challenge

void ChallengeMenu::Update() {
    sinceUpdate += GetClock().RealDelta;
    const int64_t left = isKnown ? GetSecondsLeft() : 0;
    timeLeftLabel->Text = FormatTimeLeft(left);
    if (!updateCurrentChallengePromise.IsSettled() || !MultiplayerManager::Instance()->LoggedIn()) return;
    if (left > 0 && sinceUpdate > REFRESH_SECONDS) return RequestHighscores();  // others may have played meanwhile
    if (left > 0 || sinceUpdate <= retryAfter) return;
    if (!isKnown) MenuLog.Info("[ChallengeMenu] Highscore not retrieved yet, retrying");
    UpdateHighscores();
}

int64_t ChallengeMenu::GetSecondsLeft() const {
    return (challengeInfo.EndDate - DateTime::Now().Ticks) / DateTime::TicksPerSecond;
}

void ChallengeMenu::UpdateHighscores() {
    ShowTitle();  // updates the title now, since the language may have changed
    yourScoreLabel->GetNode().SetActive(false);
    playButton->GetNode().SetActive(false);
    if (!MultiplayerManager::Instance()->LoggedIn()) return DisplayLoggedOutState();
    if (highScoreContainer->GetCount() == 0) ShowMessage("weekly_loading");
    RequestHighscores();
}

// Requests the scores. Until they arrive, the panel stays as it is.
void ChallengeMenu::RequestHighscores() {
    sinceUpdate = 0;
    retryAfter = INIT_RETRY_SECONDS;
    const int update = ++updates;
    const auto sent = SavefileHelper::Instance()->LoadChallengeSubmission();
    const int underWay = sent ? sent->ChallengeID : -1;
    updateCurrentChallengePromise =
        MultiplayerManager::Instance()
            ->Ask(Endpoints::GetCurrentChallenge, {}, {}, WithoutSpinner)
            .Then(this, [this](const Models::GetChallengeInfo& info) { return RequestOwnScore(info); })
            .Then(this,
                  [this, update, underWay](const Standing& standing) {
                      if (update != updates) return;
                      const int id = standing.Challenge.ChallengeID;
                      // If the server has accepted the score while the requests were running, their answers may not
                      // include it yet. The requests are then repeated.
                      const bool hasArrived = underWay == id && !WaitingResults::IsChallengeWaiting(id);
                      hasArrived ? UpdateHighscores() : UpdateDisplay(standing);
                  })
            .Catch(this, [this, update](const std::exception& error) {
                if (update == updates) DisplayNoConnectionState(error);
            });
}

// Requests the player's own score. The result contains no score if the player hasn't played yet.
Engine::Promise<ChallengeMenu::Standing> ChallengeMenu::RequestOwnScore(const Models::GetChallengeInfo& info) {
    MultiplayerManager& server = *MultiplayerManager::Instance();
    const auto found =
        server
            .Ask(Endpoints::GetChallengeScore,
                 {{"userid", NumberText(server.Session.UserID)}, {"challengeid", NumberText(info.ChallengeID)}}, {},
                 WithoutSpinner)
            .Then(this, [info](const Models::GetChallengeScore& score) {
                return Standing{info, score};
            });
    return Recover(found, this, [info](const std::exception& error) {
        ContinueOnNotFound()(error);
        return Engine::Promise<Standing>::Resolved({info, {}});
    });
}

void ChallengeMenu::UpdateDisplay(const Standing& standing) {
    isKnown = true;
    challengeInfo = standing.Challenge;
    caption->SetActive(true);
    // Waits longer before the next request if the server's challenge is already over, because the server has no newer
    // one yet.
    if (challengeInfo.EndDate <= DateTime::Now().Ticks) retryAfter = INIT_RETRY_SECONDS * 4;
    MultiplayerManager::Instance()->HasSubmittedChallenge = standing.Own.has_value();

    ShowTitle();
    Engine::Resources& resources = GetApp().Resources;
    const std::string picture = "area/" + challengeInfo.Province;
    areaImage->GetNode().SetActive(resources.HasSprite(picture));
    if (resources.HasSprite(picture)) areaImage->ShowSprite(picture);

    const bool isSending = WaitingResults::IsChallengeWaiting(challengeInfo.ChallengeID);
    const auto attempt = FindAttempt();
    const bool isOpen = !standing.Own && !isSending,
               isBegun = isOpen && attempt && attempt->ChallengeID == challengeInfo.ChallengeID;
    playButton->GetNode().SetActive(isOpen);
    ShowPlayText(isBegun);
    yourScoreLabel->GetNode().SetActive(true);
    yourScoreLabel->Text =
        standing.Own
            ? fmt::format("{} {} (#{})", Localization::GetString("weekly_your"),
                          FormatChallengeScore(challengeInfo.Province, standing.Own->Score, standing.Own->Depth),
                          standing.Own->Rank)
            : Localization::GetString(isSending ? "weekly_sending"
                                      : isBegun ? "weekly_begun"
                                                : "weekly_one_try");
    leaderboardButton->GetNode().SetActive(true);
    GenerateHighscoreEntries(standing.Own.has_value());
    WaitingResults::Instance()->SendChallenge();
}

void ChallengeMenu::ShowPlayText(bool isBegun) {
    auto& play = playButton->GetNode().Find("label")->Require<TextLocalizer>();
    play.localizationTag = isBegun ? "challenge_go_on" : "challenge_play";
    play.Localize();
}

void ChallengeMenu::ShowTitle() {
    const bool isLong = isKnown && LastsSeveralDays(challengeInfo.startDate(), challengeInfo.endDate());
    titleLocalizer->Text = Localization::GetString(isLong ? "weekly_title" : "daily_title");
    if (isKnown) areaName->Text = Localization::GetString("province_name_" + challengeInfo.Province);
}

void ChallengeMenu::ShowMessage(const char* key) {
    caption->SetActive(isKnown);
    ShowTitle();
    highScoreContainer->Show(0, {});
    message->GetNode().SetActive(true);
    message->Text = Localization::GetString(key);
}

void ChallengeMenu::DisplayLoggedOutState() {
    isKnown = false;
    ShowMessage("weekly_logged_out");
    leaderboardButton->GetNode().SetActive(false);
    playButton->GetNode().SetActive(true);
    // The length of a day, for finding the last midnight (UTC), when the current challenge began.
    constexpr int64_t Day = 24 * 3600 * DateTime::TicksPerSecond;
    const int64_t now = DateTime::Now().Ticks;
    const auto attempt = FindAttempt();
    ShowPlayText(attempt && attempt->Timestamp.Ticks >= now - now % Day);
}

void ChallengeMenu::DisplayNoConnectionState(const std::exception& error) {
    isKnown = false;
    // The server may have just started and still be creating the challenge, so ask again soon.
    if (Engine::GetStatus(error) == 404) {
        retryAfter = 1;
        return ShowMessage("weekly_loading");
    }
    const std::string& server = MultiplayerManager::Instance()->BaseURL;
    MenuLog.Info("Exception on request uri: {}{}: {}", server, Endpoints::GetCurrentChallenge.Path, error.what());
    ShowMessage("no_connection");
    if (SavefileHelper::Instance()->LoadChallengeSubmission()) message->Text = WaitingResults::DescribeDelay(error);
    for (const auto& button : {leaderboardButton, playButton}) button->GetNode().SetActive(false);
    yourScoreLabel->GetNode().SetActive(false);
}

void ChallengeMenu::GenerateHighscoreEntries(bool haveSubmitted) {
    const auto& scores = challengeInfo.HighScores;
    if (scores.empty()) return ShowMessage("weekly_noscores");
    message->GetNode().SetActive(false);
    const int user = MultiplayerManager::Instance()->Session.UserID;
    highScoreContainer->Show(
        std::min(scores.size(), static_cast<size_t>(maxHighscoreEntries)), [=, this](Engine::ListRow& row, size_t i) {
            const Models::PlayerScore& score = challengeInfo.HighScores[i];
            const bool isOwn = score.UserID == user;
            row.GetNode().Find("own")->SetActive(isOwn);
            row.Get<Engine::Label>("rank").Text = NumberText(static_cast<int>(i) + 1);
            row.Get<Engine::Label>("nameText").Text = GetScorerName(score);
            row.Get<Engine::Label>("scoreText").Text =
                FormatChallengeScore(challengeInfo.Province, score.Score, score.Depth);
            auto& watch = row.Get<Engine::Button>("watchReplayButton");
            const bool mayWatch = haveSubmitted && Versions::Instance()->Plays(score.ReplayVersion);
            watch.GetNode().SetActive(mayWatch);
            row.GetNode().Find("scoreText")->SetPosition({mayWatch ? -64.f : -20.f, 0});
            row.Listen(watch.Clicked, [this, score] { AskToWatch(score); });
        });
}

// ---- Watching recordings

void ChallengeMenu::AskToWatch(const Models::PlayerScore& score) {
    const std::string name = GetScorerName(score);
    const bool isOwn = score.UserID == MultiplayerManager::Instance()->Session.UserID;
    GlobalPopupConfig question = GlobalPopupConfig::Question(
        isOwn ? Localization::GetString("watch_own_replay_popup")
              : Localization::GetString("watch_challenge_replay_popup", {"username", Engine::PlainText(name)}),
        "watch_replay");
    question.HeaderText = Localization::GetString("watch_challenge_replay_popup_title");
    question.OkButtonCallback = {this, [this, id = score.UserID, name] { LoadHighscoreReplay(id, name); }};
    GlobalPopup::Display(std::move(question));
}

void ChallengeMenu::LoadHighscoreReplay(int userID, const std::string& userName) {
    WatchChallenge(*this, challengeInfo.ChallengeID, userID,
                   DescribeChallenge(userName, challengeInfo.startDate(), challengeInfo.endDate()),
                   PreReplayMenuState::ChallengeMenuState());
}

// ---- Playing

void ChallengeMenu::PlayChallenge() {
    SavefileHelper& saves = *SavefileHelper::Instance();
    if (saves.Progress().HasCompletedClassicTutorial || !saves.TakeWarning("challenge"))
        return MakeSureLoggedInThenPlayChallenge();
    GlobalPopupConfig question =
        GlobalPopupConfig::Question(Localization::GetString("warning_challengemode"), "challenge_play");
    question.OkButtonCallback = {this, [this] { MakeSureLoggedInThenPlayChallenge(); }};
    GlobalPopup::Display(std::move(question));
}

void ChallengeMenu::MakeSureLoggedInThenPlayChallenge() {
    const auto logIn = [] { return HalvaneLoginManager::Instance()->CheckLoginThenLogin(); };
    GameUpdateManager::Instance()->ShowPopupIfNeeded().Then(this, logIn).Then(this, [this](bool isLoggedIn) {
        if (!isLoggedIn) return;
        // Loads the next challenge, because this one has ended.
        if (isKnown && GetSecondsLeft() <= 0) UpdateHighscores();
        LoadChallengeWhenKnown();
    });
}

// Starts the challenge as soon as it is known whether the player has already played it, which may take a moment after a
// login.
void ChallengeMenu::LoadChallengeWhenKnown() {
    updateCurrentChallengePromise.Then(
        this, [this] { updateCurrentChallengePromise.IsSettled() ? LoadChallenge() : LoadChallengeWhenKnown(); });
}

void ChallengeMenu::LoadChallenge() {
    if (!isKnown) return static_cast<void>(GlobalPopup::Display(Localization::GetString("startup_no_connection")));
    if (MultiplayerManager::Instance()->HasSubmittedChallenge ||
        WaitingResults::IsChallengeWaiting(challengeInfo.ChallengeID))
        return static_cast<void>(GlobalPopup::Display(Localization::GetString("play_challenge_already_played")));
    CheckOnlineAccess(this, [this] { LoadLevel(); });
}

void ChallengeMenu::LoadLevel() {
    LoadingOverlay::During([&] {
        return MultiplayerManager::Instance()->Ask(Endpoints::GetChallengeLevelInput,
                                                   {{"challenge", NumberText(challengeInfo.ChallengeID)}});
    }).Then(this, [this](const Models::GetChallengeLevelInput& level) {
          WarnOfChallengeEnd(level);
      }).Catch(this, DisplayRefusal);
}

// Warns the player if the challenge will end before the level does, because the result wouldn't count.
void ChallengeMenu::WarnOfChallengeEnd(const Models::GetChallengeLevelInput& level) {
    if (!Versions::Instance()->Plays(level.ReplayVersion))
        return static_cast<void>(GlobalPopup::Display(Localization::GetString("challenge_newer_version_required")));
    constexpr int Pauses = 120;
    const int needed = Fix32::CeilToInt(ReadLevelRules(level.LevelConfig).LevelDuration) + Pauses;
    const int64_t left = GetSecondsLeft();
    // The server has just confirmed that the challenge is open. If no time is left, the device's clock is wrong.
    if (left <= 0 || left >= needed) return BeginLevel(level);
    GlobalPopupConfig question = GlobalPopupConfig::Question(
        Localization::GetString("challenge_ends_soon", {"time", FormatTimeLeft(left)}), "challenge_play");
    question.OkButtonCallback = {this, [this, level] { BeginLevel(level); }};
    GlobalPopup::Display(std::move(question));
}

void ChallengeMenu::BeginLevel(const Models::GetChallengeLevelInput& level) {
    SceneSwitcher& scenes = *SceneSwitcher::Instance();
    const SceneSwitcher::ServerLevel given = SceneSwitcher::ReadLevel(level);
    const auto save = SavefileHelper::Instance()->LoadSingleGameSave(SingleGameSaveType::WeeklyChallenge);
    if (save && save->LevelProgressData && IsSameLand(*save->LevelProgressData, level)) {
        scenes.ContinueChallenge(*save->LevelProgressData, given, challengeInfo.ChallengeID);
    } else {
        AnalyticsFactory::Instance()->CustomEvent("play_challenge", "area", level.Province);
        scenes.LoadChallenge(given, challengeInfo.ChallengeID);
    }
    Social::IRichPresence& presence = Social::RichPresence::GetProvider();
    presence.SetStatusChallenge();
    presence.SetDetailParameter(Social::DetailParameter::Area);
    presence.SetAreaParameter(Social::RichPresence::AreaNameToParam(level.Province));
}

}  // namespace Gushmere::Client
