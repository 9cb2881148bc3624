#include "client/level/hints/FirstCourse.hpp"

#include <cmath>

#include "client/level/Finds.hpp"
#include "client/level/hints/Troubles.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(FirstCourse);

bool FirstCourse::IsShownIn(Engine::Scene& scene) {
    const Engine::Node* node = scene.Find("firstCourse");
    return node && node->Require<FirstCourse>().course->GetNode().IsActive();
}

// The oil that the rig was built for.
static const Well* FindGoal(const Level& level, const Rig& rig) {
    const auto find = FindOf(level, rig);
    return find ? find->Oil : nullptr;
}

void FirstCourse::LateUpdate() {
    Level& level = GetLevel();
    const Elbow* foot = level.IsReplay || level.IsDeepMode() || level.Data().Done ? nullptr : FindBareRig(level);
    const Well* oil = foot ? FindGoal(level, *foot->Rig()) : nullptr;
    course->GetNode().SetActive(oil);
    opening->GetNode().SetActive(false);
    if (!oil) return;
    course->Show(ToWorld(foot->Position), ToWorld(oil->Position), false);
    opening->ShowAt(oil->Position);
    constexpr double Speed = 4;
    course->GetNode().SetOpacity(0.7f + 0.3f * static_cast<float>(std::sin(GetClock().RealTime * Speed)));
}

}  // namespace Gushmere::Client
