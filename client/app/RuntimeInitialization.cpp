#include "client/app/RuntimeInitialization.hpp"

#include <exception>

#include "base/Log.hpp"
#include "client/app/ChinaAntiAddiction.hpp"
#include "client/app/SaveQuestions.hpp"
#include "client/app/ServerConnection.hpp"
#include "client/campaign/MpCampaignRequestClientWrapper.hpp"
#include "client/campaign/MultiplayerCampaign.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/running/QuitButton.hpp"
#include "client/foundation/start/DisplaySettings.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/online/HalvaneHelper.hpp"
#include "client/online/MultiplayerManager.hpp"
#include "client/publisher/HalvaneSdkHelper.hpp"
#include "client/publisher/HalvaneWrapper.hpp"
#include "client/publisher/Links.hpp"
#include "client/publisher/reports/AccountReports.hpp"
#include "client/publisher/reports/ExceptionManager.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "client/saves/UnsavedSign.hpp"
#include "engine/app/Window.hpp"
#include "engine/net/Http.hpp"
#include "engine/scene/Scene.hpp"
#include "engine/text/RichText.hpp"

namespace Gushmere::Client {

// Logs errors of promises that nobody handles. Failed connections are ignored, because nothing was waiting for these
// requests.
static void LogUnhandled(std::exception_ptr failure) {
    try {
        std::rethrow_exception(failure);
    } catch (const CampaignRequestError& error) {
        auto* campaign = MultiplayerCampaign::Instance();  // null if the game ends before the answer arrives
        if (campaign) campaign->RequestFailed.Raise(*campaign, error.CampaignGameID);
    } catch (const Engine::HttpError& error) {
        if (!error.IsNetworkError())
            Base::Log("RuntimeInitialization").Error("Exception on request uri: {}", error.what());
    } catch (const std::exception& error) {
        Base::Log("RuntimeInitialization").Error("Unhandled failure: {}", error.what());
    }
}

static void BeginPublisher() {
    HalvaneWrapper& publisher = *HalvaneWrapper::Instance();
    HalvaneHelper& helper = *HalvaneHelper::Instance();
    publisher.LoginEvent() = [&helper](const std::string& result) { helper.LoginCallback(result); };
    publisher.Init(HalvaneWrapper::GetSdkSysLanguageCode());
    publisher.QuitEvent() += [&helper](const std::string& result) { helper.QuitCallback(result); };
    publisher.LogoutEvent() += [&helper](const std::string& result) { helper.LogoutCallback(result); };
    HalvaneSdkHelper::Instance()->ChannelNumber = publisher.GetProperties(PropEnum::channelType);
    ServerConnection::Instance();  // must exist before the first login
    Engine::Node& watch = GetRunningApp().GetOverlay().GetRoot().AddChild("publisher");
    watch.Add<HalvaneLogMinimize>();
    watch.Add<ChinaAntiAddiction>();
}

constexpr RuntimeInitialization::Step Steps[] = {
    {"exception reports",
     [] {
         const std::string address = GetSetting("exceptionReports");
         if (!address.empty()) ExceptionManager::Instance()->GetConfig(address);
     }},
    {"publisher", BeginPublisher},
    {"unhandled failures", [] { Engine::SetUnhandledFailureHook(LogUnhandled); }},
    {"progress",
     [] {
         SavefileHelper::Instance()->FindSaveOwner();
         SavefileHelper::Instance()->LoadProgress();
     }},
    {"login",
     [] {
         Base::Log("MultiplayerManager").Info("ReloadSession()");
         MultiplayerManager& server = *MultiplayerManager::Instance();
         SavefileHelper& saves = *SavefileHelper::Instance();
         server.Session = saves.LoadLoginSession().value_or(LoginSession{});
         constexpr int64_t Hour = 3600 * DateTime::TicksPerSecond;
         if (server.Session.Expiration.Ticks < DateTime::Now().Ticks + Hour) server.Session.Token.clear();
         saves.ConnectionString = server.FindHome();
     }},
    {"cloud save", [] { SaveQuestions::Instance(); }},
    {"settings", [] { DisplaySettings::Apply(); }},
    {"unsaved play",
     [] {
         GetRunningApp().GetOverlay().GetRoot().AddTemplate("widgets/unsaved_note");
         QuitButton& out = *QuitButton::Instance();
         out.Ask = UnsavedSign::Leave;
         if (const auto& window = GetRunningApp().Window) {
             window->MayClose = [&out] {
                 out.Go();
                 return false;
             };
         }
     }},
    {"waiting sign", [] { GetRunningApp().GetOverlay().GetRoot().AddTemplate("widgets/waiting_sign"); }},
    {"session info", [] { GetRunningApp().GetOverlay().GetRoot().AddTemplate("widgets/session_info"); }}};

void RuntimeInitialization::Run() { Run(Steps); }

void RuntimeInitialization::Run(std::span<const Step> steps) {
    std::string failures;
    for (const Step& step : steps) {
        try {
            step.Run();
        } catch (const std::exception& error) {
            Base::Log("RuntimeInitialization").Error("Initialization exception: {}: {}", step.Name, error.what());
            failures += "<br>" + Engine::PlainText(error.what());
        }
    }
    if (failures.empty()) return;
    GlobalPopupConfig popup = GlobalPopupConfig::Notice(Localization::GetString("startup_error") + failures);
    popup.HasCloseButton = true;
    GlobalPopup::Display(std::move(popup));
}

}  // namespace Gushmere::Client
