#include <array>

#include "client/app/RuntimeInitialization.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/widgets/InputNavigator.hpp"
#include "client/publisher/AnalyticsFactory.hpp"
#include "client/publisher/ChannelSwitches.hpp"
#include "client/publisher/HalvaneWrapper.hpp"
#include "client/publisher/PageLinks.hpp"
#include "client/publisher/reports/AccountReports.hpp"
#include "client/publisher/reports/ExceptionManager.hpp"
#include "client/publisher/sdk/HalvaneActivity.hpp"
#include "engine/app/Guard.hpp"
#include "engine/input/Touchable.hpp"
#include "engine/net/Http.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/scene/Scene.hpp"
#include "engine/ui/Canvas.hpp"
#include "tests/client/ClientGame.hpp"

using namespace Gushmere::Client;

TEST_CASE("The SDK answers in a later frame, and only the last request") {
    ClientGame game;
    HalvaneWrapper& publisher = *HalvaneWrapper::Instance();
    std::string heard;
    publisher.Quit([&](auto&) { heard += "first "; });
    publisher.Quit([&](auto&) {
        heard += "second ";
        publisher.Logout([&](auto&) { heard += "out "; });  // the logout is requested inside another callback
    });
    CHECK(heard.empty());
    game.Hand.Step(3);
    CHECK(heard == "second second out out ");
}

TEST_CASE("The publisher's pages exist as texts") {
    ClientGame game;
    HalvaneWrapper& publisher = *HalvaneWrapper::Instance();
    for (const char* page : {"Privacy", "Protocol", "License"}) publisher.Start(page, "", "");
    publisher.AccountCenter();
    publisher.Helper();
    game.Hand.Step(2);
    const auto popups = game.App.GetOverlay().GetRoot().GetAllBelow<GlobalPopup>();
    REQUIRE(popups.size() == 5);
    for (const GlobalPopup* popup : popups) CHECK(popup->bodyText->Text.size() > 40);
}

TEST_CASE("Of an event the publisher gets the name and first value, through the plugin of its first channel") {
    ClientGame game;
    HalvaneSdkHelper& publisher = *HalvaneSdkHelper::Instance();
    IAnalyticsProvider& events = *AnalyticsFactory::Instance();
    HalvaneActivity& phone = *HalvaneActivity::Instance();
    std::vector<std::string> last;
    phone.Reported = [&](const auto& report) { last = report; };
    publisher.ChannelNumber.clear();
    events.CustomEvent("early");
    CHECK(game.TakeLines("'early'") == 1);
    publisher.ChannelNumber = "310001";
    events.CustomEvent("dig", {{"land", "snow"}, {"seed", "7"}});
    publisher.ChannelNumber = "110001";
    events.CustomEvent("share_seed", "seed", "secret");
    game.Hand.Step(2);
    CHECK(phone.Reports == std::map<std::string, int>{{"dig", 1}, {"share_seed", 1}});
    CHECK(last == std::vector<std::string>{"Kochava", "share_seed", "secret"});
    CHECK(game.GetLines().find("secret") == std::string::npos);
}

