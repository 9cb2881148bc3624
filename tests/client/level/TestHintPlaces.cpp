#include <algorithm>

#include "client/foundation/texts/Localization.hpp"
#include "client/level/CameraController.hpp"
#include "client/level/hints/HintBalloon.hpp"
#include "core/player/ScriptedPlayer.hpp"
#include "engine/render/Camera.hpp"
#include "tests/ReadNumber.hpp"
#include "tests/client/LevelGame.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

namespace {

// A land in spring, with the buildings and pipes that a player usually has by then.
struct Estate : LevelGame {
    Estate(uint64_t seed, const char* province) {
        Scenes.HandOver.LevelGenInput = SomeLand(6000);
        Scenes.HandOver.LevelGenInput->Seed = seed;
        Scenes.HandOver.LevelGenInput->Province = province;
        OpenLevel();
        Script().isReplaySkipping = true;
        PlayStyle style = *FindPlayStyle("sound");
        style.LeavesEarly = false;
        ScriptedPlayer player(TheLevel(), style);
        while (Data().CurrentTick < 2500 && !Data().Done) {
            player.Play();
            TheLevel().DoTick();
        }
        Script().isReplaySkipping = false;
        Hand.Wait(0.8f);
    }

    // An object that a hint can refer to, with the hint's text.
    struct Subject {
        std::string Words;
        Engine::Vec2 At;
        float Reach;
    };
    std::vector<Subject> FindSubjects() {
        const float scale = GushmereHelper::Of(*Scene).WorldScale();
        std::vector<Subject> all;
        const auto add = [&](const char* words, Engine::Vec2 at, float reach) { all.push_back({words, at, reach}); };
        for (const Company& buyer : Data().Companies) {
            const float x = ToWorld({buyer.Position, Fix32(0)}).X;
            for (const char* words : {"hint_idle_wagons", "hint_hoard", "hint_silos_full", "hint_mouse_wheel"})
                add(words, {x - std::copysign(8.4f, x), 0}, 0.5f);
        }
        for (const Rig& rig : Data().Rigs) {
            add("hint_rig_full", ToWorld({rig.Position, Fix32(0)}), 2);
            add("hint_rig_full_wagons", ToWorld({rig.Position, Fix32(0)}), 2);
        }
        for (const Silo& silo : Data().Silos) add("hint_silo_empty", ToWorld({silo.Position, Fix32(0)}), 2);
        for (const Elbow& joint : Data().Elbows) {
            if (!joint.Destroyed)
                add(joint.Company() ? "hint_inlet_company" : "hint_well_waits", ToWorld(joint.Position), 1.5f);
        }
        for (const Well& well : Data().Wells) {
            if (Data().Ground.FogAt(well.Position)) continue;
            for (const char* words : {"hint_well_passed", "hint_ring_open"})
                add(words, ToWorld(well.Position), well.Radius.Float() * scale);
        }
        return all;
    }
};

}  // namespace

// The environment variable LANDS=50 sets the number of lands to test.
TEST_CASE("Hints are shown beside their subjects, and their arrows point there") {
    constexpr const char* Provinces[] = {"fertile", "desert", "snow", "plains"};
    // The usual and the greatest distance between an object and its hint, in pixels of a window that is 1920 pixels
    // wide.
    constexpr float Usual = 30, Most = 130;
    int count = 0, far = 0, astray = 0;
    float farthest = 0;
    for (unsigned seed = 1; seed <= ReadNumber("LANDS", 3); ++seed) {
        Estate game(seed, Provinces[seed % 4]);
        HintBalloon& balloon = HintBalloon::Of(*game.Scene);
        const Engine::Node& canvas = balloon.GetNode();
        const auto onCanvas = [&](Engine::Vec2 world) {
            return canvas.FromPixels(game.Hand.ToPixels(world)) - canvas.GetRect().Centre();
        };
        for (const bool isNear : {false, true}) {
            for (const auto& one : game.FindSubjects()) {
                INFO(seed << " " << one.Words << " " << one.At.X << "," << one.At.Y);
                if (isNear) {
                    CameraController::Of(*game.Scene).ZoomIn(one.At);
                    game.Hand.Wait(1.2f);
                }
                balloon.SayAt(one.Words, one.At, one.Reach);
                const Engine::Rect words =
                    Engine::Rect::Around(balloon.balloon->GetPosition(), balloon.balloon->GetSize());
                const Engine::Vec2 at = onCanvas(one.At);
                const Engine::Vec2 nearest{std::clamp(at.X, words.Min.X, words.Max.X),
                                           std::clamp(at.Y, words.Min.Y, words.Max.Y)};
                const float away = Distance(nearest, at) - one.Reach * (onCanvas({0, 1}) - onCanvas({})).Y - Usual;
                const bool isBeside = std::abs(nearest.X - at.X) < 20 || std::abs(nearest.Y - at.Y) < 20;
                ++count;
                farthest = std::max(farthest, away);
                far += away > Most;
                astray += !isBeside;
                if (away > Most || !isBeside)
                    MESSAGE("far: " << one.Words << " " << away << " at " << at.X << "," << at.Y << " words "
                                    << words.Min.X << "," << words.Min.Y << " to " << words.Max.X << "," << words.Max.Y
                                    << (isNear ? " near" : ""));
                balloon.Hide();
            }
            if (isNear) CameraController::Of(*game.Scene).ZoomOutInstant();
        }
    }
    MESSAGE(count << " hints, " << far << " of them far away, " << astray << " aslant; the farthest " << farthest);
    CHECK(far == 0);
    CHECK(astray * 50 <= count);
}
