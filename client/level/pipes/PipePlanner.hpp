#pragma once
#include "client/level/LevelView.hpp"
#include "client/level/NoMoneyBar.hpp"
#include "client/level/pipes/DashedCourse.hpp"
#include "client/level/pipes/PipePlan.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// What the player sees while dragging a pipe: its course, its price or the reason against it. One for the whole level.
class PipePlanner : public LevelComponent {
public:
#define PIPE_PLANNER_FIELDS(F)                     \
    F(Engine::Child<DashedCourse>, course, {})     \
    F(Engine::Child<Engine::Node>, end, {})        \
    F(Engine::Child<Engine::Node>, words, {})      \
    F(Engine::Child<Engine::Label>, price, {})     \
    F(Engine::Child<Engine::Label>, extraCost, {}) \
    F(Engine::Child<Engine::Label>, savedCost, {}) \
    F(Engine::Child<Engine::Label>, note, {})      \
    F(Engine::Child<NoMoneyBar>, noMoneyBar, {})
    GUSHMERE_FIELDS(PIPE_PLANNER_FIELDS)
#undef PIPE_PLANNER_FIELDS

    static PipePlanner& Of(Engine::Scene& scene);  // the scene's layout has one, "plannedPipe"

    void Created() override { Hide(); }
    void Show(const PipePlan& plan, const Elbow& from);
    std::string GetWords() const;  // in one line, and one for a note
    void Hide() { GetNode().SetActive(false); }
};

}  // namespace Gushmere::Client