TEST_CASE(
    "Account reports contain user and place; device descriptions are marked as encoded, and no private data is "
    "logged") {
    CHECK(AccountReports::AddEncodeParameterToJson(R"({"mac":"a"})") == R"({"mac":"a","encode":"1"})");
    CHECK(AccountReports::AddEncodeParameterToJson("").empty());
    CHECK(AccountReports::AddEncodeParameterToJson("no device") == "no device");

    ClientGame game;
    std::string log;
    Base::ConfigureLogging([&](auto, std::string_view line) { log += line; }, Base::LogLevel::Info);
    HalvaneActivity& phone = *HalvaneActivity::Instance();
    std::string last;
    phone.Reported = [&](const auto& report) { last = report.at(2); };
    phone.Says.Media = "store7";
    phone.Says.DeviceInfo = R"({"mac":"","imei":"8642"})";
    HalvaneSdkHelper& publisher = *HalvaneSdkHelper::Instance();
    AccountReports::SendLogoutLogReport();  // does nothing, because nobody is logged in
    game.Hand.Step();
    CHECK(phone.Reports.empty());

    publisher.TakeLogin({.status = "1", .channelNo = "110001", .token = "sesame", .userId = "4711"});
    CHECK(publisher.DeviceInfo.imei == "8642");
    CHECK(publisher.DeviceInfo.mac == "02:00:00:00:00:00");
    AccountReports::SendLoginLogReport("1100014711");
    game.Hand.Step();
    CHECK(last.find(R"({"accountName":"1100014711","loginMode":1,"loginType":1,"newAccount":1,"creditAccount":2,)"
                    R"("serverName":"not set","serverId":"-2","lastLoginDate":")") == 0);
    CHECK(last.find(
              R"("extend":"{\"mac\":\"\",\"imei\":\"8642\",\"encode\":\"1\"}","clientVer":"1.0","media":"STORE7"})") !=
          std::string::npos);
    AccountReports::SendLogoutLogReport();
    game.Hand.Step();
    CHECK(last.find(R"("loginMode":2)") != std::string::npos);
    CHECK(phone.Reports == std::map<std::string, int>{{"4", 2}});
    for (const char* secret : {"4711", "sesame", "8642"}) CHECK(log.find(secret) == std::string::npos);
}

TEST_CASE("Channels belong to groups, and layouts depend on them") {
    ClientGame game;
    HalvaneSdkHelper& publisher = *HalvaneSdkHelper::Instance();
    Engine::Node& root = game.App.OpenEmptyScene("menu").GetRoot();
    const auto isShown = [&](const std::string& channel, auto setUp) {
        publisher.ChannelNumber = channel;
        Engine::Node& node = root.AddChild();
        node.Add<HalvaneChannelObjectDeactivator>(setUp);
        game.Hand.Step(2);
        return node.IsActive();
    };
    const auto official = [](auto& one) { one.keepEnabledInOfficialChina = true; };
    const auto stores = [](auto& one) { one.keepEnabledInThirdPartyChina = true; };
    const auto overseas = [](auto& one) { one.keepEnabledInOverseas = true; };
    const auto one = [](auto& that) { that.channelNumbers = {"110001"}; };
    struct {
        const char* Channel;
        bool Official, Stores, Overseas, One;
    } const cases[] = {{"", true, true, true, true},          {"110001", true, false, false, true},
                       {"210009", true, false, false, false}, {"130009", false, true, false, false},
                       {"310001", false, false, true, false}, {"410001", false, false, true, false},
                       {"999999", false, false, false, false}};
    for (const auto& [channel, isOfficial, isStore, isOverseas, isOne] : cases) {
        CAPTURE(channel);
        CHECK(isShown(channel, official) == isOfficial);
        CHECK(isShown(channel, stores) == isStore);
        CHECK(isShown(channel, overseas) == isOverseas);
        CHECK(isShown(channel, one) == isOne);
    }
}

TEST_CASE("A channel shows its store's picture, or its own if the store has none") {
    ClientGame game;
    HalvaneSdkHelper::Instance()->ActiveLogin = HalvaneLoginCallback{.channelNo = "110001"};
    const Engine::Sprite *plain = game.App.Resources.GetSprite("hud/oil"),
                         *own = game.App.Resources.GetSprite("hud/rig"),
                         *store = game.App.Resources.GetSprite("ui/panel");
    for (const auto& [media, expected] : std::map<std::string, const Engine::Sprite*>{{"m7", store}, {"other", own}}) {
        HalvaneActivity::Instance()->Says.Media = media;
        Engine::Node& node = game.App.OpenEmptyScene(media).GetRoot().AddChild();
        auto& image = node.Add<Engine::Image>([&](auto& shown) { shown.Picture = plain; });
        node.Add<ChannelImageSelector>([&](auto& selector) {
            selector.targetImage = &image;
            selector.imageOverrides = {{"130009", "", plain}, {"110001", "", own}, {"110001", "m7", store}};
        });
        CHECK(image.Picture == expected);
    }
}

TEST_CASE("Objects that a layout maps to the player's channel are visible, others aren't") {
    ClientGame game;
    for (const char* channel : {"", "110001", "130009"}) {
        CAPTURE(channel);
        auto& login = HalvaneSdkHelper::Instance()->ActiveLogin;
        login.reset();
        if (*channel) login = HalvaneLoginCallback{.channelNo = channel};
        Engine::Node& node = game.App.OpenEmptyScene("shop").GetRoot().AddChild();
        auto& image = node.Add<Engine::Image>();
        node.Add<HalvaneChannelImageSelector>([&](auto& selector) {
            selector.dstImage = &image;
            selector.assetMapping = {{"130009", "hud/rig"}};
        });
        node.Add<HalvaneChannelTemplateSelector>([&](auto& selector) {
            selector.parent = &node;
            selector.assetMapping = {{"130009", "widgets/button_paper"}};
        });
        game.Hand.Step(2);
        const bool isMapped = channel == std::string("130009");
        CHECK((image.Picture == game.App.Resources.GetSprite("hud/rig")) == isMapped);
        CHECK(node.ChildCount() == size_t(isMapped));
    }
}

TEST_CASE("A channel that the SDK reports late is shown on the start screen") {
    ClientGame game;
    HalvaneSdkHelper& publisher = *HalvaneSdkHelper::Instance();
    HalvaneActivity& phone = *HalvaneActivity::Instance();
    phone.Says.Status = "0";  // makes the login fail, because a successful login would set the channel
    phone.Says.ChannelType.clear();
    publisher.ChannelNumber.clear();
    game.App.OpenScene("startup");
    game.Hand.Step(3);
    CHECK(publisher.ChannelNumber.empty());
    phone.Says.ChannelType = "310001";
    game.Hand.Wait(1.2f);
    CHECK(publisher.ChannelNumber == "310001");
}

TEST_CASE("A link of the agreement opens its page by a click or with the keyboard; a click beside it doesn't") {
    ClientGame game;
    Engine::Node& canvas = game.App.OpenEmptyScene("menu").GetRoot().AddChild();
    canvas.Add<Engine::Canvas>();
    canvas.Add<InputNavigator>();
    Engine::Node& node = canvas.AddChild("agreement");
    node.SetSize({600, 80});
    node.Add<Engine::Label>([](auto& label) {
        label.Align = Engine::TextSide::Left;
        label.Text = "<link=Privacy>privacy privacy privacy</link>";
    });
    node.Add<PageLinks>();
    game.Hand.Step(2);
    const Engine::PixelPoint middle = game.Hand.FindVisibleCentre("agreement");
    const auto closePages = [&] {
        game.Hand.Step(3);
        const auto pages = game.App.GetOverlay().GetRoot().GetAllBelow<GlobalPopup>();
        for (GlobalPopup* page : pages) page->Destroy();
        game.Hand.Step(2);
        return pages.size();
    };
    game.Hand.Click(Engine::PixelPoint{middle.X + 100, middle.Y});
    CHECK(closePages() == 0);
    game.Hand.Click(Engine::PixelPoint{middle.X - 100, middle.Y});
    CHECK(closePages() == 1);
    game.Hand.Type(Engine::Key::Tab);
    game.Hand.Type(Engine::Key::Return);
    CHECK(closePages() == 1);
}

TEST_CASE("Errors are only reported if an address is configured") {
    struct Listener : Engine::HttpTransport {
        explicit Listener(std::vector<std::string>& heard) : heard(heard) {}
        void Send(std::shared_ptr<Engine::HttpCall> call) override {
            if (call->Request.Method == "POST") heard.push_back(call->Request.Body);
            call->Answer({.Status = 200, .Body = R"({"Enabled": true, "Uri": "test://reports"})"});
        }
        std::vector<std::string>& heard;
    };
    ClientGame game;
    std::vector<std::string> heard;
    game.App.Http.SetTransport("test://", std::make_unique<Listener>(heard));
    ExceptionManager& reports = *ExceptionManager::Instance();
    reports.HandleException("The rig fell over", "Rig\nLevel");
    game.Hand.Step(2);
    CHECK(heard.empty());

    reports.GetConfig("test://configuration");
    RuntimeInitialization::Run(
        std::array{RuntimeInitialization::Step{"sails", [] { throw std::runtime_error("torn"); }}});
    game.Hand.Step(2);
    REQUIRE(reports.Enabled());
    CHECK(heard == std::vector<std::string>{"torn\nStack trace:\n\tsails"});
    heard.clear();
    reports.HandleException("The rig fell over", "Rig\nLevel");
    // A report that can't be sent must not cause another report, since that one would fail as well.
    reports.HandleException("A RequestException", "");
    Engine::CallGuarded("Update", [] { throw std::runtime_error("no oil"); });
    Base::Log("RuntimeInitialization").Error("Unhandled failure: {}", "nobody waited");
    game.Hand.Step(3);
    CHECK(heard == std::vector<std::string>{"The rig fell over\nStack trace:\n\tRig\n\tLevel",
                                            "no oil\nStack trace:\n\tUpdate", "nobody waited\nStack trace:\n\t"});
}
