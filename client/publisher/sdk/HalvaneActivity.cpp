/*
 * Answers the SDK's methods by name, using the values in Says, popups and this installation's
 * account. Call is the entry point: requests for data return their result directly, whereas login,
 * logout, initialization and quitting are answered through HalvaneSdkCallBack before Call returns.
 * Callers that mustn't be called back from within their own request therefore have to postpone
 * Call, as HalvaneSdkAndroid does.
 */
#include "client/publisher/sdk/HalvaneActivity.hpp"

#include <nlohmann/json.hpp>

#include "base/Log.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/publisher/InstallationAccount.hpp"
#include "client/publisher/sdk/HalvaneSdkCallBack.hpp"

namespace Gushmere::Client {

constexpr const char* GameCode = "gushmere";

static void ShowPage(const char* heading, const char* text) {
    GlobalPopupConfig page = GlobalPopupConfig::Notice(Localization::GetString(text));
    page.HeaderText = Localization::GetString(heading);
    GlobalPopup::Display(std::move(page));
}

// Other plugin names open nothing.
static void ShowPlugin(const std::string& name) {
    if (name == "Privacy") ShowPage("settings_privacy_policy", "publisher_privacy");
    if (name == "Protocol" || name == "License") ShowPage("settings_agreement", "publisher_protocol");
}

std::string HalvaneActivity::Call(const std::string& method, const std::vector<std::string>& arguments) {
    // Missing arguments count as empty texts, so a short list can't cause an access beyond its
    // end.
    const auto argument = [&](size_t index) { return index < arguments.size() ? arguments[index] : std::string(); };
    if (method == "GetProperties") return GetProperty(argument(0));
    // The variant with a callback name passes one argument; it isn't answered and ends with the
    // empty result below.
    if (method == "GetDeviceInfo" && arguments.empty()) return Says.DeviceInfo;
    if (method == "EventReport") {
        // Counts by the second argument, the event's key; the first is the plugin. A new key
        // starts at 0 and becomes 1 here.
        ++Reports[argument(1)];
        if (Reported) Reported(arguments);
    }
    // Only the variant with a callback has three arguments. The one that returns a text passes two
    // and opens no page.
    if (method == "Start" && arguments.size() == 3) ShowPlugin(argument(0));
    if (method == "AccountCenter") ShowAccount();
    if (method == "Helper" || method == "ShowHelpPage") ShowPage("publisher_help_header", "publisher_help");
    if (method == "InitSDK") HalvaneSdkCallBack::Send("InitCallBack", "");
    if (method == "Login" || method == "SwitchAccount") HalvaneSdkCallBack::Send("LoginCallBack", LogIn());
    if (method == "Logout") HalvaneSdkCallBack::Send("LogoutCallBack", "");
    if (method == "Quit") HalvaneSdkCallBack::Send("QuitCallBack", "");
    // Methods without a result and unknown names both end here, so an unsupported method is
    // ignored without an error.
    return {};
}

void HalvaneActivity::ShowAccount() const {
    // Without a former account there is nothing to change to, so a plain notice replaces the
    // question.
    if (!InstallationAccount::HasFormer()) return ShowPage("publisher_account_header", "publisher_account");
    GlobalPopupConfig page = GlobalPopupConfig::Question(
        Localization::GetString("publisher_account") + "<br><br>" + Localization::GetString("publisher_account_former"),
        "ok", "publisher_account_change");
    page.HeaderText = Localization::GetString("publisher_account_header");
    page.HasCloseButton = true;
    // The change is tied to the cancel button, whose label is "publisher_account_change"; "ok" has
    // no callback here.
    page.CancelButtonCallback = {
        Engine::NoOwner, [this] {
            try {
                InstallationAccount::SwitchToFormerAccount();
                // No Login call precedes this answer, so it reaches the callback stored by the
                // latest login. LogIn opens the account again and thus must follow the switch.
                HalvaneSdkCallBack::Send("LoginCallBack", LogIn());
            } catch (const std::exception& error) {  // thrown if writing to the disk fails
                Base::Log("HalvaneActivity").Error("The account can't be changed: {}", error.what());
                GlobalPopup::Display(Localization::GetString("publisher_login_failed"));
            }
        }};
    GlobalPopup::Display(std::move(page));
}

std::string HalvaneActivity::GetProperty(const std::string& name) const {
    if (name == "channelType") return Says.ChannelType;
    if (name == "media") return Says.Media;
    if (name == "exitGame") return Says.ExitGame;
    // Names that aren't listed, such as "sdkVersionName", yield an empty text.
    return name == "game" ? GameCode : "";
}

// Builds the JSON text that a login callback receives. With a status other than "1" it holds just
// the status and the memo.
std::string HalvaneActivity::LogIn() const {
    nlohmann::json answer{{"status", Says.Status}, {"memo", Says.Memo}};
    if (Says.Status == "1") {
        try {
            // Opened even if Says provides both the id and the token, so a failure to open it
            // makes the login fail in that case too.
            const InstallationAccount account = InstallationAccount::Open();
            answer["userId"] = Says.UserId.empty() ? account.UserId : Says.UserId;
            answer["token"] = Says.Token.empty() ? account.Token : Says.Token;
        } catch (const std::exception& error) {  // thrown if the account can't be read or written
            Base::Log("HalvaneActivity").Error("The account can't be read: {}", error.what());
            // Returns a new object rather than the partly filled one, which would still claim the
            // status "1".
            return nlohmann::json{{"status", "0"}, {"memo", Localization::GetString("publisher_login_failed")}}.dump();
        }
        answer["adult"] = Says.Adult;
        answer["isGuest"] = Says.IsGuest;
        // AccountReports puts this number before the user's id to form the account's name:
        // "110001" and "42" become "11000142".
        answer["channelNo"] = Says.ChannelType;
        answer["game"] = GameCode;
    }
    return answer.dump();
}

}  // namespace Gushmere::Client
