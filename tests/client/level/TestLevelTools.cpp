#include <algorithm>

#include "client/foundation/popups/GuyPanel.hpp"
#include "client/foundation/texts/Money.hpp"
#include "client/level/ParticleManager.hpp"
#include "client/level/PickupEffect.hpp"
#include "client/level/PlacementMode.hpp"
#include "client/level/ground/OpeningSign.hpp"
#include "client/level/hints/HintBalloon.hpp"
#include "client/level/views/BuriedViews.hpp"
#include "client/level/views/DowserScript.hpp"
#include "client/level/views/DynamiteMoleBehaviour.hpp"
#include "client/level/views/ScannerViews.hpp"
#include "engine/input/Input.hpp"
#include "engine/render/ScreenArea.hpp"
#include "engine/text/Label.hpp"
#include "tests/Test.hpp"
#include "tests/client/LevelGame.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

namespace {

// A level in which all underground tools are available, with objects to find.
struct Explorer : LevelGame {
    Explorer() {
        Scenes.HandOver.LevelGenInput = SomeLand();
        Scenes.HandOver.LevelGenInput->RockAmount = 3;
        Scenes.HandOver.LevelGenInput->HasDiamond = true;
        Scenes.HandOver.LevelGenInput->Artifact = "horseshoe";
        Scenes.HandOver.LevelGenInput->Province = "plains";
        LevelConfig& rules = Scenes.HandOver.LevelConfig.emplace(GetUsualRules(false));
        rules.ScannerBasePrice = Fix32(50);
        rules.MolePrice = Fix32(40);
        Scenes.HandOver.TenantLevelInput = TenantLevelInput{1};
        OpenLevel();
    }
    template <class View>
    size_t Count() {  // counts only visible objects
        const auto all = Scene->GetRoot().GetAllBelow<View>();
        return static_cast<size_t>(
            std::ranges::count_if(all, [](const View* one) { return one->GetNode().IsActiveInScene(); }));
    }
};

}  // namespace

TEST_CASE("A scanner's range and price grow while the finger is held still") {
    Explorer game;
    const auto scan = [&](float seconds) {
        const double before = game.Data().Money.Double();
        game.Hand.Click("buyScanner");
        const Engine::PixelPoint at = game.Hand.ToPixels({5, -8});
        game.Hand.Press(at);
        game.Hand.Wait(seconds);
        game.Hand.Release(at);
        game.Hand.Step(2);
        CHECK_FALSE(PlacementMode::Of(*game.Scene).IsActive());
        return before - game.Data().Money.Double();
    };
    const double brief = scan(0.1f), patient = scan(3);
    CHECK(brief >= 50);
    CHECK(patient > brief + 10);
    REQUIRE(game.Data().Scanners.size() == 2);
    CHECK(game.Data().Scanners[1]->Radius > game.Data().Scanners[0]->Radius);
    // The scanner's circle disappears together with the scanner.
    const size_t shown = game.Count<ScannerGhostDrawer>();
    game.Hand.Wait(game.TheLevel().Config().ScannerLifetime.Float() + 1);
    CHECK(game.Count<ScannerGhostDrawer>() == shown - 2);
}

TEST_CASE("A scanner is placed where it was released, even if the mouse has moved on in the same frame") {
    Explorer game;
    game.Hand.Click("buyScanner");
    const Engine::PixelPoint at = game.Hand.ToPixels({5, -8});
    game.Hand.Press(at);
    game.App.Input.Push({.What = Engine::InputEvent::Kind::Release, .Position = at});
    game.Hand.Move(game.Hand.FindVisibleCentre("buyScanner"));
    REQUIRE(game.Data().Scanners.size() == 1);
    CHECK(game.ToWorld(game.Data().Scanners[0]->Position).X == doctest::Approx(5).epsilon(0.05));
}

