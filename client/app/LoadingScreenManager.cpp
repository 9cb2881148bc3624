/*
 * Keeps a single loading screen in the app's overlay and runs each scene change behind it. Load
 * shows the screen and starts the LoadScene routine, which makes the queued requests, opens the
 * scene and waits until both are ready. The scene is then held in `loaded` until OpenLoadedScene
 * activates it, either at once or when the player presses the button to continue. Errors go to
 * Leave, which shows a message and then leads away from the failed scene.
 */
#include "client/app/LoadingScreenManager.hpp"

#include <utility>

#include "base/Log.hpp"
#include "client/app/LoadingTips.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/app/WaitingResults.hpp"
#include "client/campaign/MpCampaignRequestClientWrapper.hpp"
#include "client/campaign/MultiplayerCampaign.hpp"
#include "client/foundation/looks/Lifetimes.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/popups/NoConnectionPopup.hpp"
#include "client/foundation/running/Settings.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/online/Refusals.hpp"
#include "core/level/PlayableRules.hpp"
#include "core/records/JsonFields.hpp"
#include "engine/app/Guard.hpp"
#include "engine/net/Http.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(LoadingScreenManager);

constexpr const char* Place = "loadingScreen";

// Opens a page of the menu without another loading screen.
static void OpenMenu(MenuState page) {
    SceneSwitcher& scenes = *SceneSwitcher::Instance();
    scenes.MenuState = page;
    scenes.LoadScene(SceneSwitcher::MenuSceneName);
}

// Returns to the scene from which the next one couldn't be opened. If that was a level, opens the menu instead, where
// the player can continue the level.
static void ReturnAfterFailure() {
    const GameKind& kind = GameKind::Now();
    // Games that need the server go to their own menu page, whichever scene was open before.
    if (kind.NeedsServer()) return OpenMenu(kind.GetMenu());
    SceneSwitcher& scenes = *SceneSwitcher::Instance();
    const std::string back = scenes.PreviousScene;
    const bool isLost = back.empty() || back == SceneSwitcher::LevelSceneName;
    isLost ? scenes.BackToMenu() : void(scenes.LoadScene(back));
}

// Creates the screen on first use and later finds it by its node name. It starts hidden, so that
// IsShown stays false until Load is called.
LoadingScreenManager& LoadingScreenManager::Instance() {
    Engine::Node& overlay = GetRunningApp().GetOverlay().GetRoot();
    if (auto* there = overlay.Find<LoadingScreenManager>(Place)) return *there;
    Engine::Node& made = overlay.AddTemplate("loading", Place);
    made.SetActive(false);
    return made.Require<LoadingScreenManager>();
}

// Doesn't use Instance, because a mere question shouldn't create the screen.
bool LoadingScreenManager::IsShown() {
    const auto* there = GetRunningApp().GetOverlay().Find<LoadingScreenManager>(Place);
    return there && there->GetNode().IsActive();
}

bool LoadingScreenManager::SkipLoadingScreen() { return Settings::SkipLoadingScreen.IsOn(); }

void LoadingScreenManager::Load(std::string scene) {
    // The earlier routine has to end first, or it could still set `loaded` to its own scene after
    // the new load has begun.
    loading.Stop();
    loaded = nullptr;
    GetNode().SetActive(true);
    CheckLoaded(false);
    // If tips are skipped, ChooseLoadingTip isn't called at all, so no tip is recorded as told
    // without having been seen.
    ShowTip(SkipLoadingScreen() ? nullptr : ChooseLoadingTip(GetScene().Random));
    loading = StartRoutine(LoadScene(std::move(scene)));
}

void LoadingScreenManager::ShowTip(const Tip* shown) {
    tip->SetActive(shown != nullptr);
    if (!shown) return;
    picture->Show(*shown);
    nameText->Text = Localization::GetString(shown->NameLocalizationKey);
    bodyText->Text = Localization::GetString(shown->BodyLocalizationKey);
}

Engine::Routine LoadingScreenManager::LoadScene(std::string name) {
    // Both are declared outside the try block, so that the code after it can close the scene and
    // pass on the error.
    std::exception_ptr failure;
    Engine::Handle<Engine::Scene> scene;
    try {
        std::vector<Engine::Promise<>> promises;
        // The list is emptied before the first factory runs. Each request thus belongs to one load
        // only, and a factory that adds another one queues it for the next load.
        for (const PromiseFactory& factory : std::exchange(promisesToExecute, {})) promises.push_back(factory());
        Engine::Promise<> all = Engine::All(promises);
        all.Watch();  // marks errors as handled, in case the player leaves before the next frame
        co_await Engine::NextFrame{};
        scene = &GetApp().OpenScene(name, false);
        while (!SceneSwitcher::Instance()->CanLoadScene) co_await Engine::NextFrame{};
        // The requests must be finished before PrepareLevel is called, because they may be what
        // puts the level into HandOver.
        co_await all;
        while (!SceneSwitcher::Instance()->HandOver.PrepareLevel()) co_await Engine::NextFrame{};
    } catch (...) {
        failure = std::current_exception();
    }
    if (failure) {
        // The handle is still empty if a factory threw before the scene was opened.
        if (scene) scene->Close();
        Leave(failure);
        co_return;
    }
    loaded = scene;
    CheckLoaded(true);
    // This must remain the last step: it leads to Deactivate, which stops this same routine.
    if (SkipLoadingScreen()) OpenLoadedScene();
}

