#pragma once
#include <string>
#include <vector>

#include "client/publisher/sdk/HalvaneSdk.hpp"

namespace Gushmere::Client {

// The interface between the game and the publisher's services. Callbacks are called on the main thread, in a later
// frame.
class HalvaneWrapper : public Singleton<HalvaneWrapper> {
public:
    using Callback = HalvaneEvent::Callback;

    void Init(const std::string& /*languageCode*/) { sdk.Init(); }
    static std::string GetSdkSysLanguageCode() { return {}; }
    void Login(Callback loginEvent) { sdk.Login(std::move(loginEvent)); }
    void Logout(Callback logoutEvent) { sdk.Logout(std::move(logoutEvent)); }
    // Asks the SDK to quit, and calls `quitEvent` when the game may do so.
    void Quit(Callback quitEvent) { sdk.Quit(false, "", std::move(quitEvent)); }
    std::string GetProperties(PropEnum prop) const { return sdk.GetProperties(prop); }
    std::string GetDeviceInfo(const std::string& encode) const { return sdk.GetDeviceInfo(encode); }
    // Opens one of the publisher's pages: "Protocol", "Privacy" or "License".
    void Start(const std::string& plugName, const std::string& param, const std::string& callback) {
        sdk.Start(plugName, param, callback);
    }
    void EventReport(const std::string& plugName, const std::string& eventKey, const std::string& eventValue) {
        sdk.EventReport(plugName, eventKey, eventValue);
    }
    void Helper() { sdk.Helper(); }
    void AccountCenter() { sdk.AccountCenter(); }
    void ShowStoreReview() { sdk.ShowStoreReview(); }
    // For other editions. This edition's SDK has a single language and doesn't connect accounts.
    static void SwitchLanguage(const std::string& /*languageCode*/, const Callback& /*callback*/) {}
    static void GetLanguageTypes(const Callback& /*callback*/) {}
    static void ShowBindAccountPage() {}
    static std::string ExecuteSDKFuncSync(const std::string& /*method*/, const std::vector<std::string>& /*list*/) {
        return {};
    }
    void SetEnv(const std::string& server) { sdk.SetEnv(server); }

    // The callback for logins, including those that the game hasn't requested.
    Callback& LoginEvent() { return sdk.LoginEvent; }
    Callback& LogoutEvent() { return sdk.LogoutEvent; }
    Callback& QuitEvent() { return sdk.QuitEvent; }

private:
    HalvaneSdk& sdk = HalvaneSdk::Instance();
};

}  // namespace Gushmere::Client
