#pragma once
#include "client/level/LevelView.hpp"
#include "client/level/ground/OpeningSign.hpp"
#include "client/level/pipes/DashedCourse.hpp"

namespace Gushmere::Client {

// Shows a dashed line from each rig without a pipe to the oil for which it was built. Without this line, new players
// often drill past the oil or right through it.
class FirstCourse : public LevelComponent {
public:
    GUSHMERE_MEMBERS((Engine::Child<DashedCourse>, course), (Engine::Child<OpeningSign>, opening))

    // Returns the oil to which a dashed line leads from a new rig. Returns null if there is no line, because the rig
    // has a pipe, wasn't built for discovered oil, or belongs to a recording.
    static const Well* FindGoal(const Level& level, const Rig& rig);

    void Created() override { course->GetNode().SetActive(false); }
    void LateUpdate() override;
};

}  // namespace Gushmere::Client