TEST_CASE("A dowser who finds nothing explains why, but not the one who comes with the land") {
    struct Case {
        const char* Words;
        void (*Prepare)(Explorer&, Well&);
    };
    const Case cases[] = {
        {"No new oil within his reach.\nDeeper ground opens on 20 Apr: there, only pipes find oil.",
         [](Explorer&, Well& well) { well.Supply = {}; }},
        {"No new oil within his reach.\nThere may be more further down: dig a pipe and see.",
         [](Explorer& game, Well& well) {
             well.Position.J = Fix32(2000);  // a position in the part of the ground that isn't visible yet
             game.Data().ShowsWholeGround = true;
         }},
        {"Nothing new: all oil within his reach has been found already.\n"
         "Deeper ground opens on 20 Apr: there, only pipes find oil.",
         [](Explorer& game, Well&) {
             const Dowser* other = game.TheLevel().BuyDowser(Fix32(50));
             while (!other->Done) game.TheLevel().DoTick();
         }},
        {"The rest lies too deep for him.",
         [](Explorer& game, Well& well) {
             well.Position.J = game.TheLevel().Config().LevelHeight - 10;
             game.Data().Ground.UncoverSquare(well.Position, Fix32(50), Fix32(50), Fix32(1000));
         }},
    };
    for (const Case& one : cases) {
        CAPTURE(one.Words);
        Explorer game;
        for (Dowser& hired : game.Data().Dowsers) hired.TargetWellIndex = -1;
        for (Well& well : game.Data().Wells) well.Supply = {};
        Well& oil = game.Data().Wells[0];
        oil.Supply.Oil = oil.Storage.Oil = Fix64(500);
        one.Prepare(game, oil);
        const auto isSaid = [&] {
            const auto texts = game.Scene->GetRoot().GetAllBelow<FloatingText>();
            return std::ranges::any_of(texts, [&](const FloatingText* text) {
                return text->GetNode().GetAllBelow<Engine::Label>().front()->Text == one.Words;
            });
        };
        Dowser* first = game.TheLevel().CreateDowser_(Fix32(0), true);
        game.TheLevel().DowserBought.Raise(game.TheLevel(), {*first});
        while (!first->Done) game.TheLevel().DoTick();
        CHECK_FALSE(isSaid());
        const Dowser* bought = game.TheLevel().BuyDowser(Fix32(0));
        while (!bought->Done) game.TheLevel().DoTick();
        CHECK(isSaid());
        game.Hand.Click("buyDowser");
        game.Hand.Step(2);
        const HintBalloon& balloon = HintBalloon::Of(*game.Scene);
        CHECK((balloon.IsShown() && balloon.words->Text.starts_with("Your last dowser found nothing new.")));
    }
}

TEST_CASE("A mole or a scan that found nothing reports it") {
    for (const auto& [meets, isScan] : {std::pair{false, false}, {true, false}, {false, true}, {true, true}}) {
        CAPTURE(meets);
        CAPTURE(isScan);
        Explorer game;
        auto& wells = game.Data().Wells;
        for (Well& well : wells) well.Position.J = Fix32(5000);  // moves all wells out of reach
        for (Well& well : wells) well.Corners.clear();
        const GamePosition at(0, 60);
        if (meets) {
            wells[0].Position = at;
            wells[0].Corners = {{-25, -20}, {25, -20}, {25, 20}, {-25, 20}};
        }
        if (isScan) {
            game.Data().RockWells.clear();
            REQUIRE(game.TheLevel().BuyScanner(at, Fix32(0)));
            while (!game.Data().Scanners.empty()) game.TheLevel().DoTick();
        } else {
            const Mole* mole = game.TheLevel().BuyMole(at);
            REQUIRE(mole);
            while (!mole->Done) game.TheLevel().DoTick();
        }
        const auto texts = game.Scene->GetRoot().GetAllBelow<FloatingText>();
        const std::string report = isScan ? "Nothing but earth here." : "No new oil where he dug.";
        const bool isSaid = std::ranges::any_of(texts, [&](const FloatingText* text) {
            return text->GetNode().GetAllBelow<Engine::Label>().front()->Text == report;
        });
        CHECK(isSaid != meets);
    }
}

