#include <fmt/format.h>
#include <imgui/imgui.h>

#include "client/devtools/Panels.hpp"
#include "client/devtools/campaigns/TownCheats.hpp"
#include "client/devtools/level/LevelCheats.hpp"
#include "client/foundation/running/InputManager.hpp"
#include "client/foundation/running/Settings.hpp"
#include "client/foundation/start/DisplaySettings.hpp"
#include "client/foundation/texts/Money.hpp"
#include "client/level/LevelScript.hpp"
#include "client/level/ground/GroundPanels.hpp"

namespace Gushmere::Client {

class LevelCheatsPanel : public Panel {
public:
    Engine::Vec2 GetSize() const override { return {460, 500}; }
    void Draw() override {
        if (LevelScript* level = FindOpenLevel()) {
            DrawLevel(*level);
            ImGui::Separator();
        } else if (TownCheats::IsInTown()) {
            DrawTown();
            ImGui::Separator();
        }
        if (ImGui::Button(fmt::format("Toggle FPS (Current={})", DisplaySettings::GetFrameRate()).c_str())) {
            LevelCheats::ToggleFrameRate();
        }
        DrawSwitch("Show the FPS counter", Settings::ShowFrameRate);
        DrawSwitch("A closer look through scanners", Settings::ScannerScope);
        DrawSwitch("A closer look through moles", Settings::MoleScope);
        if (ImGui::CollapsingHeader("Build information")) {
            if (information.empty()) information = GetBuildInformation();
            ImGui::TextWrapped("%s", information.c_str());
        } else {
            information.clear();
        }
    }

private:
    // Draws the button that adds money, and the buttons that change the amount. Returns true if the first one was
    // clicked.
    bool DrawMoney() {
        const bool isWanted = ImGui::Button(fmt::format("Add ${}###money", cheats.moneyToAdd).c_str());
        ImGui::SameLine();
        if (ImGui::Button(" - ")) cheats.moneyToAdd -= LevelCheats::moneyAddedPerStep;
        ImGui::SameLine();
        if (ImGui::Button(" + ")) cheats.moneyToAdd += LevelCheats::moneyAddedPerStep;
        return isWanted;
    }
    void DrawTown() {
        const std::string refusal = TownCheats::GetRefusal();
        if (!refusal.empty()) ImGui::TextWrapped("%s", refusal.c_str());
        ImGui::BeginDisabled(!refusal.empty());
        if (!TownCheats::IsOnline() && DrawMoney()) cheats.AddMoneyInTown();
        ImGui::Text("%s to", FormatMoney(TownCheats::Gift).c_str());
        const auto offer = [](const char* title, void (*cheat)()) {
            ImGui::SameLine();
            if (ImGui::Button(title)) cheat();
        };
        offer("everybody", TownCheats::CheatMoney);
        offer("the player", TownCheats::CheatPlayerMoney);
        offer("rivals", TownCheats::CheatAIMoney);
        if (TownCheats::IsOnline()) {
            ImGui::TextUnformatted("What rivals have shows once everybody has played the year.");
        } else {
            ImGui::Text("Finds:");
            offer("a diamond for everybody", TownCheats::CheatDiamond);
            offer("all artefacts", TownCheats::CheatArtifacts);
        }
        ImGui::Text("Skip:");
        offer("the auctions", TownCheats::DebugSkipAuctions);
        offer("the level", TownCheats::DebugSkipLevel);
        if (ImGui::Button("Show the oil of all land on the map")) LevelCheats::ShowAllOil();
        ImGui::EndDisabled();
    }
    void DrawLevel(LevelScript& level) {
        const std::string refusal = LevelCheats::GetRefusal(level);
        if (!refusal.empty()) ImGui::TextWrapped("%s", refusal.c_str());
        ImGui::BeginDisabled(!refusal.empty());
        if (DrawMoney()) cheats.AddMoney(level);
        if (ImGui::Button(Fog::Of(level.GetScene()).IsShown ? "Turn Fog Off###fog" : "Turn Fog On###fog")) {
            LevelCheats::ToggleFog(level);
        }
        ImGui::SameLine();
        const bool isGroundWanted = ImGui::Button("Show the ground to its end (G)");
        if (isGroundWanted || InputManager::Instance()->CheatGroundLevel.WasPressed) {
            LevelCheats::ToggleGroundHeight(level);
        }
        if (ImGui::Button("Restart")) level.ResetScene();
        ImGui::EndDisabled();
    }
    static void DrawSwitch(const char* title, const Switch& setting) {
        bool isOn = setting.IsOn();
        if (ImGui::Checkbox(title, &isOn)) setting.Set(isOn);
    }

    LevelCheats cheats;
    std::string information;
};
DEVELOPER_PANEL(LevelCheatsPanel, "Cheats", PanelPlace::Everywhere);

}  // namespace Gushmere::Client
