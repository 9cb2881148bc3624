/*
 * Carries the game's requests to HalvaneActivity and keeps the callbacks for its answers. Login,
 * Logout and Quit first store their callback and then post the call; the activity answers through
 * HalvaneSdkCallBack, which fetches the stored callback from HalvaneSdk::Instance. The instance is
 * kept among the running app's members, and posted calls refer to it, so it must still exist when
 * they run.
 */
#include "client/publisher/sdk/HalvaneSdk.hpp"

#include <array>
#include <vector>

#include "base/Log.hpp"
#include "client/publisher/sdk/HalvaneActivity.hpp"
#include "client/publisher/sdk/HalvaneSdkCallBack.hpp"

namespace Gushmere::Client {

constexpr Base::Log BridgeLog("HalvaneSdkAndroid");

// Both ways of calling end here. An exception becomes an error in the log and an empty result, so
// callers can't tell a failure from an empty answer.
static std::string CallActivity(HalvaneActivity& activity, const char* method,
                                const std::vector<std::string>& arguments) {
    try {
        return activity.Call(method, arguments);
    } catch (const std::exception& error) {
        BridgeLog.Error("{} failed: {}", method, error.what());
        return {};
    }
}

// Calls the methods of the Android activity that have the same names. Methods that return a text are called
// immediately, the others later on the main thread. If a call fails, the error is logged and the callback isn't called.
class HalvaneSdkAndroid : public HalvaneSdk {
public:
    // Keeps a reference, so the activity must outlive this object.
    HalvaneSdkAndroid() : activity(*HalvaneActivity::Instance()) {}

    void Init() override { Call("InitSDK"); }

    void Login(Callback loginEvent) override {
        // Stored before the call is posted, so that the answer finds it. The assignment also
        // discards callbacks that were added with += earlier. If two logins are requested in quick
        // succession, both answers go to the second callback.
        LoginEvent = std::move(loginEvent);
        Call("Login");
    }

    void Logout(Callback logoutEvent) override {
        LogoutEvent = std::move(logoutEvent);
        Call("Logout");
    }

    void Quit(bool hasDialog, Text extField, Callback quitEvent) override {
        QuitEvent = std::move(quitEvent);
        Call("Quit", {hasDialog ? "true" : "false", extField});
    }

    void AccountCenter() override { Call("AccountCenter"); }
    void AccountCenter(Text jsonString) override { Call("AccountCenter", {jsonString}); }
    // Takes no callback: the activity answers with "LoginCallBack", so the result goes to the
    // LoginEvent that is stored at that time.
    void SwitchAccount(Text type) override { Call("SwitchAccount", {type}); }
    void Helper() override { Call("Helper", {"", "", ""}); }
    // The parameter isn't passed on, because the activity returns the device's data only if there
    // are no arguments.
    std::string GetDeviceInfo(Text) override { return CallData("GetDeviceInfo"); }
    void GetDeviceInfo(Text, Text callback) override { Call("GetDeviceInfo", {callback}); }
    void ShowHelpPage() override { Call("ShowHelpPage"); }

    std::string GetProperties(PropEnum prop) override {
        // The order must match PropEnum, whose value is the index: media is 2 and selects "media".
        // For a value beyond the list, at throws before CallActivity is entered, so that exception
        // reaches the caller.
        constexpr std::array names{"channelType", "game", "media", "exitGame", "sdkVersionName"};
        return CallData("GetProperties", {names.at(static_cast<size_t>(prop))});
    }

    void ShowWebView(Text param) override { Call("ShowWebView", {param}); }
    void EventReport(Text plugName, Text eventKey, Text eventValue) override {
        Call("EventReport", {plugName, eventKey, eventValue});
    }
    void ShushuReport(Text eventKey, Text eventValue) override { Call("ShushuReport", {eventKey, eventValue}); }
    std::string GetNetworkUid() override { return CallData("GetNetworkUid", {""}); }
    void ReportNetworkLog(Text urlJson, Text log) override { Call("ReportNetworkLog", {urlJson, log}); }
    void CheckNetWorkStatus(Text callback) override { Call("CheckNetWorkStatus", {callback}); }
    // The number of arguments tells the two variants apart in the activity, since both use the
    // name "Start".
    void Start(Text plugName, Text param, Text callback) override { Call("Start", {plugName, param, callback}); }
    std::string Start(Text plugName, Text param) override { return CallData("Start", {plugName, param}); }
    void Share(Text manager, Text param, Text callback) override { Call("Share", {manager, param, callback}); }
    void LoginReport(Text data) override { Call("LoginReport", {data}); }
    void CreateRoleReport(Text data) override { Call("CreateRoleReport", {data}); }
    void LevelUpReport(Text data) override { Call("LevelUpReport", {data}); }
    void SetGlobalNotificationListener(Text callback) override { Call("SetGlobalNotificationListener", {callback}); }
    std::string CanAutoLogin() override { return CallData("CanAutoLogin"); }
    void SetEnv(Text env) override { Call("SetEnv", {env}); }
    std::string GetReportBaseInfo(Text encode) override { return CallData("GetReportBaseInfo", {encode}); }

private:
    using Arguments = std::vector<std::string>;

    // The task keeps only the pointer to the name, so the name must be a string literal or live
    // equally long. The arguments are owned copies, because the caller's texts may be gone when
    // the task runs.
    void Call(const char* methodName, Arguments param = {}) {
        GetRunningApp().MainThread.Post(
            [this, methodName, param = std::move(param)] { CallActivity(activity, methodName, param); });
    }

    // Runs on the caller's thread and returns the activity's answer without waiting for calls that
    // were posted earlier.
    std::string CallData(const char* methodName, const Arguments& param = {}) {
        return CallActivity(activity, methodName, param);
    }

    HalvaneActivity& activity;
};

// Appends an action by wrapping the present one and the new one in a single function. Adding A, B
// and C gives ((A, B), C), which calls them in that order with the same text. If an action is
// already present, the new one must not be empty, because calling an empty std::function throws.
HalvaneEvent::Callback& HalvaneEvent::Callback::operator+=(Action other) {
    if (!action) {
        action = std::move(other);
    } else {
        action = [first = std::move(action), second = std::move(other)](const std::string& text) {
            // If the first action throws, the second isn't called.
            first(text);
            second(text);
        };
    }
    return *this;
}

HalvaneSdk& HalvaneSdk::Instance() {
    Base::Members& services = GetRunningApp().Members;
    if (auto* made = services.Get<HalvaneSdkAndroid>()) return *made;
    // Prepares the receiver of the answers before the SDK object exists. This can't recurse,
    // because Init doesn't ask for the SDK's instance.
    HalvaneSdkCallBack::Init();
    return services.Add<HalvaneSdkAndroid>();
}

}  // namespace Gushmere::Client
