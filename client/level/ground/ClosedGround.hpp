#pragma once
#include <string>

#include "client/level/LevelView.hpp"
#include "engine/render/MeshGraphic.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// Returns a date such as "14 May"; `day` is counted from the start of the year.
std::string FormatDay(const Level& level, int day);
// Returns the last day of the lease, including extra days.
std::string FormatLastDay(const Level& level);
// Returns the first day on which the player can build and explore at this depth.
std::string FormatOpeningDay(const Level& level, Fix32 depth);
// Returns whether the ground at this depth opens before the lease ends.
bool OpensDuringLease(const Level& level, Fix32 depth);

// Darkens the ground that isn't accessible yet, below a dashed line that sinks in the course of the year.
class ClosedGround : public LevelComponent {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::MeshGraphic>, shade), (Engine::Child<Engine::MeshGraphic>, line),
                     (Engine::Child<Engine::Node>, sign), (Engine::Child<Engine::Label>, words))

    void Created() override;
    void LateUpdate() override;
    Engine::Rect GetSignArea() const;  // the sign's area in the world; empty if it is hidden

private:
    void DrawShade(float border);
    float shownBorder = 0;
};

}  // namespace Gushmere::Client
