#pragma once
#include "client/level/LevelView.hpp"
#include "client/level/ground/OpeningSign.hpp"
#include "client/level/pipes/DashedCourse.hpp"

namespace Gushmere::Client {

// From a rig that was built for a find to the oil below that, until it has a pipe: one that ends beside the oil, or has
// run through it, was dug in vain.
class FirstCourse : public LevelComponent {
public:
    GUSHMERE_MEMBERS((Engine::Child<DashedCourse>, course), (Engine::Child<OpeningSign>, opening))

    static bool IsShownIn(Engine::Scene& scene);  // recorded clips show none

    void Created() override { course->GetNode().SetActive(false); }
    void LateUpdate() override;
};

}  // namespace Gushmere::Client
