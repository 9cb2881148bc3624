#pragma once
#include "client/devtools/Panels.hpp"
#include "client/devtools/rivals/AiSimulator.hpp"
#include "client/devtools/rivals/CampaignChoice.hpp"

namespace Gushmere::Client {

// Graphs of what rivals earn and how deep they get, a curve for each taste in inventions.
class AiSimulatorPanel : public Panel {
public:
    AiSimulatorPanel();
    void Draw() override;
    Engine::Vec2 GetSize() const override { return {940, 600}; }

    AiSimulator Simulator;
    std::string selectedCampaignName = ChosenCampaignName;
    int numberOfGames = 1;

private:
    void DrawLegend();
    void DrawLand();
};

}  // namespace Gushmere::Client