void LoadingScreenManager::CheckLoaded(bool isLoaded) {
    for (Engine::Node* waiting : {loadingObject.Get(), spinnerImage.Get(), spinnerImageSmall.Get()}) {
        waiting->SetActive(!isLoaded);
    }
    continueObject->GetNode().SetActive(isLoaded);
}

// Does nothing until LoadScene has set `loaded`. The scene is activated before Deactivate, which
// clears the handle and runs the waiting actions.
void LoadingScreenManager::OpenLoadedScene() {
    if (!loaded) return;
    loaded->SetActive(true);
    EmergeFromDark(GetApp());
    Deactivate();
}

void LoadingScreenManager::Deactivate() {
    auto* shown = GetRunningApp().GetOverlay().Find<LoadingScreenManager>(Place);
    if (!shown) return;
    shown->loading.Stop();
    shown->loaded = nullptr;
    // The actions are taken out of the list first, so an action that adds another one leaves it
    // for the next change. They run while the screen's node is still active.
    for (const auto& act : std::exchange(shown->OnSceneLoadedActions, {})) act();
    shown->GetNode().SetActive(false);
}

// Returns to the online menu because the year's result couldn't be sent. Tells the player that the result is saved and
// can be sent later from the list of games. This message replaces the list's own message about the lost connection.
void LoadingScreenManager::LeaveWithResult(const std::exception& error) {
    NoConnectionPopup::Display().SetBodyText(WaitingResults::DescribeDelay(error));
    // Leave is called from within the loading routine. Posting the change of scene keeps it out of
    // that routine.
    GetApp().MainThread.Post([] { OpenMenu(MenuState::MULTIPLAYER); });
}

// Throws the error again to sort it by type. The general text chosen first remains for unreadable
// data and unknown errors; the other cases replace it.
void LoadingScreenManager::Leave(std::exception_ptr failure) {
    std::string text = Localization::GetString("loading_screen_error");
    try {
        std::rethrow_exception(failure);
    } catch (const Engine::HttpError& error) {
        if (error.IsNetworkError()) text = Localization::GetString("startup_no_connection");
        const auto* ofCampaign = dynamic_cast<const CampaignRequestError*>(&error);
        // An unsent result has its own message and way back, so the popup below is skipped.
        if (ofCampaign && ofCampaign->Question == Endpoints::SubmitReplay.Name) return LeaveWithResult(error);
        if (ofCampaign && ofCampaign->IsSeatLost()) {
            text = Localization::GetString("mp_seat_lost");
            // The popup below tells the player about the lost seat, so it counts as announced.
            MultiplayerCampaign::Instance()->HasAnnouncedLostSeat = true;
        }
        Base::Log("LoadingScreenManager").Warn("The server didn't send the data for the next scene: {}", error.what());
    } catch (const UnplayableRules& error) {
        text = ExplainRefusal(error);
        Base::Log("LoadingScreenManager").Warn("The next scene can't be shown: {}", error.what());
    } catch (const JsonError& error) {  // the server's answer is invalid, for example due to a bad connection
        Base::Log("LoadingScreenManager").Warn("The data for the next scene can't be read: {}", error.what());
    } catch (...) {
        Engine::LogFailure("loading a scene", failure);
    }
    GlobalPopupConfig popup = GlobalPopupConfig::Notice(text);
    popup.HasCloseButton = true;
    // The scene changes only when the player closes the message.
    popup.PopupClosedCallback = {this, ReturnAfterFailure};
    GlobalPopup::Display(std::move(popup));
}

void LoadingScreenManager::Update() {
    const float seconds = GetClock().RealDelta;
    // The two images turn in opposite directions, by elapsed time and not by frame: at a speed of
    // 100, a frame of 0.02 seconds turns an image by 2 degrees.
    spinnerImage->SetAngle(spinnerImage->GetAngle() - spinnerSpeed * seconds);
    spinnerImageSmall->SetAngle(spinnerImageSmall->GetAngle() + spinnerSpeedSmall * seconds);
}

}  // namespace Gushmere::Client
