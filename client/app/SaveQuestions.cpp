#include "client/app/SaveQuestions.hpp"

#include <algorithm>
#include <utility>

#include "base/Log.hpp"
#include "client/app/GameKind.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/campaign/CampaignStore.hpp"
#include "client/campaign/SaveTexts.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "engine/scene/Scene.hpp"
#include "engine/text/RichText.hpp"

namespace Gushmere::Client {

using namespace Engine;

namespace {

bool IsAnySceneOpen(std::initializer_list<const char*> scenes) {
    return std::ranges::any_of(scenes, [](const char* name) {
        const Scene* scene = GetRunningApp().FindScene(name);
        return scene && scene->IsActive();
    });
}

// Returns whether a save's game is open or being opened.
bool IsPlayed(const std::string& save) {
    if (CampaignManager::Instance()->CampaignSave && CampaignStore::Now()->IsFile(save)) return true;
    const HandOver& game = SceneSwitcher::Instance()->HandOver;
    // Also checks the kind of game, because the scene of a loading level may not exist yet. In the menu, the kind is
    // Plain.
    const bool isOpen = game.Kind.Type != GameType::Plain || GetRunningApp().FindScene(SceneNames::LevelSceneName);
    return isOpen && !game.Kind.IsCampaign() && !game.HasReplay() && GetLevelName(game.Kind.GetSaveType()) == save;
}

bool HasMessage() {
    return CloudSaver::Instance()->Found.HasMessage() || SavefileHelper::Instance()->HasArchiveNotice();
}

GlobalPopupConfig MakeCampaignQuestion(const SavefileHelper::CampaignConflict& both) {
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

}  // namespace

GlobalPopupConfig MakeQuestion(const char* text, const char* ok, const char* cancel) {
    GlobalPopupConfig popup = GlobalPopupConfig::Question(Localization::GetString(text), ok);
    popup.CancelButtonText = Localization::GetString(cancel);
    return popup;
}

Promise<bool> AskPlayer(const Component& owner, GlobalPopupConfig popup) {
    Promise<bool> answer;
    popup.OkButtonCallback = {owner, [answer]() mutable { answer.Resolve(true); }};
    popup.CancelButtonCallback = {owner, [answer]() mutable { answer.Resolve(false); }};
    const GlobalPopup* shown = &GlobalPopup::Display(std::move(popup));
    for (const auto& button : {shown->okButton, shown->cancelButton}) {
        Node& node = button->GetNode();
        node.SetSize({350, node.GetSize().Y});
    }
    return answer;
}

SaveQuestions& SaveQuestions::Instance() {
    Node& overlay = GetRunningApp().GetOverlay().GetRoot();
    const auto known = overlay.GetAllBelow<SaveQuestions>();
    return known.empty() ? overlay.AddChild("saveQuestions").Add<SaveQuestions>() : *known.front();
}

void SaveQuestions::Created() {
    SavefileHelper::Instance()->IsPlayed = IsPlayed;
    CloudSaver::Instance();  // creates the object that copies each new save to the server
}

void SaveQuestions::Update() {
    const bool isCalm = IsAnySceneOpen({SceneNames::TownSceneName, SceneNames::MenuSceneName});
    if (isCalm && asking.IsSettled() && HasMessage()) Ask().Watch();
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
    try {
        while (HasMessage()) {
            if (std::exchange(saver.Found.IsNewer, false)) {
                GlobalPopup::Display(Localization::GetString("cloud_newer"));
            } else if (std::exchange(saver.Found.IsTooLarge, false)) {
                GlobalPopup::Display(Localization::GetString("cloud_too_large"));
            } else if (SavefileHelper::Instance()->TakeArchiveNotice()) {
                GlobalPopup::Display(Localization::GetString("save_set_aside"));
            } else if (std::exchange(saver.Found.SyncFailed, false)) {
                auto choice = AskPlayer(*this, MakeQuestion("cloud_unread", "startup_try_again", "cloud_go_on"));
                const bool triesAgain = co_await choice;
                if (!triesAgain) continue;
                auto reading = saver.ReadCloud();
                co_await reading;
            } else if (saver.Found.IsDamaged) {
                auto choice =
                    AskPlayer(*this, MakeQuestion("cloud_damaged", "cloud_damaged_replace", "button_decline"));
                const bool replacesIt = co_await choice;
                saver.ReplaceDamaged(replacesIt);
            } else {
                Routine campaign = ResolveCampaignConflict(saver.Found.Campaigns.front());
                co_await campaign;
            }
        }
    } catch (const std::exception& error) {  // thrown if writing fails; both saves are then unchanged
        Base::Log("SaveQuestions").Error("The player's choice can't be kept: {}", error.what());
        saver.Found = {};
        GlobalPopup::Display(Localization::GetString("cloud_conflict_error"));
    }
    done.Resolve();
}

Routine SaveQuestions::ResolveCampaignConflict(SavefileHelper::CampaignConflict contested) {
    auto choice = AskPlayer(*this, MakeCampaignQuestion(contested));
    const bool keepsLocalSide = co_await choice;
    if (!keepsLocalSide && IsPlayed(contested.Name)) {
        // Saves the open campaign and closes it, because the player has chosen the server's version.
        CampaignManager::Instance()->SaveCurrentCampaign(false);
        SceneSwitcher::Instance()->LoadScene(SceneNames::StartupSceneName);
        co_await NextFrame{};
    }
    CloudSaver::Instance()->Choose(contested.Name, keepsLocalSide);
}

}  // namespace Gushmere::Client
