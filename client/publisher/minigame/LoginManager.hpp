#pragma once
#include <functional>
#include <string>

#include "client/foundation/running/Singleton.hpp"

// Logs in through the publisher's mini-game channel: exchanges the codes that the channel provides for a user. This
// edition of the game doesn't use it. The misspelling of SDK_VERISON_NAME is required.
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
    NotConfigured = -9  // the build doesn't set a key or a server address
};
std::string ToStringValue(LoginStatusEnum status);
constexpr int ToIntValue(LoginStatusEnum status) { return static_cast<int>(status); }

class LoginManager : public Singleton<LoginManager> {
public:
    using LoginEvent = std::function<void(const std::string& result)>;
    static std::string ServerAddress;  // the login server's address, which the build sets

    // Logs in and calls `loginEvent` exactly once, with a text in the format of the SDK, which HalvaneLoginCallback can
    // read.
    void DoLogin(const std::string& code, const std::string& anonymousCode, const LoginEvent& loginEvent);
    static void LoginFailCallBack(LoginStatusEnum errCode, const std::string& errMsg, const LoginEvent& loginEvent);

private:
    // Extracts the login's result from the server's reply. Throws a Failure or another exception.
    std::string TakeAnswer(const std::string& reply);

    std::string _userId, _token;  // the user of the last login
};

}  // namespace Gushmere::Client::MiniGame
