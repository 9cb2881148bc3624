#include "client/publisher/minigame/HttpHelper.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <iterator>
#include <utility>

#include "client/foundation/popups/PromiseExtensions.hpp"
#include "client/foundation/running/Singleton.hpp"
#include "client/publisher/minigame/LogUtil.hpp"
#include "client/publisher/minigame/LoginManager.hpp"
#include "engine/net/Http.hpp"

namespace Gushmere::Client::MiniGame {
namespace {

struct DefaultHeaders {
    Engine::HttpHeaders List{{"Accept", "application/json"},
                             {"HV-DEVICE-TYPE", ""},
                             {"HvAid", HalvaneConstants::GAME_CODE},
                             {"HvKid", HalvaneConstants::SDK_VERISON_NAME},
                             {"HV-DEVICE-ID", ""}};
};

Engine::HttpHeaders& GetHeaders() { return GetRunningApp().Members.GetOrAdd<DefaultHeaders>().List; }

// Returns the name of an HTTP status. Unusual ones are named by their number.
std::string GetStatusName(int status) {
    constexpr std::pair<int, const char*> Names[]{
        {400, "BadRequest"},         {401, "Unauthorized"},    {403, "Forbidden"},           {404, "NotFound"},
        {408, "RequestTimeout"},     {429, "TooManyRequests"}, {500, "InternalServerError"}, {502, "BadGateway"},
        {503, "ServiceUnavailable"}, {504, "GatewayTimeout"}};
    const auto* found = std::ranges::find(Names, status, &std::pair<int, const char*>::first);
    return found == std::end(Names) ? std::to_string(status) : found->second;
}

// Logs the reason why a request has failed, and throws it as an exception.
Engine::Promise<std::string> Explain(const std::exception& error) {
    std::string text = error.what();
    const auto* refusal = dynamic_cast<const Engine::HttpError*>(&error);
    const bool isLate = refusal && refusal->Response.Failure == Engine::HttpFailure::TimedOut;
    if (isLate) {
        text = fmt::format("请求超时（{}秒）", HttpHelper::TIMEOUT_SECONDS);
    } else if (refusal && refusal->Response.Status != 0) {
        const Engine::HttpResponse& answer = refusal->Response;
        text = fmt::format("HTTP错误: {} - {}，详细信息：{} bytes", answer.Status, GetStatusName(answer.Status),
                           answer.Body.size());
    }
    LogUtil::LogError(HalvaneConstants::TAG, (isLate ? "" : "请求异常: ") + text);
    throw std::runtime_error(text);
}

Engine::Promise<std::string> Send(Engine::HttpRequest request) {
    if (!request.Url.starts_with("https://")) {
        return Engine::Promise<std::string>::Rejected(std::runtime_error("The address must begin with https."));
    }
    if (request.Method == "POST") {
        LogUtil::LogDebug(HalvaneConstants::TAG,
                          fmt::format("进入到PostAsync 原始参数: {} bytes", request.Body.size()));
    }
    LogUtil::LogDebug(HalvaneConstants::TAG, "请求地址：" + request.Url);
    request.Headers = GetHeaders();
    request.TimeoutSeconds = HttpHelper::TIMEOUT_SECONDS;
    const auto getBody = [](const Engine::HttpResponse& answer) { return answer.Body; };
    return Recover(GetRunningApp().Http.Send(std::move(request)).Then(Engine::NoOwner, getBody), Engine::NoOwner,
                   Explain);
}

}  // namespace

Engine::Promise<std::string> HttpHelper::PostAsync(const std::string& url, const std::string& data) {
    return Send({.Method = "POST", .Url = url, .Body = data});
}

Engine::Promise<std::string> HttpHelper::GetAsync(const std::string& url) { return Send({.Url = url}); }

void HttpHelper::SetDefaultHeader(const std::string& key, const std::string& value) {
    Engine::HttpHeaders& headers = GetHeaders();
    const auto found = std::ranges::find(headers, key, &Engine::HttpHeaders::value_type::first);
    found == headers.end() ? void(headers.emplace_back(key, value)) : void(found->second = value);
}

void HttpHelper::Dispose() { GetHeaders() = DefaultHeaders().List; }

}  // namespace Gushmere::Client::MiniGame
