#pragma once
#include "client/level/LevelView.hpp"
#include "client/level/pipes/DashedCourse.hpp"

namespace Gushmere::Client {

// From a rig that had to be built beside a find to the oil below that: whoever digs straight down there digs in vain.
// Who has never struck any is shown the way from each rig. Until it has a pipe.
class FirstCourse : public LevelComponent {
public:
    GUSHMERE_MEMBERS((Engine::Child<DashedCourse>, course))

    static FirstCourse& Of(Engine::Scene& scene);  // the scene's layout has one, "firstCourse"
    bool IsShown() const { return course->GetNode().IsActive(); }

    void Created() override { course->GetNode().SetActive(false); }
    void LateUpdate() override;
};

}  // namespace Gushmere::Client
