#include <set>

#include "client/foundation/looks/GushmereHelper.hpp"
#include "client/foundation/running/AudioSettings.hpp"
#include "client/foundation/running/Numbers.hpp"
#include "client/foundation/running/Pointer.hpp"
#include "client/foundation/running/Scenes.hpp"
#include "client/foundation/running/Settings.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"
#include "client/foundation/texts/Texts.hpp"
#include "core/level/LevelGenInput.hpp"
#include "engine/render/Image.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"
#include "engine/ui/Canvas.hpp"
#include "tests/client/ClientGame.hpp"

using namespace Gushmere::Client;

TEST_CASE("money is formatted in the same way everywhere") {
    ClientGame game;
    struct Case {
        std::string Text;
        const char* Expected;
    };
    const auto money = [](double value, bool decimals = false) { return FormatMoney(value, decimals); };
    for (const Case& c : {Case{money(999), "¥999"},
                          {money(1000), "¥1'000"},
                          {money(1234.9), "¥1'234"},
                          {money(0.5), "¥0"},
                          {money(-1000), "-¥1'000"},
                          {money(-50.5), "-¥51"},
                          {money(16777217), "¥16'777'217"},
                          {money(1234.567, true), "¥1'234.56"},
                          {money(12, true), "¥12.00"},
                          {money(-1.234, true), "-¥1.24"},
                          {money(0.29, true), "¥0.29"},
                          {money(0.29f, true), "¥0.29"},
                          {money(Gushmere::Fix32(0.8).Double(), true), "¥0.80"},
                          {money(0.799, true), "¥0.79"},
                          {FormatPrice(12.1), "¥13"},
                          {FormatPrice(-12.1), "-¥13"},
                          {FormatPrice(0), "¥0"},
                          {FormatPrice(0.01), "¥1"},
                          {FormatAmount(1234.1), "1'235"},
                          {FormatAmount(-9007199254740993), "-9'007'199'254'740'993"},
                          {FormatDigits(-1234.5), "-1235"}}) {
        CHECK(c.Text == c.Expected);
    }
}

TEST_CASE("level positions are converted to world positions without rounding errors") {
    ClientGame game;
    Engine::Scene &level = game.App.OpenEmptyScene("level"), &clip = game.App.OpenEmptyScene("clip");
    GushmereHelper& place = GushmereHelper::Of(level);
    place.Config = {32, 3840, 400};
    // A second scene has a smaller land and mustn't affect the first one.
    GushmereHelper::Of(clip).Config = {32, 1920, 400};
    CHECK(&GushmereHelper::Of(level) == &place);
    CHECK(place.WorldScale() == 0.15f);

    const Engine::Vec2 edge = place.ToWorldPosition({400, 100});
    CHECK(edge.X == 59.99755859375f);  // slightly less than 60, because of fixed-point rounding
    CHECK(edge.Y == -14.9993896484375f);
    CHECK(place.ToGamePosition(edge).I.m_rawValue == 26213293);
    CHECK(GushmereHelper::ToVec2({3, 4}) == Engine::Vec2{3, -4});
}

TEST_CASE("numbers and texts in unusual formats") {
    CHECK(Wrap(-1, 5) == 4);
    CHECK(Wrap(7, 5) == 2);
    CHECK(Next(AudioSetting::SfxVolume) == AudioSetting::AmbientVolume);
    CHECK(Next(AudioSetting::MusicVolume) == AudioSetting::SfxVolume);
    CHECK_THROWS_WITH(Next(1), "Argument i is not an Enum");
    Engine::Random random(5);
    std::set<int> drawn;
    for (int i = 0; i < 100; ++i) drawn.insert(RandomExcluding(random, 2, 6, 4));
    CHECK(drawn == std::set{2, 3, 5});
    CHECK(ConvertUnixTimeStamp("86400.5").time_since_epoch() == std::chrono::milliseconds(86400500));
    CHECK(WrapAngle(-540) == -180);
    CHECK(WrapAngle(190) == -170);
    CHECK(Truncate(-1.29, 1) == doctest::Approx(-1.2));
    CHECK(ClampExcludeRange(1, -10, -5, 0, 3, 8) == 3);
    CHECK(ClampExcludeRange(-20, -10, -5, 0, 3, 8) == -10);

    CHECK(SplitCamelCase("RigBasePrice") == "Rig Base Price");
    CHECK(UppercaseFirst("the OIL  baron") == "The Oil  Baron");
    CHECK(StripHTML("<b>oil</b> < gas") == "oil < gas");
    CHECK(UnescapeCodes("\\6CB9\\x \\41") == "油\\x A");

    Gushmere::LevelGenInput input;
    input.Province = "snow";
    CHECK(DumpFields(input).find("Empty: False\nStartingMoney: 0\n") != std::string::npos);
    CHECK(DumpFields(input).ends_with("Province: snow"));
}

TEST_CASE("the game knows what lies under the pointer") {
    ClientGame game;
    Engine::Scene& scene = game.App.OpenEmptyScene("shop");
    Engine::Node& canvas = scene.GetRoot().AddChild();
    canvas.Add<Engine::Canvas>();
    Engine::Node& button = canvas.AddChild("buy");
    button.SetSize({100, 100});
    auto& buy = button.Add<Engine::Button>();
    button.Add<Engine::Image>();
    game.Hand.Move({480, 270});
    CHECK(IsPointerOverUIObject());
    CHECK(IsPointerOverObject(button));
    CHECK(GetComponentUnderPointer<Engine::Button>() == &buy);
    Engine::Touch elsewhere;
    elsewhere.Position = {10, 10};
    CHECK_FALSE(IsPointerOverUIObject(elsewhere));
    CHECK_FALSE(GetComponentUnderTouch<Engine::Button>(elsewhere));

    button.SetActive(false);
    CHECK(FindDisabledSceneObjectOfType<Engine::Button>(buy) == &buy);
    CHECK_FALSE(FindDisabledSceneObjectOfType<Engine::Label>(buy));
    CHECK(game.TakeLines("Engine::Button requires a Engine::Label in the scene to function") == 1);
    CHECK(&GetOrAddComponent<Engine::Button>(button) == &buy);

    int calls = 0;
    canvas.Require<Engine::Canvas>().StartRoutine(ExecuteAfterSeconds(0.2f, [&] { ++calls; }));
    game.Hand.Wait(0.1f);
    CHECK(calls == 0);
    game.Hand.Wait(0.2f);
    CHECK(calls == 1);

    CHECK(GetBool("Settings.Odd", true));
    game.App.Preferences.SetInt("Settings.Odd", 2);
    CHECK_FALSE(GetBool("Settings.Odd", true));
}

TEST_CASE("Title moles appear one at a time, each time a different one") {
    ClientGame game;
    Engine::Node& canvas = game.App.OpenEmptyScene("title").GetRoot().AddChild("canvas");
    canvas.Add<Engine::Canvas>();
    Engine::Node& title = canvas.AddTemplate("menus/title");
    std::string seen;
    for (int i = 0; i < 70; ++i) {
        game.Hand.Wait(1);
        std::string now;
        for (const char* mole : {"mole0", "mole1"}) {
            if (title.Find(mole)->IsActive()) now += mole[4];
        }
        CHECK(now.size() <= 1);
        if (!now.empty() && (seen.empty() || seen.back() != now[0])) seen += now;
    }
    CHECK(std::string("010101010101010101010101").find(seen) != std::string::npos);
    CHECK(seen.size() > 8);
}
