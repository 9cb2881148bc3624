/*
 * Passes SDK requests to HalvaneActivity by method name. Call posts a request to the main thread
 * and gives no result, while CallData runs it at once and returns its text; both log exceptions
 * instead of passing them on.
 */
#include "client/publisher/sdk/HalvaneSdkAndroid.hpp"

#include <array>

#include "base/Log.hpp"
#include "client/publisher/sdk/HalvaneActivity.hpp"

namespace Gushmere::Client {
namespace {

constexpr Base::Log BridgeLog("HalvaneSdkAndroid");

std::string CallActivity(HalvaneActivity& activity, const char* method, const std::vector<std::string>& arguments) {
    try {
        return activity.Call(method, arguments);
    } catch (const std::exception& error) {
        BridgeLog.Error("{} failed: {}", method, error.what());
        return {};
    }
}

}  // namespace

HalvaneSdkAndroid::HalvaneSdkAndroid() : activity(*HalvaneActivity::Instance()) {}

void HalvaneSdkAndroid::Login(Callback loginEvent) {
    // The callback must be in place before the request is posted, as the answer looks it up by
    // then. It replaces the previous one.
    LoginEvent = std::move(loginEvent);
    Call("Login");
}

void HalvaneSdkAndroid::Logout(Callback logoutEvent) {
    LogoutEvent = std::move(logoutEvent);
    Call("Logout");
}

void HalvaneSdkAndroid::Quit(bool hasDialog, Text extField, Callback quitEvent) {
    QuitEvent = std::move(quitEvent);
    // The flag travels as text, because the activity accepts only strings.
    Call("Quit", {hasDialog ? "true" : "false", extField});
}

std::string HalvaneSdkAndroid::GetProperties(PropEnum prop) {
    constexpr std::array names{"channelType", "game", "media", "exitGame", "sdkVersionName"};
    // The enum's value is the index into the names, so exitGame, with the value 3, selects
    // "exitGame". Both lists must keep the same order.
    return CallData("GetProperties", {names.at(static_cast<size_t>(prop))});
}

void HalvaneSdkAndroid::Call(const char* methodName, Arguments param) {
    // Moving the arguments into the task keeps them alive until it runs. The object itself is only
    // referred to and must last as long.
    GetRunningApp().MainThread.Post(
        [this, methodName, param = std::move(param)] { CallActivity(activity, methodName, param); });
}

std::string HalvaneSdkAndroid::CallData(const char* methodName, const Arguments& param) {
    // An empty text can mean that the activity had no answer or that it threw.
    return CallActivity(activity, methodName, param);
}

}  // namespace Gushmere::Client
