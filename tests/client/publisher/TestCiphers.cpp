#include "client/publisher/HalvaneSdkHelper.hpp"
#include "client/publisher/ciphers/AesHelper.hpp"
#include "client/publisher/ciphers/DesUtil.hpp"
#include "client/publisher/minigame/HttpHelper.hpp"
#include "client/publisher/minigame/LoginManager.hpp"
#include "core/records/Json.hpp"
#include "engine/net/Http.hpp"
#include "tests/client/ClientGame.hpp"

using namespace Gushmere::Client;

namespace {

constexpr const char* Address = "https://login.example.org";

// Simulates the publisher's login server with a key for this test.
struct LoginServer : Engine::HttpTransport {
    Engine::HttpRequest Asked;
    Engine::HttpResponse Answer{.Status = 200, .Body = ""};

    explicit LoginServer(LoginServer** self) { *self = this; }
    void Send(std::shared_ptr<Engine::HttpCall> call) override {
        Asked = call->Request;
        if (Answer.Status || Answer.Failure != Engine::HttpFailure::None) call->Answer(Answer);
    }
};

struct MiniGameClient : ClientGame {
    MiniGameClient() {
        AesHelper::KEY = "0123456789abcdef";
        AesHelper::IV = "fedcba9876543210";
        MiniGame::LoginManager::ServerAddress = Address;
        App.Http.SetTransport(Address, std::make_unique<LoginServer>(&Server));
    }
    ~MiniGameClient() {
        for (std::string* setting : {&AesHelper::KEY, &AesHelper::IV, &MiniGame::LoginManager::ServerAddress})
            setting->clear();
    }
    std::vector<std::string> LogIn() {
        std::vector<std::string> results;
        MiniGame::LoginManager::Instance()->DoLogin("code", "anonymous",
                                                    [&](auto& result) { results.push_back(result); });
        Hand.Wait(6);
        return results;
    }
    LoginServer* Server = nullptr;
};

}  // namespace

// The first case is a published test value.
TEST_CASE("Texts are encrypted in the format of the publisher's servers, and can be decrypted") {
    struct {
        std::string (*Encrypt)(DesUtil::Text, DesUtil::Text, DesUtil::Text),
            (*Decrypt)(DesUtil::Text, DesUtil::Text, DesUtil::Text);
        const char *Value, *Key, *Vector, *Begin;
    } const cases[] = {{DesUtil::DesEncrypt, DesUtil::DesDecrypt, "Now is t", "\x01\x23\x45\x67\x89\xab\xcd\xef", "",
                        "3fa40e8a984d4815"},
                       {DesUtil::AesEncrypt, DesUtil::AesDecrypt, "地下有石油",
                        "a key that is longer than thirty-two bytes", "vector", ""},
                       {DesUtil::DesEncrypt, DesUtil::DesDecrypt, "地下有石油", "short", "vector", ""},
                       {DesUtil::AesEncrypt, DesUtil::AesDecrypt, "", "key", "", ""}};
    for (const auto& [encrypt, decrypt, value, key, vector, begin] : cases) {
        CAPTURE(value);
        const std::string sealed = encrypt(value, key, vector);
        CHECK(sealed.starts_with(begin));
        CHECK(decrypt(sealed, key, vector) == value);
    }
    const std::string twice = DesUtil::DesEncrypt(
        "12345678"
        "12345678",
        "key", "");
    CHECK(twice.substr(0, 16) == twice.substr(16, 16));
    CHECK(DesUtil::AesEncrypt("oil", std::string(32, 'k') + "cut", "") ==
          DesUtil::AesEncrypt("oil", std::string(32, 'k'), ""));
    CHECK_THROWS(DesUtil::DesDecrypt("zz", "key", ""));

    MiniGameClient game;
    CHECK(AesHelper::Encrypt("").size() == 24);
    CHECK(AesHelper::Decrypt(AesHelper::Encrypt("")).empty());
    CHECK(AesHelper::Decrypt(AesHelper::Encrypt("石油")) == "石油");
    CHECK(game.Lines.empty());
    CHECK(AesHelper::Decrypt("no Base64!").empty());
    CHECK(game.TakeLines("AES解密失败") == 1);
}

TEST_CASE("The mini-game's codes result in the same login data as the SDK") {
    MiniGameClient game;
    const std::string user = AesHelper::Encrypt(R"({"userId":4711,"token":"sesame","age":"30","auth":"1"})");
    game.Server->Answer.Body = R"({"status":0,"message":"","data":")" + user + "\"}";
    const auto results = game.LogIn();
    REQUIRE(results.size() == 1);
    const auto login = Gushmere::FromJson<HalvaneLoginCallback>(results[0]);
    CHECK(login.status == HalvaneLoginCallback::STATUS_SUCCESS);
    CHECK(login.userId == "4711");
    CHECK(login.token == "sesame");
    CHECK(login.IsAdult());
    CHECK(game.Server->Asked.Url == std::string(Address) + "/channel/minigame_sdk_login.do");
    CHECK(AesHelper::Decrypt(game.Server->Asked.Body) ==
          R"({"code":"code","anonymousCode":"anonymous","game":"wubtern","channelNo":"130077"})");
    CHECK(game.Lines.empty());
}

TEST_CASE("Each error has its code, and the caller gets it once") {
    MiniGameClient game;
    const auto reply = [](const std::string& data) { return R"({"status":0,"data":")" + data + "\"}"; };
    const std::string noAge = AesHelper::Encrypt(R"({"userId":"1","token":"sesame","auth":"1"})");
    struct {
        Engine::HttpResponse Answer;
        std::string Status, Memo;
    } const cases[] = {{{.Status = 200, .Body = ""}, "-2", "返回数据为空"},
                       {{.Status = 200, .Body = "[]"}, "-3", "解析数据异常"},
                       {{.Status = 200, .Body = "{"}, "-8", "登录校验异常"},
                       {{.Status = 200, .Body = R"({"status":3,"message":"满了"})"}, "-6", "满了(3)"},
                       {{.Status = 200, .Body = reply("AAAA")}, "-4", "解密数据为空"},
                       {{.Status = 200, .Body = reply(AesHelper::Encrypt("7"))}, "-5", "解析数据异常"},
                       {{.Status = 200, .Body = reply(noAge)}, "-8", "登录校验异常"},
                       {{.Status = 500, .Body = "sesame"}, "-8", "登录校验异常"},
                       {{}, "-8", "登录校验异常"}};  // the server doesn't answer
    for (const auto& [answer, status, memo] : cases) {
        CAPTURE(answer.Body);
        game.Server->Answer = answer;
        const auto results = game.LogIn();
        REQUIRE(results.size() == 1);
        const auto login = Gushmere::FromJson<HalvaneLoginCallback>(results[0]);
        CHECK(login.status == status);
        CHECK(login.memo == memo);
        CHECK(login.channelNo == "130077");
    }
    CHECK(game.GetLines().find("sesame") == std::string::npos);

    MiniGame::LoginManager::ServerAddress = "http://login.example.org";
    CHECK(game.LogIn().at(0).find(R"("status":"-8")") != std::string::npos);
    AesHelper::KEY.clear();
    CHECK(game.LogIn().at(0).find(R"("status":"-9")") != std::string::npos);
}
