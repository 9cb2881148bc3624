#include <doctest/doctest.h>

#include "client/app/SceneSwitcher.hpp"
#include "client/hud/MenuListener.hpp"
#include "client/hud/PlacementMode.hpp"
#include "client/level/LevelScript.hpp"
#include "core/level/Json.hpp"
#include "engine/ui/Button.hpp"
#include "tests/client/ClientGame.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;
using Engine::Key;
using Engine::Vec2;

namespace {

struct Placing : ClientGame {
    explicit Placing(bool isDeep = false) {
        LevelConfig config = FromJson<LevelConfig>(App.Resources.GetText(
            isDeep ? "rules/Configs/level/levelconfig_deep_mode" : "rules/Configs/level/classic"));
        config.MolePrice = Fix32(40);
        config.ScannerBasePrice = Fix32(60);
        config.WagonHerd = Fix32(2);
        LevelGenInput input;
        input.Seed = 7;
        input.StartingMoney = 5000;
        input.OilSupply = 20000;
        input.Province = "fertile";
        SceneSwitcher::Instance()->LevelConfig = config;
        SceneSwitcher::Instance()->LevelGenInput = input;
        SceneSwitcher::Instance()->TenantLevelInput = TenantLevelInput{1};
        Scene = &SceneSwitcher::Instance()->LoadLevel();
        Hand.Step(3);
    }
    Level& TheLevel() { return *LevelScript::Of(*Scene).level; }
    LevelData& Data() { return TheLevel().Data(); }
    bool IsPlacing() { return PlacementMode::Of(*Scene).IsActive(); }
    Engine::Scene* Scene = nullptr;
};

}  // namespace

TEST_CASE("Whatever can be pressed is as large as a finger") {
    Placing game;
    game.TheLevel().BuyRig(Fix32(0));
    game.TheLevel().BuySilo(Fix32(150));
    game.Hand.Step(3);
    MenuListener& menus = MenuListener::Of(*game.Scene);
    const float screenUnit = game.Hand.Find("hud").GetTransform().X.X;
    constexpr float WorldUnit = 1 / 16.f;  // while the whole land is seen
    const auto check = [&] {
        game.Hand.Step();
        for (const Engine::Button* button : game.Scene->GetRoot().GetAllBelow<Engine::Button>()) {
            const Engine::Node& node = button->GetNode();
            if (!node.IsActiveInScene()) continue;
            const float unit = node.GetSpace() == Engine::Space::Screen ? screenUnit : WorldUnit;
            const Vec2 size = button->GetHitRect().Size() * (node.GetTransform().X.X / unit);
            CAPTURE(node.GetPath());
            CAPTURE(size.X);
            CAPTURE(size.Y);
            CHECK(std::min(size.X, size.Y) >= 99.9f);
        }
    };
    check();
    for (size_t i = 0; i < menus.GetNode().ChildCount(); ++i) {
        menus.OpenMenu(menus.GetNode().GetChild(i).GetId());
        check();
        menus.CloseAll();
    }
}
