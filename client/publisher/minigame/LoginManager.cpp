#include "client/publisher/minigame/LoginManager.hpp"

#include <fmt/format.h>

#include <stdexcept>

#include "client/publisher/ciphers/AesHelper.hpp"
#include "client/publisher/minigame/HttpHelper.hpp"
#include "client/publisher/minigame/LogUtil.hpp"
#include "core/records/JsonFields.hpp"
#include "engine/app/Guard.hpp"

namespace Gushmere::Client::MiniGame {
namespace {

struct BaseBean {
    GUSHMERE_MEMBERS((int32_t, status), (std::string, message), (std::string, data))
};

struct LoginCallbackBean {
    GUSHMERE_MEMBERS((std::string, status), (std::string, statusCode), (std::string, adult), (std::string, age),
                     (std::string, bind), (std::string, channelNo, HalvaneConstants::MINIGAME_CHANNELNO),
                     (std::string, game, HalvaneConstants::GAME_CODE), (std::string, isGuest), (std::string, memo),
                     (std::string, registTime), (std::string, token), (std::string, userId), (std::string, userName))
};

struct Failure : std::runtime_error {
    explicit Failure(LoginStatusEnum status) : Failure(status, ToStringValue(status)) {}
    Failure(LoginStatusEnum status, const std::string& message) : std::runtime_error(message), Status(status) {}
    LoginStatusEnum Status;
};

void Note(const std::string& text) { LogUtil::LogDebug(HalvaneConstants::TAG, text); }

[[noreturn]] void Fail(const char* text, LoginStatusEnum status) {
    LogUtil::LogError(HalvaneConstants::TAG, text);
    throw Failure(status);
}

// Returns a member of a JSON object as text, even if it is a number.
std::string GetText(const nlohmann::json& object, const char* name) {
    const nlohmann::json& value = object.at(name);
    return value.is_string() ? value.get<std::string>() : value.dump();
}

}  // namespace

std::string LoginManager::ServerAddress = GUSHMERE_PUBLISHER_LOGIN_SERVER;

std::string ToStringValue(LoginStatusEnum status) {
    // The texts for the values -1, -2 and so on.
    constexpr std::array Texts{
        "小游戏SDK回调登录失败：", "返回数据为空", "解析数据异常", "解密数据为空",        "解析数据异常",
        "服务端返回错误",          "网络异常",     "登录校验异常", "此版本未配置登录服务"};
    const auto index = static_cast<size_t>(-1 - ToIntValue(status));
    return index < Texts.size() ? Texts[index] : "登录失败";
}

void LoginManager::DoLogin(const std::string& code, const std::string& anonymousCode, const LoginEvent& loginEvent) {
    if (!AesHelper::IsReady() || ServerAddress.empty()) {
        return LoginFailCallBack(LoginStatusEnum::NotConfigured, ToStringValue(LoginStatusEnum::NotConfigured),
                                 loginEvent);
    }
    const nlohmann::ordered_json question{{"code", code},
                                          {"anonymousCode", anonymousCode},
                                          {"game", HalvaneConstants::GAME_CODE},
                                          {"channelNo", HalvaneConstants::MINIGAME_CHANNELNO}};
    // A copy for the log, without the login codes, because these give access to the account.
    nlohmann::ordered_json noted = question;
    noted["code"] = noted["anonymousCode"] = "";
    Note("加密前参数：" + noted.dump());
    const std::string sealed =
        AesHelper::Encrypt(question.dump(-1, ' ', false, nlohmann::json::error_handler_t::replace));
    Note(fmt::format("加密后参数：{} bytes", sealed.size()));
    const Engine::Promise<std::string> result =
        HttpHelper::PostAsync(ServerAddress + HalvaneConstants::CHANNEL_CHECK_LOGIN_API, sealed)
            .Then(Engine::NoOwner, [this](const std::string& reply) { return TakeAnswer(reply); });
    const auto deliver = [result, loginEvent] {
        std::string text;
        try {
            text = result.Take();
        } catch (const Failure& failure) {
            return LoginFailCallBack(failure.Status, failure.what(), loginEvent);
        } catch (const std::exception& error) {
            LogUtil::LogError(HalvaneConstants::TAG, std::string("其他错误：") + error.what());
            return LoginFailCallBack(LoginStatusEnum::LoginCheckError, ToStringValue(LoginStatusEnum::LoginCheckError),
                                     loginEvent);
        }
        Engine::CallGuarded("a login's event", [&] { loginEvent(text); });
    };
    result.Finally(Engine::NoOwner, deliver).Watch();
}

std::string LoginManager::TakeAnswer(const std::string& reply) {
    Note(fmt::format("请求成功：{} bytes", reply.size()));
    if (reply.empty()) Fail("请求结果为空", LoginStatusEnum::EmptyResponse);
    const nlohmann::json envelope = nlohmann::json::parse(reply);
    if (!envelope.is_object()) Fail("解析数据异常", LoginStatusEnum::ParseError);
    const auto answer = FromJson<BaseBean>(reply);
    Note(fmt::format("服务端回调的状态码：{}", answer.status));
    if (answer.status != HalvaneConstants::SUCCESS_SERVER) {
        throw Failure(LoginStatusEnum::ServerError, fmt::format("{}({})", answer.message, answer.status));
    }
    Note("服务端回调的状态码为成功");
    const std::string opened = AesHelper::Decrypt(answer.data);
    if (opened.empty()) Fail("解密数据为空", LoginStatusEnum::DecryptEmpty);
    const nlohmann::json user = nlohmann::json::parse(opened, nullptr, false);
    if (!user.is_object()) Fail("解析数据异常", LoginStatusEnum::ParseDataError);
    LoginCallbackBean login;
    login.status = HalvaneConstants::SUCCESS_GAME;
    login.memo = "登录成功";
    login.userId = GetText(user, "userId");
    login.token = GetText(user, "token");
    login.age = GetText(user, "age");
    login.adult = GetText(user, "auth");
    _userId = login.userId;
    _token = login.token;
    return ToJson(login);
}

void LoginManager::LoginFailCallBack(LoginStatusEnum errCode, const std::string& errMsg, const LoginEvent& loginEvent) {
    LoginCallbackBean login;
    login.status = std::to_string(ToIntValue(errCode));
    login.memo = errMsg;
    const std::string result = ToJson(login);
    LogUtil::LogError(HalvaneConstants::TAG, "登录回调的值：" + result);
    Engine::CallGuarded("a login's event", [&] { loginEvent(result); });
}

}  // namespace Gushmere::Client::MiniGame
