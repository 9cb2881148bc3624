#include "client/app/SaveQuestions.hpp"

#include <algorithm>
#include <utility>

#include "base/Log.hpp"
#include "client/app/GameKind.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/campaign/MultiplayerCampaign.hpp"
#include "client/campaign/SaveTexts.hpp"
#include "client/foundation/popups/LoadingOverlay.hpp"
#include "client/foundation/popups/Questions.hpp"
#include "client/foundation/running/Scenes.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/online/MultiplayerManager.hpp"
#include "client/online/Refusals.hpp"
#include "engine/scene/Scene.hpp"
#include "engine/text/RichText.hpp"

namespace Gushmere::Client {

using namespace Engine;

// Returns whether a save's game is open or being opened.
static bool IsPlayed(const std::string& save) {
    const CampaignManager& campaigns = *CampaignManager::Instance();
    if (campaigns.CampaignSave && campaigns.GetSaveName() == save) return true;
    const HandOver& game = SceneSwitcher::Instance()->HandOver;
    // Also checks the kind of game, because the scene of a loading level may not exist yet. In the menu, the kind is
    // Plain.
    const bool isOpen = game.Kind.Type != GameType::Plain || GetRunningApp().FindScene(SceneNames::LevelSceneName);
    if (isOpen && !game.Kind.IsCampaign() && !game.HasReplay() && GetLevelName(game.Kind.GetSaveType()) == save)
        return true;
    // A closing level will still save itself, although SceneSwitcher already contains the data of the next scene.
    return save.starts_with("level_") && std::ranges::any_of(GetRunningApp().GetScenes(), [](const Scene* scene) {
               return scene->IsClosing() && scene->GetName() == SceneNames::LevelSceneName;
           });
}

static GlobalPopupConfig MakeCampaignQuestion(const SavefileHelper::CampaignConflict& both) {
    const bool isOlderHere = both.Here.Timestamp < both.There.Timestamp;
    const std::string older = Localization::GetString("cloud_conflict_older"),
                      newer = Localization::GetString("cloud_conflict_newer");
    GlobalPopupConfig popup = GlobalPopupConfig::Question(Localization::GetString(
        "cloud_conflict_body", {"campaign", PlainText(GetCampaignTitle(both.Name, both.There)), "here",
                                DescribePlay(both.Here), "hereTime", FormatSaveTime(both.Here.Timestamp), "there",
                                DescribePlay(both.There), "thereTime", FormatSaveTime(both.There.Timestamp)}));
    popup.HeaderText = Localization::GetString("cloud_conflict_title");
    popup.OkButtonText = Localization::GetString("cloud_conflict_download", {"relative", isOlderHere ? older : newer});
    popup.CancelButtonText =
        Localization::GetString("cloud_conflict_upload", {"relative", isOlderHere ? newer : older});
    popup.HighlightsOk =
        HasMoreProgress(both.There, both.Here);  // as a warning, highlights the choice that would discard more progress
    popup.HighlightsCancel = !popup.HighlightsOk;
    return popup;
}

SaveQuestions& SaveQuestions::Instance() {
    return GetOrAddComponent<SaveQuestions>(GetRunningApp().GetOverlay().GetRoot());
}

void SaveQuestions::Created() {
    SavefileHelper::Instance()->IsPlayed = IsPlayed;
    CloudSaver::Instance();  // creates the object that copies each new save to the server
    // Levels are paused when the player returns, so their questions needn't wait. Elsewhere, Update asks.
    Listen(GetApp().FocusGained, [this] {
        CloudSaver::Instance()->Refresh().Then(this, [this] {
            if (HasMessage() && GetApp().FindScene(SceneNames::LevelSceneName)) Ask();
        });
    });
}

void SaveQuestions::Update() {
    const bool isStarting = GetApp().FindScene(SceneNames::StartupSceneName);  // ServerConnection asks there
    const bool isFree = !isStarting && IsCalm() && !GlobalPopup::IsAnyOpen();
    if (isFree && asking.IsSettled() && HasMessage()) Ask().Watch();
}

bool SaveQuestions::HasMessage() const {
    return CloudSaver::Instance()->Found.HasMessage() || (!notice && !SavefileHelper::Instance()->FindNotice().empty());
}

// Shows a message until the player closes it. If the game ends before that, the next start shows it again.
void SaveQuestions::ShowNotice(const std::string& key) {
    GlobalPopupConfig message = GlobalPopupConfig::Notice(Localization::GetString(key));
    message.PopupClosedCallback = {*this, [key] { SavefileHelper::Instance()->RemoveNotice(key); }};
    notice = GlobalPopup::Display(std::move(message));
}

Promise<> SaveQuestions::BeforePlay() {
    if (!CloudSaver::Instance()->HasCloud()) return Promise<>::Resolved();
    return LoadingOverlay::During([] { return CloudSaver::Instance()->Refresh(); }).Then(this, [this] {
        return HasMessage() ? Ask() : Promise<>::Resolved();
    });
}

Promise<> SaveQuestions::Ask() {
    if (asking.IsSettled()) {
        asking = {};
        StartRoutine(AskAll(asking));
    }
    return asking;
}

Routine SaveQuestions::AskAll(Promise<> done) {
    CloudSaver& saver = *CloudSaver::Instance();
    const SavefileHelper& saves = *SavefileHelper::Instance();
    std::function<void()> resume;  // continues the game that was closed
    try {
        while (HasMessage()) {
            if (std::exchange(saver.Found.IsNewer, false)) {
                GlobalPopup::Display(Localization::GetString("cloud_newer"));
            } else if (const std::string key = saves.FindNotice(); !notice && !key.empty()) {
                ShowNotice(key);
            } else if (std::exchange(saver.Found.SyncFailed, false)) {
                const bool wasInLevel = GetApp().FindScene(SceneNames::LevelSceneName);
                auto choice = AskPlayer(*this, GlobalPopupConfig::Question(Localization::GetString("cloud_unread"),
                                                                           "startup_try_again", "cloud_go_on"));
                const bool triesAgain = co_await choice;
                if (!triesAgain) continue;
                auto reading = saver.ReadCloud();
                co_await reading;
                // If the player has begun to play meanwhile, Update asks the rest later.
                if (!wasInLevel && !IsCalm()) break;
            } else if (std::exchange(saver.Found.IsAccountExchanged, false)) {
                GlobalPopup::Display(Localization::GetString("account_exchanged"));
                MultiplayerManager::Instance()->LogIn().Catch(NoOwner, [](const std::exception&) {});
            } else if (auto there = std::exchange(saver.Found.ContinuedGame, std::nullopt)) {
                Routine closing = CloseGame(std::move(*there), resume);
                co_await closing;
            } else {
                Routine campaign = ResolveCampaignConflict(saver.Found.Campaigns.front());
                co_await campaign;
            }
        }
    } catch (const UnansweredError&) {
        // Everything that waits for the answers is abandoned, because it belongs to the former server.
        asking = Promise<>::Resolved();
        co_return;
    } catch (const std::exception& error) {  // thrown if writing fails; both saves are then unchanged
        Base::Log("SaveQuestions").Error("The player's choice can't be kept: {}", error.what());
        saver.Found = {};
        GlobalPopup::Display(Localization::GetString("cloud_conflict_error"));
    }
    if (resume) resume();
    done.Resolve();
}

Routine SaveQuestions::ResolveCampaignConflict(SavefileHelper::CampaignConflict contested) {
    auto choice = AskPlayer(*this, MakeCampaignQuestion(contested));
    const bool keepsLocalSide = co_await choice;
    CloudSaver::Instance()->Choose(contested.Name, keepsLocalSide);
}

// Closes the open game and merges its save with the other device's. Sets `resume` to a function that continues it.
Routine SaveQuestions::CloseGame(CloudSaveData there, std::function<void()>& resume) {
    const CampaignManager& campaigns = *CampaignManager::Instance();
    SceneSwitcher& scenes = *SceneSwitcher::Instance();
    const MultiplayerCampaign& online = *MultiplayerCampaign::Instance();
    const GameKind kind = GameKind::Now();
    if (kind.Type == GameType::Plain && !campaigns.CampaignSave) co_return;  // the player has left the game meanwhile
    if (kind.IsOnlineCampaign()) {
        resume = [&online, id = campaigns.MultiplayerGameID, server = online.CampaignServerUrl,
                  queue = online.QueueType, names = online.UserNameMap] {
            online.LoadCampaign(id, server, queue, names).Catch(NoOwner, [](const std::exception& error) {
                DisplayRefusal(error);
            });
        };
    } else if (kind.IsCampaign()) {
        resume = [&scenes, name = campaigns.CurrentSaveName] {
            if (SavefileHelper::Instance()->CampaignSaveExists(name)) scenes.ContinueCampaign(name);
        };
    } else {
        resume = [&scenes, kind] { scenes.ContinueSingleGame(kind); };
    }
    CampaignManager::Instance()->SaveCurrentCampaign(false);
    scenes.LoadScene(SceneNames::MenuSceneName);
    co_await NextFrame{};  // the closing scenes save the game, and the campaign is closed after them
    co_await NextFrame{};
    // Uses the copy that has already arrived. On a slow line, requesting it again would take longer than players wait.
    auto& conflicts = CloudSaver::Instance()->Found.Campaigns;
    conflicts = SavefileHelper::Instance()->StoreCloudSaveData(there);
    // The other device may have begun a later challenge, whose result wouldn't count for this one.
    const auto left =
        kind.IsChallenge() ? SavefileHelper::Instance()->LoadSingleGameSave(kind.GetSaveType()) : std::nullopt;
    if (left && left->ChallengeID != kind.ChallengeID) resume = nullptr;
    if (resume && conflicts.empty()) GlobalPopup::Display(Localization::GetString("save_continued_elsewhere"));
}

}  // namespace Gushmere::Client
