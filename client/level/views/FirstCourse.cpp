#include "client/level/views/FirstCourse.hpp"

#include <cmath>

#include "client/level/Finds.hpp"
#include "client/level/pipes/PipePlanner.hpp"
#include "client/level/views/RigScript.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(FirstCourse);

const Well* FirstCourse::FindGoal(const Level& level, const Rig& rig) {
    if (level.IsReplay || level.IsDeepMode() || level.Data().Done) return nullptr;
    if (!GetConnectedPipes(rig.Elbow()).empty()) return nullptr;
    const auto find = GetFindOfRig(level, rig);
    return find ? find->Oil : nullptr;
}

void FirstCourse::LateUpdate() {
    const Rig& rig = GetNode().GetInParents<RigScript>()->Shown();
    const Well* oil = FindGoal(GetLevel(), rig);
    course->GetNode().SetActive(oil);
    opening->GetNode().SetActive(false);
    if (!oil) return;
    course->Show(ToWorld(rig.Elbow().Position), ToWorld(oil->Position), false);
    // Shows the date on which this ground opens, unless the player is planning a pipe.
    if (!PipePlanner::Of(GetScene()).GetNode().IsActive()) opening->ShowAt(oil->Position);
    constexpr double Speed = 4;
    course->GetNode().SetOpacity(0.7f + 0.3f * static_cast<float>(std::sin(GetClock().RealTime * Speed)));
}

}  // namespace Gushmere::Client
