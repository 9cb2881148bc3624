#pragma once
#include <string>

#include "client/level/LevelView.hpp"
#include "engine/render/MeshGraphic.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

std::string FormatDay(const Level& level, int day);  // "14 May": of the year, from 0
// Of the lease, with the days that a diamond has bought.
std::string FormatLastDay(const Level& level);
// The day from which on one may build and search so deep.
std::string FormatOpeningDay(const Level& level, Fix32 depth);
bool OpensDuringLease(const Level& level, Fix32 depth);  // else nobody who is here now sees that day

// The ground that opens in the course of the year lies in the dark until then, behind a surveyor's line. It lightens
// piece by piece as the line sinks.
class ClosedGround : public LevelComponent {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::MeshGraphic>, shade), (Engine::Child<Engine::MeshGraphic>, line),
                     (Engine::Child<Engine::Node>, sign), (Engine::Child<Engine::Label>, words))

    void Created() override;
    void LateUpdate() override;

private:
    void DrawShade(float border);
    float shownBorder = 0;
};

}  // namespace Gushmere::Client
