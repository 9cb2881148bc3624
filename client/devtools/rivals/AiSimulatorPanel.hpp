#pragma once
#include "client/devtools/Panels.hpp"
#include "client/devtools/rivals/AiSimulator.hpp"
#include "client/devtools/rivals/CampaignChoice.hpp"

namespace Gushmere::Client {

// Graphs of rivals' profits and depths, with one line for each upgrade profile.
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
