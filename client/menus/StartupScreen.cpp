#include "client/menus/StartupScreen.hpp"

#include <algorithm>

#include "base/Log.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/app/ServerConnection.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/widgets/DeactivateWithEscape.hpp"
#include "client/online/MultiplayerManager.hpp"
#include "client/publisher/CloseApplicationDialog.hpp"
#include "client/publisher/HalvaneSdkHelper.hpp"
#include "client/publisher/HalvaneWrapper.hpp"
#include "engine/input/Input.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(StartupScreen);

constexpr Base::Log ScreenLog("StartupScreen");
constexpr const char* AgeReminderSeen = "playerpref_agewarning_firsttime";

static void ShowAgeReminder() { GlobalPopup::Display(Localization::GetString("age_reminder")); }

// Reads the publisher's distribution channel from the SDK, and waits if the SDK doesn't know it yet. The channel may
// have a server of its own.
static Routine ReadChannel() {
    HalvaneSdkHelper& publisher = *HalvaneSdkHelper::Instance();
    const auto read = [&publisher] {
        if (publisher.ChannelNumber.empty())
            publisher.ChannelNumber = HalvaneWrapper::Instance()->GetProperties(PropEnum::channelType);
        if (MultiplayerManager::Instance()->LoadBaseURL()) ServerConnection::Instance().Connect();
    };
    co_await NextFrame{};
    read();
    co_await RealSeconds{1};
    read();
}

void StartupScreen::Created() {
    Listen(ServerConnection::Instance().Changed, &StartupScreen::Refresh);
    Listen(splash->Ended, &StartupScreen::Refresh);
    Listen(Localization::LanguageChanged, [this] { Refresh(); });
    Listen(startButton->Clicked, [] {
        if (MultiplayerManager::Instance()->LoggedIn()) ScreenLog.Info("[StartupScreen] Already logged in");
        ScreenLog.Info("[StartupScreen] Activate next scene (2)");
        SceneSwitcher::Instance()->LoadScene(SceneNames::MenuSceneName);
    });
    Listen(serverButton->Clicked, [] { ServerConnection::Instance().ChooseServer(); });
    Listen(ageReminderButton->Clicked, ShowAgeReminder);
    Listen(accountButton->Clicked, [] { HalvaneWrapper::Instance()->AccountCenter(); });
    Listen(helpButton->Clicked, [] { HalvaneWrapper::Instance()->Helper(); });
}

void StartupScreen::Start() {
    ServerConnection::Instance().EnterStartScreen();
    StartRoutine(ReadChannel());
    Refresh();
}

void StartupScreen::Update() {
    legalPlate->SetActive(!HalvaneSdkHelper::Instance()->IsOverseas());
    const Input& input = GetApp().Input;
    const bool isBack = input.WentDown(Key::Escape);
    const bool isTouched =
        std::ranges::any_of(input.GetTouches(), [](const Touch& touch) { return touch.Phase == TouchPhase::Began; });
    if (!splash->IsOver()) {
        if (isTouched || isBack || input.IsEntered() || input.WentDown(Key::Space)) splash->End();
    } else if (isBack && !DeactivateWithEscape::AnyInStack()) {
        CloseApplicationDialog::Show();
    }
}

void StartupScreen::Refresh() {
    const bool isSettled = ServerConnection::Instance().IsSettled(), isReady = splash->IsOver() && isSettled;
    if (splash->IsOver()) SceneSwitcher::Instance()->PlayMenuMusic();
    loadingObject->SetActive(splash->IsOver() && !isSettled);
    startButton->GetNode().SetActive(isReady);
    serverButton->GetNode().Find("label")->Require<Label>().Text = ServerConnection::GetServerButtonText();
    if (!isReady) return;
    ScreenLog.Info("[StartupScreen] Nothing is blocking, enable start button");
    if (GetApp().Preferences.Has(AgeReminderSeen)) return;
    GetApp().Preferences.SetInt(AgeReminderSeen, 1);
    ShowAgeReminder();
}

}  // namespace Gushmere::Client
