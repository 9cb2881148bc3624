#pragma once
#include "client/level/LevelView.hpp"
#include "client/level/ground/OpeningSign.hpp"
#include "client/level/pipes/DashedCourse.hpp"

namespace Gushmere::Client {

// From each rig that was built for a find to the oil below that, until it has a pipe: one that ends beside the oil, or
// has run through it, was dug in vain.
class FirstCourse : public LevelComponent {
public:
    GUSHMERE_MEMBERS((Engine::Child<DashedCourse>, course), (Engine::Child<OpeningSign>, opening))

    // The oil that it leads to; null for a rig that has a pipe or was built elsewhere. Recorded clips show none.
    static const Well* FindGoal(const Level& level, const Rig& rig);

    void Created() override { course->GetNode().SetActive(false); }
    void LateUpdate() override;
};

}  // namespace Gushmere::Client
