#include "client/level/hints/FirstCourse.hpp"

#include <cmath>

#include "client/level/Finds.hpp"
#include "client/level/RequireInScene.hpp"
#include "client/level/hints/FirstSteps.hpp"
#include "client/level/hints/Troubles.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(FirstCourse);

FirstCourse& FirstCourse::Of(Engine::Scene& scene) { return RequireInScene<FirstCourse>(scene, "firstCourse"); }

void FirstCourse::LateUpdate() {
    Level& level = GetLevel();
    const Elbow* foot = level.IsReplay || level.IsDeepMode() || level.Data().Done ? nullptr : FindBareRig(level);
    const auto find = foot ? FindOf(level, *foot->Rig()) : std::nullopt;
    const bool isOpen = find && find->Oil->Position.J <= level.Data().CurrentGroundHeight &&
                        (FirstSteps::Of(GetScene()).IsNewToPipes() || StandsAside(level, *foot->Rig(), *find));
    course->GetNode().SetActive(isOpen);
    if (!isOpen) return;
    course->Show(ToWorld(foot->Position), ToWorld(find->Oil->Position), false);
    constexpr double Speed = 4;
    course->GetNode().SetOpacity(0.7f + 0.3f * static_cast<float>(std::sin(GetClock().RealTime * Speed)));
}

}  // namespace Gushmere::Client
