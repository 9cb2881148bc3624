#pragma once
#include <concepts>
#include <functional>
#include <string>
#include <type_traits>
#include <utility>

#include "client/foundation/running/Singleton.hpp"

namespace Gushmere::Client {

// Properties of this installation that the publisher's SDK provides. The names are the SDK's own.
enum class PropEnum { channelType, game, media, exitGame, sdkVersionName };

// Holds the callbacks for the SDK's answers. An assignment replaces all of them; `+=` adds one.
class HalvaneEvent {
public:
    class Callback {
    public:
        using Action = std::function<void(const std::string&)>;
        Callback() = default;
        template <std::invocable<const std::string&> F>
        requires(!std::same_as<std::remove_cvref_t<F>, Callback>) Callback(F&& action)
            : action(std::forward<F>(action)) {}
        Callback& operator+=(Action other);
        explicit operator bool() const { return action != nullptr; }
        void operator()(const std::string& text) const { action(text); }

    private:
        Action action;
    };
    Callback LoginEvent, LogoutEvent, QuitEvent, EnterSideBarEvent;
};

// The publisher's SDK, with one function for each of its operations. Callbacks are called on the main thread, never
// from within the call. Game code uses HalvaneWrapper instead. Functions without a caller are for other editions.
class HalvaneSdk : public HalvaneEvent {
public:
    static HalvaneSdk& Instance();  // created on first use
    virtual ~HalvaneSdk() = default;

    using Text = const std::string&;
    virtual void Init() = 0;
    virtual void Uninit() {}
    virtual void Login(Callback loginEvent) = 0;
    virtual void Logout(Callback logoutEvent) = 0;
    virtual void Quit(bool /*hasDialog*/, Text /*extField*/, Callback /*quitEvent*/) {}
    virtual void AccountCenter() = 0;
    virtual void AccountCenter(Text jsonString) = 0;
    virtual void SwitchAccount(Text type) = 0;
    virtual void Helper() = 0;
    virtual std::string GetDeviceInfo(Text encode) = 0;
    virtual void GetDeviceInfo(Text encode, Text callback) = 0;
    virtual void ShowHelpPage() = 0;
    virtual std::string GetProperties(PropEnum prop) = 0;
    virtual void ShowWebView(Text /*param*/) {}
    virtual void EventReport(Text /*plugName*/, Text /*eventKey*/, Text /*eventValue*/) {}
    virtual void ShushuReport(Text /*eventKey*/, Text /*eventValue*/) {}
    virtual std::string GetNetworkUid() { return {}; }
    virtual void ReportNetworkLog(Text /*urlJson*/, Text /*log*/) {}
    virtual void CheckNetWorkStatus(Text /*callback*/) {}
    virtual void Start(Text /*plugName*/, Text /*param*/, Text /*callback*/) {}
    virtual std::string Start(Text /*plugName*/, Text /*param*/) { return {}; }
    virtual void Share(Text /*manager*/, Text /*param*/, Text /*callback*/) {}
    virtual void SetZoneId(Text /*zoneId*/) {}
    virtual void ShowStoreReview() {}
    virtual void LoginReport(Text /*data*/) {}
    virtual void CreateRoleReport(Text /*data*/) {}
    virtual void LevelUpReport(Text /*data*/) {}
    virtual void SetGlobalNotificationListener(Text /*callback*/) {}
    virtual std::string CanAutoLogin() { return {}; }
    virtual void SetEnv(Text /*env*/) {}  // the server whose accounts are meant
    virtual std::string GetReportBaseInfo(Text /*encode*/) { return {}; }
    virtual void CheckScene(Callback /*checkSceneEvent*/) {}
    virtual void SetEnterSideBarListener(Callback /*enterSideBarEvent*/) {}
    virtual void NavigateToScene(Callback /*navigateToSceneEvent*/) {}
    virtual void CreateShortcut(Callback /*createShortcutEvent*/) {}
};

}  // namespace Gushmere::Client
