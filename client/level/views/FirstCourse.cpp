#include "client/level/views/FirstCourse.hpp"

#include <cmath>

#include "client/level/Finds.hpp"
#include "client/level/pipes/PipePlanner.hpp"
#include "client/level/views/RigScript.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(FirstCourse);

const Well* FirstCourse::FindGoal(const LevelScript& script, const Rig& rig) {
    if (!script.IsGuided || script.level->Data().Done || !GetConnectedPipes(rig.Elbow()).empty()) return nullptr;
    const auto find = GetFindOfRig(*script.level, rig);
    return find ? find->Oil : nullptr;
}

void FirstCourse::LateUpdate() {
    const Rig& rig = GetNode().GetInParents<RigScript>()->Shown();
    const Well* oil = FindGoal(GetLevelScript(), rig);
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
