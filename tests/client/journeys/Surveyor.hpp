#pragma once
#include <cmath>
#include <memory>
#include <string>
#include <vector>

#include "client/level/CameraController.hpp"
#include "client/level/LessonLocks.hpp"
#include "client/level/LevelScript.hpp"
#include "client/level/ground/EarthGraphic.hpp"
#include "client/level/views/PipeScript.hpp"
#include "engine/input/Input.hpp"
#include "engine/input/Pointers.hpp"
#include "engine/resources/Resources.hpp"
#include "tests/client/journeys/Life.hpp"
#include "tools/gallery/game/level/School.hpp"

// Checks the view of the land in every frame: the player can scroll to every part at any zoom and window size, moving
// fluids are visible in pipes, and the ground never changes its pattern, also in clips.
class Surveyor {
public:
    Surveyor(Life& life, Engine::App& app)
        : life(life), app(app), frames(app.FrameBegan.Subscribe([this](auto&, float seconds) { Look(seconds); })) {}

private:
    void Look(float seconds) {
        using namespace Gushmere::Client;
        constexpr int Often = 90;  // the number of frames between two checks of the ground
        if (++count % Often == 0) app.ForEachScene([this](Engine::Scene& one) { CompareEarth(one); });
        Engine::Scene* scene = app.FindScene("level");
        if (!scene || !scene->IsActive() || scene->IsClosing() || !LevelScript::Of(*scene).level) {
            calm = 0;
            pipe = nullptr;
            return;
        }
        CameraController& camera = CameraController::Of(*scene);
        const bool isGliding = camera.isZooming;
        // Ignores camera movements that the game itself causes, at the end of a level and during lessons. A single
        // other movement without a known cause is tolerated, since it may be a coincidence.
        const bool isLed = !camera.allowZoom || IsInLesson(app);
        if (isGliding && !wasGliding && isSecondSwipe && !isLed && ++mistaken > 1)
            life.Fault("the view zoomed, because two quick swipes counted as a double tap");
        wasGliding = isGliding;
        FollowFinger();
        const Engine::Rect view = camera.GetCamera().GetView();
        const bool isCalm = app.Input.GetTouches().empty() && !isGliding && view == last;
        last = view;
        calm = isCalm ? calm + 1 : 0;
        if (calm == Rest) LookAround(*scene, camera);
        LookAtPipe(*scene, seconds);
    }

    // Detects touches that quickly follow a swipe. They mustn't be mistaken for double taps.
    void FollowFinger() {
        isSecondSwipe = false;
        const auto& touches = app.Input.GetTouches();
        if (touches.size() != 1) return;
        const Engine::Touch& touch = touches[0];
        if (touch.Phase == Engine::TouchPhase::Began) {
            isSecondSwipe = std::exchange(isSwipe, false) && !app.Pointers.IsOverInterface(touch.Position);
            pressed = touch.Position;
        }
        isSwipe |= (touch.Position - pressed).Length() > 0.5f * app.Screen.Dpi;
    }

    void LookAround(Engine::Scene& scene, const Gushmere::Client::CameraController& camera) {
        using namespace Gushmere::Client;
        if (LessonLocks::Of(scene).Any(&LessonLock::View)) return;
        const auto& level = *LevelScript::Of(scene).level;
        const auto& place = GushmereHelper::Of(scene);
        const float side = level.Config().LevelHalfWidth.Float() * place.WorldScale();
        const float factor = camera.zoomFactor(), far = 1e4f;
        // Calculates the visible area after scrolling as far as possible. Only a zoomed-in view can be scrolled.
        const bool isFree = camera.isZoomedIn;
        const auto look = [&](Engine::Vec2 way) {
            const Engine::Vec2 shift =
                isFree ? camera.ClampPosition(way * far, factor) - camera.GetNode().GetPosition() : Engine::Vec2{};
            // Ignores the margins beside the picture in a very wide window.
            const Engine::PixelRect drawn = camera.GetCamera().GetPixelRect();
            const Engine::Rect safe = app.Screen.SafeArea.Intersection(
                Engine::Rect::At({static_cast<float>(drawn.X), static_cast<float>(drawn.Y)},
                                 {static_cast<float>(drawn.Width), static_cast<float>(drawn.Height)}));
            return Engine::Rect{camera.GetCamera().ToWorld({safe.Min.X, safe.Min.Y}) + shift,
                                camera.GetCamera().ToWorld({safe.Max.X, safe.Max.Y}) + shift};
        };
        constexpr float Little = 0.3f;
        const Engine::Rect left = look({-1, -1}), right = look({1, 1});
        const bool isHidden = left.Min.X > -side + Little || right.Max.X < side - Little ||
                              (!level.IsDeepMode() && (left.Min.Y > camera.groundHeight + Little || right.Max.Y < 0));
        const Engine::Vec2 at = camera.GetNode().GetPosition(), bound = camera.ClampPosition(at, factor);
        const std::string how = std::to_string(app.Screen.Width) + " x " + std::to_string(app.Screen.Height) +
                                (isFree ? ", zoomed to " : ", at rest, zoomed to ") + std::to_string(factor) + ", at " +
                                std::to_string(at.X) + " " + std::to_string(at.Y);
        if (isHidden) life.Fault("a part of the land can't be scrolled into view", how);
        if (Distance(bound, at) > Little) life.Fault("the view came to rest beyond the edge of the land", how);
    }

