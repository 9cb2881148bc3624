#include <fmt/format.h>
#include <imgui/imgui.h>

#include "client/devtools/Panels.hpp"
#include "client/devtools/level/LevelCheats.hpp"
#include "client/foundation/running/Settings.hpp"
#include "client/foundation/start/DisplaySettings.hpp"
#include "client/level/LevelScript.hpp"

namespace Gushmere::Client {

class LevelCheatsPanel : public Panel {
public:
    Engine::Vec2 GetSize() const override { return {460, 500}; }
    void Draw() override {
        if (LevelScript* level = FindOpenLevel()) {
            DrawLevel(*level);
            ImGui::Separator();
        } else if (LevelCheats::IsInOwnTown()) {
            if (DrawMoney()) cheats.AddMoneyInTown();
            ImGui::Separator();
        }
        if (ImGui::Button(fmt::format("Toggle FPS (Current={})", DisplaySettings::GetFrameRate()).c_str())) {
            LevelCheats::ToggleFrameRate();
        }
        DrawSwitch("Show the FPS counter", "displayFPSCounter", false);
        DrawSwitch("A closer look through scanners", "Settings.ScannerScope", true);
        DrawSwitch("A closer look through moles", "ShowMoleScopeView", true);
        if (ImGui::CollapsingHeader("Build information")) {
            if (information.empty()) information = GetBuildInformation();
            ImGui::TextWrapped("%s", information.c_str());
        } else {
            information.clear();
        }
    }

private:
    // True when it is wanted.
    bool DrawMoney() {
        const bool isWanted = ImGui::Button(fmt::format("Add ${}###money", cheats.moneyToAdd).c_str());
        ImGui::SameLine();
        if (ImGui::Button(" - ")) cheats.moneyToAdd -= LevelCheats::moneyAddedPerStep;
        ImGui::SameLine();
        if (ImGui::Button(" + ")) cheats.moneyToAdd += LevelCheats::moneyAddedPerStep;
        return isWanted;
    }
    void DrawLevel(LevelScript& level) {
        const std::string refusal = LevelCheats::GetRefusal(level);
        if (!refusal.empty()) ImGui::TextWrapped("%s", refusal.c_str());
        ImGui::BeginDisabled(!refusal.empty());
        if (DrawMoney()) cheats.AddMoney(level);
        if (ImGui::Button(LevelCheats::IsFogShown(level) ? "Turn Fog Off###fog" : "Turn Fog On###fog")) {
            LevelCheats::ToggleFog(level);
        }
        ImGui::SameLine();
        if (ImGui::Button("Show the ground to its end")) LevelCheats::ToggleGroundHeight(level);
        if (ImGui::Button("Restart")) level.ResetScene();
        ImGui::EndDisabled();
    }
    static void DrawSwitch(const char* title, const char* setting, bool usual) {
        bool isOn = GetBool(setting, usual);
        if (ImGui::Checkbox(title, &isOn)) SetBool(setting, isOn);
    }

    LevelCheats cheats;
    std::string information;
};
DEVELOPER_PANEL(LevelCheatsPanel, "Cheats", PanelPlace::Everywhere);

}  // namespace Gushmere::Client
