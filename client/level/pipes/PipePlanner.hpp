#pragma once
#include "client/level/LevelView.hpp"
#include "client/level/NoMoneyBar.hpp"
#include "client/level/RequireInScene.hpp"
#include "client/level/pipes/DashedCourse.hpp"
#include "client/level/pipes/PipePlan.hpp"
#include "engine/render/MeshGraphic.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// Shows the pipe that the player is dragging: its course, the well that it reaches or misses, and its price or the
// reason why it can't be built. There is one in each level.
class PipePlanner : public LevelComponent {
public:
    GUSHMERE_MEMBERS((Engine::Child<DashedCourse>, course), (Engine::Child<Engine::Node>, end),
                     (Engine::Child<Engine::MeshGraphic>, well), (Engine::Child<Engine::Node>, words),
                     (Engine::Child<Engine::Label>, price), (Engine::Child<Engine::Label>, extraCost),
                     (Engine::Child<Engine::Label>, savedCost), (Engine::Child<Engine::Label>, note),
                     (Engine::Child<NoMoneyBar>, noMoneyBar))

    // The component "plannedPipe" in the scene's layout.
    static PipePlanner& Of(Engine::Scene& scene) { return RequireInScene<PipePlanner>(scene, "plannedPipe"); }

    void Created() override { Hide(); }
    void Show(const PipePlan& plan, const Elbow& from);
    std::string GetWords() const;                 // returns the price and, if there is one, the note below it
    bool IsRefused() const { return isRefused; }  // whether the pipe can't be built here or is too expensive
    void Hide() { GetNode().SetActive(false); }

private:
    void MarkWell(const PipePlan& plan);
    const char* DescribePipeEnds(const PipePlan& plan);
    bool isRefused = false;
    bool hasExplainedPipeEnds = false;  // whether pipe ends have already been explained on this land
};

}  // namespace Gushmere::Client
