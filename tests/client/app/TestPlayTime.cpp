#include "client/app/ChinaAntiAddiction.hpp"
#include "client/publisher/HalvaneSdkHelper.hpp"
#include "tests/client/ClientGame.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

namespace {

struct LimitedGame : ClientGame {
    explicit LimitedGame(const char* now) : Time(DateTime::FromText(now)) { Begin(); }

    void Begin() {
        Limiter = &App.GetOverlay().GetRoot().AddChild().Add<ChinaAntiAddiction>([this](auto& limiter) {
            limiter.Now = [this] { return Time; };
            limiter.SteadySeconds = [this] { return Seconds; };
        });
    }
    void End() {
        Limiter->GetNode().Destroy();
        Hand.Step();
    }
    void LogIn(const std::string& user, const char* adult, const char* isGuest) {
        HalvaneSdkHelper::Instance()->ActiveLogin =
            HalvaneLoginCallback{.adult = adult, .isGuest = isGuest, .userId = user};
        Hand.Step();
    }
    // Advances both the real time and the game's clock.
    void Play(double minutes) {
        Seconds += minutes * 60;
        Time.Ticks += static_cast<int64_t>(minutes * 60 * DateTime::TicksPerSecond);
        Hand.Step();
    }
    std::string GetMessage() {
        const auto popups = App.GetOverlay().GetRoot().GetAllBelow<GlobalPopup>();
        CHECK(popups.size() < 2);
        return popups.empty() ? "" : popups[0]->noHeaderBodyText->Text.substr(0, 9);
    }

    DateTime Time;
    double Seconds = 1000;
    Engine::Handle<ChinaAntiAddiction> Limiter;
};

}  // namespace

TEST_CASE("Children and guests can't play at night by China's clock, nor after their daily time") {
    struct {
        const char *Now, *Adult, *IsGuest, *Channel;
        double Minutes;
        const char* Message;
    } const cases[] = {{"2026-03-01T13:59:00Z", "0", "0", "110001", 0.5, ""},
                       {"2026-03-01T13:59:00Z", "0", "0", "110001", 1, "It’s ni"},
                       {"2026-03-01T23:58:00Z", "0", "0", "110001", 1, "It’s ni"},
                       {"2026-03-02T00:00:00Z", "0", "0", "110001", 1, ""},
                       {"2026-03-01T15:00:00Z", "1", "1", "110001", 0, "It’s ni"},
                       {"2026-03-01T15:00:00Z", "1", "0", "110001", 300, ""},
                       {"2026-03-01T02:00:00Z", "0", "0", "110001", 89.9, ""},
                       {"2026-03-01T02:00:00Z", "0", "0", "110001", 90, "You have "},
                       {"2026-03-01T02:00:00Z", "0", "1", "110001", 60, "You’re "},
                       {"2026-03-01T02:00:00Z", "1", "1", "110001", 59.9, ""},
                       {"2026-03-01T02:00:00Z", "", "0", "110001", 90, "You have "},
                       {"2026-03-01T15:00:00Z", "0", "1", "130061", 300, ""}};
    for (const auto& [now, adult, isGuest, channel, minutes, message] : cases) {
        CAPTURE(now);
        CAPTURE(minutes);
        LimitedGame game(now);
        HalvaneSdkHelper::Instance()->ChannelNumber = channel;
        game.LogIn("7", adult, isGuest);
        game.Play(minutes);
        game.Play(0);
        CHECK(game.GetMessage() == std::string(message));
    }
}

TEST_CASE("Each player has a daily time limit of their own") {
    LimitedGame game("2026-03-01T02:00:00Z");
    game.Play(500);  // play time before the login doesn't count
    game.Time = DateTime::FromText("2026-03-01T02:00:00Z");
    game.LogIn("child", "0", "0");
    game.Play(50);
    game.LogIn("guest", "1", "1");
    game.Play(59);
    game.LogIn("child", "0", "0");
    game.Play(39);
    CHECK(game.GetMessage().empty());
    CHECK(game.Limiter->TotalTimePlayed() == doctest::Approx(89));
    game.App.FocusLost.Raise(game.App, 0);
    game.Play(100);  // play time while the window isn't focused doesn't count
    game.App.FocusGained.Raise(game.App, 0);
    CHECK(game.Limiter->TotalTimePlayed() == doctest::Approx(89));

    game.End();  // the next session is on the next day
    game.Time = DateTime::FromText("2026-03-02T02:00:00Z");
    game.Begin();
    game.LogIn("child", "0", "0");
    CHECK(game.Limiter->TotalTimePlayed() == doctest::Approx(0));
    game.LogIn("guest", "1", "1");
    game.Time = DateTime::FromText("2026-03-15T02:00:00Z");  // the 15th day since the first login of this player
    game.Limiter->Init();
    CHECK(game.Limiter->TotalTimePlayed() == doctest::Approx(59));
    game.Play(1);
    CHECK(game.GetMessage() == "You’re ");
}

TEST_CASE("When the time limit is reached, all scenes stop and the only way leads out of the game") {
    LimitedGame game("2026-03-01T15:00:00Z");
    game.App.OpenEmptyScene("one");
    game.LogIn("7", "0", "0");
    game.Hand.Step();
    CHECK(game.App.FindScene("one")->IsPaused());
    game.App.OpenEmptyScene("two");
    { const auto menu = TimeManager::Of(*game.App.FindScene("one")).Hold(); }  // pauses the game until this block ends
    game.Hand.Step(2);
    CHECK(game.App.FindScene("one")->IsPaused());
    CHECK(game.App.FindScene("two")->IsPaused());
    game.Hand.Click("okButton");
    CHECK_FALSE(game.App.IsRunning());
}
