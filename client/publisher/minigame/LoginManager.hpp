#pragma once
#include <functional>
#include <string>

#include "client/foundation/running/Singleton.hpp"

// The way in through the publisher's mini-game channel, without his SDK's own login: codes that the channel gave are
// exchanged for a user. Nothing in this edition begins it.
namespace Gushmere::Client::MiniGame {

struct HalvaneConstants {
    static constexpr const char *MINIGAME_CHANNELNO = "130077", *GAME_CODE = "wubtern", *SDK_VERISON_NAME = "v1.0",
                                *CHANNEL_CHECK_LOGIN_API = "/channel/minigame_sdk_login.do", *SUCCESS_GAME = "1",
                                *TAG = "HalvaneMiniGame";
    static constexpr int SUCCESS_SERVER = 0;
};

enum class LoginStatusEnum {
    MiniGameLoginFailed = -1,
    EmptyResponse = -2,
    ParseError = -3,
    DecryptEmpty = -4,
    ParseDataError = -5,
    ServerError = -6,
    NetworkError = -7,
    LoginCheckError = -8,
    NotConfigured = -9  // this build knows neither key nor server
};
std::string ToStringValue(LoginStatusEnum status);
constexpr int ToIntValue(LoginStatusEnum status) { return static_cast<int>(status); }

class LoginManager : public Singleton<LoginManager> {
public:
    using LoginEvent = std::function<void(const std::string& result)>;
    static std::string ServerAddress;  // from the build's settings

    // Calls back exactly once, with a text like the SDK's own: HalvaneLoginCallback reads it.
    void DoLogin(const std::string& code, const std::string& anonymousCode, const LoginEvent& loginEvent);
    static void LoginFailCallBack(LoginStatusEnum errCode, const std::string& errMsg, const LoginEvent& loginEvent);

private:
    std::string TakeAnswer(const std::string& reply);  // the result's text; throws a Failure or another exception

    std::string _userId, _token;  // of the last login
};

}  // namespace Gushmere::Client::MiniGame
