#include "engine/motion/Entrance.hpp"

#include <algorithm>

#include "engine/app/App.hpp"
#include "engine/motion/Curve.hpp"
#include "engine/motion/Motions.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/scene/Poses.hpp"

namespace Engine {

ENGINE_COMPONENT(Entrance);

void Entrance::Play(float delay) {
    Finish();
    plays = IsActive() && GetApp().Motions.PlaysEntrances && Seconds > 0;
    age = -delay;
    if (plays) Show();
}

void Entrance::Finish() {
    plays = false;
    Poses::Of(GetScene()).Clear(GetNode());
}

void Entrance::Update() {
    if (!plays) return;
    if (GetScene().IsPaused() && GetNode().GetSpace() == Space::World) return Finish();
    // The frame that opens a window is often long. It mustn't swallow half of the animation.
    constexpr float LongestStep = 0.05f;
    age += std::min(GetClock().RealDelta, LongestStep);
    age < Seconds ? Show() : Finish();
}

void Entrance::Show() {
    constexpr float OpaqueAt = 0.6f;  // the node is opaque before it has settled, so that its text can be read early
    const float time = std::max(0.f, age / Seconds), grown = Overshoots ? Ease::Back(time) : Ease::Out(time);
    const auto grow = [&](float from) { return Lerp(from, 1.f, grown); };
    Poses::Of(GetScene())
        .Set(GetNode(), {.Shift = FromShift * (1 - grown),
                         .Scale = {grow(FromScale.X), grow(FromScale.Y)},
                         .Opacity = age < 0 ? 0 : Lerp(FromOpacity, 1.f, std::min(1.f, time / OpaqueAt)),
                         .Fixed = GetNode().GetRect().At(Origin)});
}

}  // namespace Engine