TEST_CASE("On guided lands, the depth of a dowser's find is shown during a placement") {
    Explorer game;
    LevelScript::Of(*game.Scene).IsGuided = true;
    const auto all = game.Scene->GetRoot().GetAllBelow<DowserScript>();
    REQUIRE(all.size() == 1);
    const DowserScript& waving = *all[0];
    game.Hand.Wait(0.5f);
    const Well* oil = waving.Shown().TargetWell();
    REQUIRE(oil);
    CHECK_FALSE(waving.depth->GetNode().IsActive());
    CHECK_FALSE(waving.opening->GetNode().IsActive());
    game.Data().Wells[waving.Shown().TargetWellIndex].Position.J = game.Data().CurrentGroundHeight + 20;
    game.Hand.Step(2);
    CHECK(waving.opening->GetNode().IsActive());  // the date when the ground opens is shown until a rig is built
    CHECK(waving.opening->words->Text.starts_with("Too deep until"));
    game.Hand.Click("buyMole");
    game.Hand.Step(2);
    REQUIRE(waving.depth->GetNode().IsActive());
    CHECK(waving.lowerSign->IsActive());
    CHECK(waving.depth->GetBounds().Width() == doctest::Approx(-game.ToWorld(oil->Position).Y));
    game.Data().Ground.UncoverSquare(oil->Position, Fix32(50), Fix32(50), Fix32(1000));
    game.Hand.Step(2);
    CHECK_FALSE(waving.depth->GetNode().IsActive());  // the depth is hidden, because the oil itself is visible now
    LevelScript::Of(*game.Scene).IsGuided = false;
    game.Hand.Step(2);
    CHECK(waving.found->IsActive());
    CHECK_FALSE(waving.lowerSign->IsActive());
}

TEST_CASE("The day on which the ground opens disappears while a speech covers it") {
    Explorer game;
    game.Data().Dowsers[0].TargetWell()->Position.J = game.Data().CurrentGroundHeight + 20;
    game.Hand.Click("buyRig");
    game.Hand.Step(2);
    const OpeningSign& day = *game.Scene->GetRoot().GetAllBelow<DowserScript>().front()->opening;
    REQUIRE(day.GetNode().IsActiveInScene());
    CHECK(day.GetNode().GetOpacity() == 1);
    auto& speech = game.Scene->Find("speech/guyPanel")->Require<GuyPanel>();
    const Engine::Vec2 middle = Engine::GetScreenArea(day.words->GetNode()).Centre();
    speech.GetNode().SetActive(true);
    speech.GetNode().SetPosition(speech.GetNode().GetParent()->FromPixels({middle.X, middle.Y}) -
                                 Engine::Vec2{0, speech.Root->GetRect().Height() / 2});
    game.Hand.Step(2);
    CHECK(day.GetNode().GetOpacity() == 0);
}

TEST_CASE("A sentence that a speech covers can be read afterwards, unless the player has worked on for long") {
    Explorer game;
    auto& speech = game.Scene->Find("speech/guyPanel")->Require<GuyPanel>();
    for (const float seconds : {8.f, 12.f}) {
        CAPTURE(seconds);
        ParticleManager::Of(*game.Scene).Explain("Rock!", {Fix32(0), Fix32(8)});
        speech.GetNode().SetActive(true);
        game.Hand.Step();
        speech.Root->SetSize({3000, 3000});
        game.Hand.Wait(seconds);
        CHECK_FALSE(ParticleManager::Of(*game.Scene).IsExplaining());
        speech.GetNode().SetActive(false);
        game.Hand.Wait(2);
        CHECK(ParticleManager::Of(*game.Scene).IsExplaining() == (seconds < 10));
        game.Hand.Wait(4);
    }
}

TEST_CASE("Messages of several pipes don't overlap") {
    Explorer game;
    for (const int place : {0, 10, 20, 20}) {  // the last two messages have the same text and place
        const std::string words = "Rock! Go round it, or buy the factory’s drill in town.\nUnused pipe: ¥" +
                                  std::to_string(40 + place) + " back";
        ParticleManager::Of(*game.Scene)
            .EmitTextParticle(words, {Fix32(place), Fix32(60)}, Engine::Colors::White, 0.4f);
    }
    std::vector<Engine::Rect> shown;
    for (const FloatingText* text : game.Scene->GetRoot().GetAllBelow<FloatingText>()) {
        Engine::Label& label = *text->GetNode().GetAllBelow<Engine::Label>().front();
        if (!text->GetNode().IsActive() || !label.Text.starts_with("Rock")) continue;
        const Engine::Vec2 size = label.GetPreferredSize(label.GetNode().GetSize().X) * text->GetNode().GetScale().X;
        const Engine::Rect here = Engine::Rect::Around(text->GetNode().GetWorldPosition(), size);
        CHECK(std::ranges::none_of(shown, [&](const Engine::Rect& other) { return other.Overlaps(here); }));
        shown.push_back(here);
    }
    CHECK(shown.size() == 3);
}