    // Compares the ground's colours with earlier views of the same land, such as the previous repetition of a clip or
    // the player's last visit.
    void CompareEarth(Engine::Scene& scene) {
        using namespace Gushmere::Client;
        const bool hasLand = scene.GetName() == "level" || scene.GetName() == "clip";
        if (!hasLand || !scene.IsActive() || scene.IsClosing()) return;
        const auto& script = LevelScript::Of(scene);
        if (!script.level || !script.level->Data().SourceLevelGenInput) return;
        const std::string land =
            script.GetBackgroundName() + std::to_string(script.level->Data().SourceLevelGenInput->Seed);
        for (const auto* earth : scene.GetRoot().GetAllBelow<EarthGraphic>()) {
            const auto& corners = earth->Colors.GetPoints();
            const std::string part = land + earth->GetNode().GetPath().substr(scene.GetName().size());
            constexpr size_t Few = 3 * 167;  // only checks one triangle in 167; each has 3 corners
            for (size_t i = 0; i + 2 < corners.size(); i += Few) {
                const float x = corners[i].X + corners[i + 1].X + corners[i + 2].X;
                const float y = corners[i].Y + corners[i + 1].Y + corners[i + 2].Y;
                const std::string place =
                    " " + std::to_string(std::lround(x * 9)) + " " + std::to_string(std::lround(y * 9));
                const auto [seen, isNew] = life.Earth.emplace(part + place, corners[i].Color);
                if (!isNew && seen->second != corners[i].Color)
                    life.Fault("the ground's colours have changed since the last view of this land", seen->first);
            }
        }
    }

    struct Drop {
        float Place, Opacity;  // Place: the drop's position along the pipe
    };
    struct Flow {
        float Strength = 0;
        std::vector<Drop> Drops;
    };

    // Checks that water and gas flow steadily through the pipes. Watches one pipe after another.
    void LookAtPipe(Engine::Scene& scene, float seconds) {
        using namespace Gushmere::Client;
        if (++watched > 90) {
            auto all = scene.GetRoot().GetAllBelow<PipeScript>();
            std::erase_if(all, [](const PipeScript* one) {
                return one->pipe->Gas == 0 && one->pipe->Water == 0 && !one->Shown().ConsumingWater;
            });
            pipe = all.empty() ? nullptr : all[static_cast<size_t>(++turn) % all.size()];
            watched = 0;
            drilled = 0;
            before.clear();
        }
        if (!pipe || !pipe->IsActive() || scene.IsPaused()) return before.clear();
        const auto& shown = pipe->Shown();
        const PipeGraphic& graphic = *pipe->pipe;
        std::vector<Flow> now{FindFlow("pipe/water", graphic.Water), FindFlow("pipe/gas", graphic.Gas)};
        const bool isWet = shown.ConsumingWater && !shown.Done && std::max(graphic.Begun, graphic.Ended) > 1.5f;
        drilled = isWet ? drilled + seconds : 0;
        if (drilled > 0.6f && now[0].Drops.empty()) life.Fault("a pipe that is drilled with water shows no water");
        if (!shown.Done || shown.Upgrading) return before.clear();
        for (size_t i = 0; i < before.size(); ++i) {
            if (Jumps(before[i], now[i], scene.Clock.Delta))
                life.Fault("water or gas jumped ahead in a pipe instead of flowing");
        }
        before = std::move(now);
    }
    // Returns whether a drop has moved further than the fluid can flow in this time.
    bool Jumps(const Flow& was, const Flow& is, float seconds) const {
        const float reach = 0.05f + 3 * seconds;  // slightly more than the fastest flow covers in this time
        if (std::abs(was.Strength - is.Strength) > 0.08f || reach > 0.3f) return false;
        return std::ranges::any_of(was.Drops, [&](const Drop& from) {
            if (from.Opacity < 0.9f || from.Place < 2 * reach || from.Place > pipe->pipe->Length - 2 * reach)
                return false;
            return std::ranges::none_of(
                is.Drops, [&](const Drop& to) { return to.Opacity > 0.4f && std::abs(to.Place - from.Place) < reach; });
        });
    }
    Flow FindFlow(std::string_view picture, float strength) {
        frame.Clear();
        painter.Begin(frame);
        Engine::DrawPass wide;
        wide.Viewport = {-9999, -9999, 29999, 29999};
        painter.BeginPass(wide);
        painter.BeginGraphic({}, 1, false, {});
        pipe->pipe->Draw(painter);
        painter.EndPass();
        const Engine::Rect& area = app.Resources.GetSprite(picture)->Parts.at(0).Area;
        Flow found{strength, {}};
        for (size_t i = 0; i + 3 < frame.Vertices.size(); i += 4) {
            const auto &a = frame.Vertices[i], &b = frame.Vertices[i + 2];
            if (!area.Grown(1e-5f).Contains({(a.U + b.U) / 2, (a.V + b.V) / 2})) continue;
            found.Drops.push_back({(a.X + b.X) / 2, static_cast<float>(a.Color >> 24) / 255});
        }
        return found;
    }

    static constexpr int Rest = 20;  // how long the view must be still before it is checked, in frames
    int count = 0, mistaken = 0;
    Life& life;
    Engine::App& app;
    Engine::Rect last;
    int calm = 0;
    bool wasGliding = false, isSwipe = false, isSecondSwipe = false;
    Engine::PixelPoint pressed;

    Engine::Handle<Gushmere::Client::PipeScript> pipe;
    int turn = 0, watched = 0;
    float drilled = 0;  // how long the pipe has been drilled with water, in seconds
    std::vector<Flow> before;
    Engine::FrameData frame;
    Engine::Painter painter;
    Base::Subscription frames;
};
