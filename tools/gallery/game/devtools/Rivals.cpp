/*
 * Opens the panels for computer rivals over the menu, one after another, and gives them some
 * content before their pictures. OpenPanel closes the previous panel, so a reference to a panel
 * mustn't be used after the next one opens.
 */
#include "client/devtools/rivals/AiSimulatorPanel.hpp"
#include "client/devtools/rivals/RivalEditorPanels.hpp"
#include "client/foundation/running/SceneNames.hpp"
#include "tools/gallery/game/devtools/Panels.hpp"
#include "tools/gallery/game/menus/FakeServer.hpp"

using namespace Gushmere::Client;

PICTURES(developer_rivals) {
    Gallery::FakeServer::Open(stage.App, {});
    stage.App.OpenScene(SceneNames::MenuSceneName);
    stage.Hand.Wait(1.6f);
    {
        // The block keeps `panel` from being used after the next OpenPanel.
        auto& panel = Gallery::OpenPanel<AiSimulatorPanel>(stage, "Rivals: simulator");
        panel.Simulator = AiSimulator(7);
        // The loop below runs the simulation to its end, so the picture shows finished results
        // however fast the machine is.
        panel.Simulator.Simulate("underground", 200);
        while (panel.Simulator.IsRunning()) panel.Simulator.RunCampaigns(1000);
        stage.Hand.Step(2);
        stage.Save("simulator");
    }
    auto& levels = Gallery::OpenPanel<AiLevelConfigPanel>(stage, "Rivals: levels");
    levels.Menu.currentData.OilFoundFactorMin = Gushmere::Fix32(0.5);
    stage.Hand.Step(2);
    stage.Save("levels");
    auto& inventions = Gallery::OpenPanel<AiUpgradeModifierPanel>(stage, "Rivals: inventions");
    // Needs at least one entry in currentData, since front() of an empty container is undefined.
    AiUpgradeModifierOverrideMenu::AddModifier(inventions.Menu.currentData.front());
    stage.Hand.Step(2);
    stage.Save("inventions");
    auto& profiles = Gallery::OpenPanel<AiUpgradeProfilePanel>(stage, "Rivals: profiles");
    stage.Save("profiles");
    // The list is saved before this selection and the selected profile after it.
    profiles.Menu.SelectProfile(0);
    stage.Hand.Step(2);
    stage.Save("profile");
}
