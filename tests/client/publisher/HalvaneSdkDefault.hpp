#pragma once
#include "client/publisher/sdk/HalvaneSdk.hpp"

namespace Gushmere::Client {

// Simulates the publisher's SDK. Logins and logouts succeed immediately and call back before they return.
class HalvaneSdkDefault : public HalvaneSdk {
public:
    void Init() override {}
    void Login(Callback loginEvent) override {
        LoginEvent = std::move(loginEvent);
        LoginEvent(R"({"status":"1","adult":"1","channelNo":"110001","game":"gushmere","isGuest":"0",)"
                   R"("token":"sesame","userId":"4711"})");
    }
    void Logout(Callback logoutEvent) override {
        LogoutEvent = std::move(logoutEvent);
        LogoutEvent("");
    }
    void AccountCenter() override {}
    void AccountCenter(Text) override {}
    void SwitchAccount(Text) override {}
    void Helper() override {}
    std::string GetDeviceInfo(Text) override { return {}; }
    void GetDeviceInfo(Text, Text) override {}
    void ShowHelpPage() override {}
    std::string GetProperties(PropEnum) override { return {}; }
};

}  // namespace Gushmere::Client
