#include "client/foundation/content/Rules.hpp"
#include "client/menus/single/StartLevelLoadoutMenu.hpp"
#include "engine/ui/Canvas.hpp"
#include "tests/client/ClientGame.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

TEST_CASE("The level starts with the selected upgrades") {
    for (const bool isDeep : {false, true}) {
        CAPTURE(isDeep);
        ClientGame game;
        auto rules = GetUsualRules(isDeep);
        const Fix32 mole = rules.MolePrice;
        const bool hadSuperSilo = rules.SuperSiloPrice > Fix32::Zero();
        SceneSwitcher::LevelInput input = LevelGenInput{};
        if (isDeep) input = DeepModeLevelGenInput{};
        Engine::Node& canvas = game.App.GetOverlay().GetRoot().AddChild();
        canvas.Add<Engine::Canvas>();
        auto& menu = canvas.AddTemplate<StartLevelLoadoutMenu>("menus/single/loadout");
        menu.Init(input, rules);
        game.Hand.Step(2);
        CHECK(menu.deepModeText->IsActive() == isDeep);
        game.Hand.Click("upgradeRoot/0");
        menu.SetUpgradeEnabled("supersilo", false);
        game.Hand.Click("startButton");
        CHECK(rules.MolePrice == mole);
        CHECK(rules.ScannerBasePrice == Fix32(30));
        CHECK((rules.SuperSiloPrice > Fix32::Zero()) == hadSuperSilo);
        CHECK(SceneSwitcher::Instance()->HandOver.TenantLevelInput->OwnedDynamites == (isDeep ? 50 : 0));
    }
}

TEST_CASE("Upgrades with an unknown kind of change are refused") {
    ClientGame game;
    CHECK_THROWS(StartLevelLoadoutMenu::ReadEffects(R"([{"Name": "mole", "Modifiers": [{"Name": "MolePrice"}]}])"));
    CHECK(game.TakeLines("empty type") == 1);
}
