#pragma once
#include <cmath>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "client/level/CameraController.hpp"
#include "client/level/LessonLocks.hpp"
#include "client/level/LevelScript.hpp"
#include "client/level/views/PipeScript.hpp"
#include "tests/client/journeys/Life.hpp"

// Looks at the land of the open level, in every frame. However it is swiped, pinched or zoomed, and whatever the
// window's size, all of it can be brought into view; and what flows through a pipe is seen to flow.
class Surveyor {
public:
    Surveyor(Life& life, Engine::App& app)
        : life(life), app(app), frames(app.FrameBegan.Subscribe([this](auto&, float) { Look(); })) {}

private:
    void Look() {
        using namespace Gushmere::Client;
        Engine::Scene* scene = app.FindScene("level");
        if (!scene || !scene->IsActive() || scene->IsClosing() || !LevelScript::Of(*scene).level) {
            calm = 0;
            pipe = nullptr;
            return;
        }
        CameraController& camera = CameraController::Of(*scene);
        const bool isGliding = camera.isZooming;
        // At the end the view glides by itself.
        if (isGliding && !wasGliding && isSecondSwipe && camera.allowZoom)
            life.Fault("a quick swipe is taken for a double tap");
        wasGliding = isGliding;
        FollowFinger();
        const Engine::Rect view = camera.GetCamera().GetView();
        const bool isCalm = app.Input.GetTouches().empty() && !isGliding && view == last;
        last = view;
        calm = isCalm ? calm + 1 : 0;
        if (calm == Rest) LookAround(*scene, camera);
        LookAtPipe(*scene);
    }

    // A swipe is a press that moves.
    void FollowFinger() {
        isSecondSwipe = false;
        const auto& touches = app.Input.GetTouches();
        if (touches.size() != 1) return;
        const Engine::Touch& touch = touches[0];
        if (touch.Phase == Engine::TouchPhase::Began) {
            isSecondSwipe = std::exchange(isSwipe, false);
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
        // What he sees now, or after swiping as far as it goes.
        const bool isFree = camera.isZoomedIn;
        const auto look = [&](Engine::Vec2 way) {
            const Engine::Vec2 shift =
                isFree ? camera.ClampPosition(way * far, factor) - camera.GetNode().GetPosition() : Engine::Vec2{};
            const auto safe = app.Screen.SafeArea;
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
        if (isHidden) life.Fault("a part of the land can't be brought into view", how);
        if (Distance(bound, at) > Little) life.Fault("the view rests beyond the land", how);
    }

    struct Drops {
        float Flow = 0;
        std::vector<float> Places;  // along the pipe, of those that are clearly seen
    };

    // One pipe after the other, for a while each.
    void LookAtPipe(Engine::Scene& scene) {
        using namespace Gushmere::Client;
        if (++watched > 90) {
            const auto all = scene.GetRoot().GetAllBelow<PipeScript>();
            pipe = all.empty() ? nullptr : all[static_cast<size_t>(++turn) % all.size()];
            watched = flowing = 0;
            before.reset();
        }
        if (!pipe || !pipe->IsActive()) return;
        const auto& shown = pipe->Shown();
        flowing = shown.ConsumingWater && !shown.Done ? flowing + 1 : 0;
        Drops water = FindDrops("pipe/water", pipe->pipe->Water), gas = FindDrops("pipe/gas", pipe->pipe->Gas);
        if (flowing > 45 && water.Places.empty()) life.Fault("water isn't seen in a pipe that is drilled with it");
        if (before && shown.Done && !shown.Upgrading) {
            if (Jumps(before->first, water)) life.Fault("water jumps in its pipe");
            if (Jumps(before->second, gas)) life.Fault("gas jumps in its pipe");
        }
        before.emplace(std::move(water), std::move(gas));
    }
    // Whether some drop is gone, with none near its place.
    bool Jumps(const Drops& was, const Drops& is) const {
        constexpr float Step = 0.25f;
        if (std::abs(was.Flow - is.Flow) > 0.01f) return false;
        return std::ranges::any_of(was.Places, [&](float from) {
            if (from < 2 * Step || from > pipe->pipe->Length - 2 * Step) return false;
            return std::ranges::none_of(is.Places, [&](float to) { return std::abs(to - from) < Step; });
        });
    }
    Drops FindDrops(std::string_view picture, float flow) {
        frame.Clear();
        painter.Begin(frame);
        Engine::DrawPass wide;
        wide.Viewport = {-9999, -9999, 29999, 29999};
        painter.BeginPass(wide);
        painter.BeginGraphic({}, 1, false, {});
        pipe->pipe->Draw(painter);
        painter.EndPass();
        const Engine::Rect& area = app.Resources.GetSprite(picture)->Parts.at(0).Area;
        Drops found{flow, {}};
        for (size_t i = 0; i + 3 < frame.Vertices.size(); i += 4) {
            const auto &a = frame.Vertices[i], &b = frame.Vertices[i + 2];
            if (a.Color >> 24 < 200 || !area.Grown(1e-5f).Contains({(a.U + b.U) / 2, (a.V + b.V) / 2})) continue;
            found.Places.push_back((a.X + b.X) / 2);
        }
        return found;
    }

    static constexpr int Rest = 20;  // frames
    Life& life;
    Engine::App& app;
    Engine::Rect last;
    int calm = 0;
    bool wasGliding = false, isSwipe = false, isSecondSwipe = false;
    Engine::PixelPoint pressed;

    Engine::Handle<Gushmere::Client::PipeScript> pipe;
    int turn = 0, watched = 0, flowing = 0;
    std::optional<std::pair<Drops, Drops>> before;
    Engine::FrameData frame;
    Engine::Painter painter;
    Base::Subscription frames;
};
