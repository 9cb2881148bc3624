#pragma once
#include "client/level/LevelView.hpp"
#include "client/level/ground/OpeningSign.hpp"
#include "client/level/pipes/DashedCourse.hpp"

namespace Gushmere::Client {

// Shows a dashed line from each rig without a pipe to the oil for which it was built. Only guided lands have it, where
// new players find their first oil.
class FirstCourse : public LevelComponent {
public:
    GUSHMERE_MEMBERS((Engine::Child<DashedCourse>, course), (Engine::Child<OpeningSign>, opening))

    // Returns the oil to which a dashed line leads from a new rig. Returns null if there is no line, because the land
    // isn't guided, or because the rig has a pipe or wasn't built for discovered oil.
    static const Well* FindGoal(const LevelScript& script, const Rig& rig);

    void Created() override { course->GetNode().SetActive(false); }
    void LateUpdate() override;
};

}  // namespace Gushmere::Client