TEST_CASE("Amounts that are paid together are added up, and later ones replace them") {
    Explorer game;
    game.Data().Money = Fix64(5000);
    bool isLater = false;
    SUBCASE("paid together") {}
    SUBCASE("paid later") { isLater = true; }
    for (const int place : {300, 0, 5, 0}) {
        game.Hand.Wait(0.3f);
        game.TheLevel().BuyWagon(Fix32(place));
    }
    if (isLater) {
        game.Hand.Wait(1);
        game.TheLevel().BuyWagon(Fix32(0));
    }
    std::vector<std::string> shown;
    for (const FloatingText* text : game.Scene->GetRoot().GetAllBelow<FloatingText>()) {
        if (text->GetNode().IsActive()) shown.push_back(text->GetNode().GetAllBelow<Engine::Label>().front()->Text);
    }
    std::ranges::sort(shown);
    const double price = game.TheLevel().Config().WagonPrice.Double();
    CHECK(shown ==
          (isLater ? std::vector{FormatMoney(-price)} : std::vector{FormatMoney(-3 * price), FormatMoney(-price)}));
}

TEST_CASE("A scanner that waits over closed ground doesn't grow") {
    Explorer game;
    game.Hand.Click("buyScanner");
    const ScannerGhost* ghost = game.Data().ScannerGhost.get();
    REQUIRE(ghost);
    const Fix32 before = ghost->Radius();
    game.Hand.Move(game.Hand.ToPixels(game.ToWorld({Fix32(0), Fix32(250)})));
    game.Hand.Wait(3);
    CHECK(ghost->Radius() == before);
    game.Hand.Move(game.Hand.ToPixels(game.ToWorld({Fix32(0), Fix32(100)})));
    game.Hand.Wait(3);
    CHECK(ghost->Radius() > before);
}

TEST_CASE("The only charge of dynamite is carried, explodes, and can't be placed again") {
    Explorer game;
    game.Hand.Click("buyDynamite");
    game.Hand.Click(Engine::Vec2{0, -10});
    REQUIRE(game.Data().Dynamite.Count() == 1);
    CHECK(game.Count<DynamiteMoleBehaviour>() == 1);
    game.Hand.Step(2);
    CHECK_FALSE(PlacementMode::Of(*game.Scene).IsActive());
    for (int i = 0; i < 60 * 60 && game.Count<DynamiteMoleBehaviour>() > 0; ++i) game.Hand.Step();
    CHECK(game.Data().Dynamite[0].DidExplosion);
    CHECK(game.Count<DynamiteMoleBehaviour>() == 0);
}

TEST_CASE("A collected diamond is shown once more and disappears") {
    Explorer game;
    REQUIRE(game.Count<DiamondScript>() == 1);
    Diamond& diamond = game.Data().Diamonds[0];
    diamond.PickedUp = true;
    diamond.DiamondPickedUp.Raise(game.TheLevel(), {diamond});
    game.Hand.Step(2);
    CHECK(game.Count<DiamondScript>() == 0);
    CHECK(game.Count<PickupEffect>() == 1);
    game.Hand.Wait(3.2f);
    CHECK(game.Count<PickupEffect>() == 0);
}

TEST_CASE("A collected artefact is shown in clips, too, but not while time is skipped") {
    for (const bool isSkipping : {false, true}) {
        Explorer game;
        REQUIRE(game.Count<ArtifactScript>() == 1);
        game.Script().IsShowMeReplay = true;
        game.Script().isReplaySkipping = isSkipping;
        LevelArtifact& artifact = game.Data().Artifacts[0];
        artifact.ArtifactPickedUp.Raise(game.TheLevel(), {artifact});
        game.Hand.Step(2);
        CHECK(game.Count<ArtifactScript>() == 0);
        CHECK(game.Count<PickupEffect>() == (isSkipping ? 0 : 1));
    }
}
