#include "client/foundation/widgets/DeleteOnHoldInteraction.hpp"
#include "engine/render/Image.hpp"
#include "engine/ui/Canvas.hpp"
#include "tests/Test.hpp"
#include "tests/client/ClientGame.hpp"

using namespace Gushmere::Client;

TEST_CASE("Holding a row shows its delete button, which can then be clicked") {
    ClientGame game;
    Engine::Node& canvas = game.App.OpenEmptyScene("rows").GetRoot().AddChild("canvas");
    canvas.Add<Engine::Canvas>();
    const auto add = [](Engine::Node& parent, const char* id, Engine::Vec2 at) -> Engine::Node& {
        Engine::Node& node = parent.AddChild(id);
        node.SetSize({200, 80});
        node.SetPosition(at);
        node.Add<Engine::Image>();
        node.Add<Engine::Button>();
        return node;
    };
    Engine::Node& list = canvas.AddChild("list");
    Engine::Node& row = add(list, "row", {});
    Engine::Node& remove = add(list, "remove", {300, 0});
    add(canvas, "elsewhere", {0, 300});
    row.Add<DeleteOnHoldInteraction>([&](DeleteOnHoldInteraction& hold) {
        hold.deleteButton = &remove;
        hold.disableButtonInteractionDuringHold = true;
    });
    int clicks = 0;
    const auto listening = row.Require<Engine::Button>().Clicked.Subscribe([&](auto&, auto&) { ++clicks; });
    game.Hand.Step(2);
    const auto hold = [&](float seconds) {
        const Engine::PixelPoint at = game.Hand.FindVisibleCentre("row");
        game.Hand.Press(at);
        game.Hand.Wait(seconds);
        game.Hand.Release(at);
        game.Hand.Step(2);
    };
    hold(0.4f);
    CHECK(clicks == 1);
    CHECK_FALSE(remove.IsActive());
    hold(0.6f);
    CHECK(clicks == 1);
    CHECK(remove.IsActive());
    game.Hand.Click("remove");
    game.Hand.Step(2);
    CHECK(remove.IsActive());
    game.Hand.Click("row");
    CHECK(clicks == 2);
    game.Hand.Click("elsewhere");
    game.Hand.Step(2);
    CHECK_FALSE(remove.IsActive());
}
