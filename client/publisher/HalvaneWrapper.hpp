#pragma once
#include <string>
#include <vector>

#include "client/publisher/sdk/HalvaneSdk.hpp"

namespace Gushmere::Client {

// The publisher's services as game code sees them. Answers come on the main thread, a frame later or more.
class HalvaneWrapper : public Singleton<HalvaneWrapper> {
public:
    using Callback = HalvaneEvent::Callback;

    void Init(const std::string& /*languageCode*/) { sdk.Init(); }
    static std::string GetSdkSysLanguageCode() { return {}; }
    void Login(Callback loginEvent) { sdk.Login(std::move(loginEvent)); }
    void Logout(Callback logoutEvent) { sdk.Logout(std::move(logoutEvent)); }
    // Calls back once the game may go on quitting.
    void Quit(Callback quitEvent) { sdk.Quit(false, "", std::move(quitEvent)); }
    std::string GetProperties(PropEnum prop) const { return sdk.GetProperties(prop); }
    std::string GetDeviceInfo(const std::string& encode) const { return sdk.GetDeviceInfo(encode); }
    // Opens one of the publisher's pages: "Protocol", "Privacy", "License".
    void Start(const std::string& plugName, const std::string& param, const std::string& callback) {
        sdk.Start(plugName, param, callback);
    }
    void EventReport(const std::string& plugName, const std::string& eventKey, const std::string& eventValue) {
        sdk.EventReport(plugName, eventKey, eventValue);
    }
    void Helper() { sdk.Helper(); }
    void AccountCenter() { sdk.AccountCenter(); }
    void ShowStoreReview() { sdk.ShowStoreReview(); }
    // This edition's SDK speaks its own language and binds no accounts.
    static void SwitchLanguage(const std::string& /*languageCode*/, const Callback& /*callback*/) {}
    static void GetLanguageTypes(const Callback& /*callback*/) {}
    static void ShowBindAccountPage() {}
    static std::string ExecuteSDKFuncSync(const std::string& /*method*/, const std::vector<std::string>& /*list*/) {
        return {};
    }
    void SetEnv(const std::string& server) { sdk.SetEnv(server); }

    // Also for what the SDK tells of its own accord.
    Callback& LoginEvent() { return sdk.LoginEvent; }
    Callback& LogoutEvent() { return sdk.LogoutEvent; }
    Callback& QuitEvent() { return sdk.QuitEvent; }

private:
    HalvaneSdk& sdk = HalvaneSdk::Instance();
};

}  // namespace Gushmere::Client
