#include "client/foundation/effects/TransformAnimations.hpp"
#include "client/saves/AchievementManager.hpp"
#include "client/town/Animals.hpp"
#include "client/town/StreetThings.hpp"
#include "engine/scene/Scene.hpp"
#include "engine/ui/Canvas.hpp"
#include "tests/client/ClientGame.hpp"

using namespace Gushmere::Client;

namespace {

struct StreetGame : ClientGame {
    StreetGame() { Canvas.Add<Engine::Canvas>(); }
    template <class T>
    T& Add(const char* layout, const char* id) {
        Engine::Node& node = Canvas.AddTemplate(layout, id);
        T& one = node.Require<T>();
        if constexpr (requires { one.presence; }) one.presence = 1;
        return one;
    }
    Engine::Scene& Scene = App.OpenEmptyScene("street");
    Engine::Node& Canvas = Scene.GetRoot().AddChild("canvas");
};

}  // namespace

TEST_CASE("A bird lands where it should, or falls to who is quick") {
    StreetGame game;
    const auto has = [] { return AchievementManager::Instance()->HasAchievement("ach_bird_shot"); };
    Bird& calm = game.Add<Bird>("town/bird", "calm");
    calm.landPosition = {-400, 100};
    game.Hand.Wait(6);
    CHECK(calm.GetNode().GetPosition() == Engine::Vec2{-400, 100});
    CHECK_THROWS(game.Hand.Click("calm"));
    CHECK_FALSE(has());
    Engine::Handle<Bird> hit = &game.Add<Bird>("town/bird", "hit");
    hit->landPosition = {400, 100};
    game.Hand.Wait(2);
    game.Hand.Click("hit");
    CHECK(has());
    game.Hand.Wait(2);
    CHECK_FALSE(hit);
}

TEST_CASE("The cat speaks when touched, and climbs the roof only from the right") {
    StreetGame game;
    Cat& cat = game.Add<Cat>("town/cat", "cat");
    cat.minWalkTime = cat.maxWalkTime = 30;
    game.Hand.Step(2);
    cat.Enter(true, true);
    game.Hand.Wait(7);
    CHECK_FALSE(cat.IsOnRoof());
    cat.Enter(false, true);
    game.Hand.Wait(4);
    CHECK(cat.IsOnRoof());
    CHECK(cat.GetNode().GetPosition().Y == doctest::Approx(88.41));
    game.Hand.Click("cat");
    game.Hand.Step();
    CHECK(AchievementManager::Instance()->HasAchievement("ach_cat_talk"));
    game.Hand.Click("okButton");
    game.Hand.Step();
    CHECK_THROWS(game.Hand.Click("okButton"));
}

TEST_CASE("A plucked string swings for three eighths of a second") {
    StreetGame game;
    game.Canvas.AddTemplate("town/banjo");
    game.Hand.Step();
    game.Hand.Click("strings");
    const auto& strings = *game.Canvas.GetAllBelow<BanjoStrings>().at(0);
    game.Hand.Wait(0.3f);
    CHECK(strings.IsSwinging());
    game.Hand.Wait(0.1f);
    CHECK_FALSE(strings.IsSwinging());
}

TEST_CASE("What turns for ever rests at its end during the break") {
    StreetGame game;
    Engine::Node& node = game.Canvas.AddChild();
    node.Add<TransformRotationAnimation>([](TransformRotationAnimation& one) {
        one.EndRotationOffset = 40;
        one.breakDuration = 1;
    });
    game.Hand.Wait(0.5f);
    CHECK(node.GetAngle() == doctest::Approx(20).epsilon(0.1));
    game.Hand.Wait(1);
    CHECK(node.GetAngle() == 40);
    game.Hand.Wait(1);
    CHECK(node.GetAngle() == doctest::Approx(20).epsilon(0.1));
}
