#include "client/foundation/looks/TransformAnimations.hpp"
#include "client/saves/AchievementManager.hpp"
#include "client/town/Animals.hpp"
#include "client/town/StreetThings.hpp"
#include "client/town/Train.hpp"
#include "engine/render/Camera.hpp"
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

TEST_CASE("A bird lands at its place, or is caught by a quick player") {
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

TEST_CASE("The cat makes a sound when clicked, and only climbs the roof from the right") {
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

TEST_CASE("Permanently rotating objects stop at their end position during a break") {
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

TEST_CASE("A train stops at its place and accelerates when it leaves") {
    StreetGame game;
    game.Hand.Step();
    auto& train = game.Canvas.AddTemplate<Locomotive>("town/train");
    int arrivals = 0;
    const auto arrived = train.ArrivedEvent.Subscribe([&](auto&, int) { ++arrivals; });
    train.StartEntrance();
    CHECK(train.GetNode().GetPosition().X == doctest::Approx(960 + 470).epsilon(0.01));
    CHECK(train.smokeParticle->IsPlaying());
    game.Hand.Wait(3);
    CHECK(arrivals == 1);
    CHECK(train.GetNode().GetPosition() == Engine::Vec2{});
    CHECK_FALSE(train.smokeParticle->IsPlaying());
    CHECK(train.cartsSmokeParticles.at(0)->IsPlaying());
    train.StartDeparture();
    CHECK_FALSE(train.cartsSmokeParticles.at(0)->IsPlaying());
    game.Hand.Wait(2);
    CHECK(train.GetNode().GetPosition().X == doctest::Approx(-100).epsilon(0.05));
    CHECK((train.driving && train.departing));
}

TEST_CASE("A car raises dust until it stops") {
    StreetGame game;
    game.Hand.Step();
    auto& car = game.Canvas.AddTemplate<Locomotive>("town/car");
    const Engine::Node& dust = *car.GetNode().Find("dust");
    CHECK_FALSE(dust.IsActive());
    car.StartEntrance();
    game.Hand.Wait(1);
    CHECK((car.driving && !car.departing && dust.IsActive()));
    game.Hand.Wait(2);
    CHECK((!car.driving && !dust.IsActive()));
}

TEST_CASE("A coin reaches a moving target and disappears") {
    StreetGame game;
    game.Scene.GetRoot().AddChild().Add<Engine::Camera>();
    Engine::Node& purse = game.Canvas.AddChild();
    Engine::Handle<StartCoin> coin = &game.Canvas.AddTemplate<StartCoin>("town/start_coin");
    coin->target = &purse;
    game.Hand.Wait(0.25f);
    purse.SetPosition({300, 200});
    game.Hand.Step();
    CHECK(coin->GetNode().GetPosition().X == doctest::Approx(155).epsilon(0.05));
    game.Hand.Wait(0.22f);
    CHECK(coin->GetNode().GetPosition().X == doctest::Approx(300).epsilon(0.05));
    game.Hand.Wait(0.1f);
    CHECK_FALSE(coin);
}
