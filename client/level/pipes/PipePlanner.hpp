#pragma once
#include "client/level/LevelView.hpp"
#include "client/level/NoMoneyBar.hpp"
#include "client/level/pipes/DashedCourse.hpp"
#include "client/level/pipes/PipePlan.hpp"
#include "engine/render/MeshGraphic.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// What the player sees while dragging a pipe: its course, the well that it reaches or misses, its price or the reason
// against it. One for the whole level.
class PipePlanner : public LevelComponent {
public:
    GUSHMERE_MEMBERS((Engine::Child<DashedCourse>, course), (Engine::Child<Engine::Node>, end),
                     (Engine::Child<Engine::MeshGraphic>, well), (Engine::Child<Engine::Node>, words),
                     (Engine::Child<Engine::Label>, price), (Engine::Child<Engine::Label>, extraCost),
                     (Engine::Child<Engine::Label>, savedCost), (Engine::Child<Engine::Label>, note),
                     (Engine::Child<NoMoneyBar>, noMoneyBar))

    static PipePlanner& Of(Engine::Scene& scene);  // the scene's layout has one, "plannedPipe"

    void Created() override { Hide(); }
    void Show(const PipePlan& plan, const Elbow& from);
    std::string GetWords() const;  // in one line, and one for a note
    void Hide() { GetNode().SetActive(false); }

private:
    void MarkWell(const PipePlan& plan);
    const char* TellOfEnds(const PipePlan& plan);
    bool isTelling = false;  // on this land
};

}  // namespace Gushmere::Client
