#include <imgui/imgui.h>

#include "client/devtools/Panels.hpp"
#include "client/devtools/campaigns/CampaignStarter.hpp"

namespace Gushmere::Client {

class CampaignStarterPanel : public Panel {
public:
    Engine::Vec2 GetSize() const override { return {460, 560}; }
    void Draw() override {
        ImGui::TextWrapped("Begins in the middle. The saved campaign of its kind makes way.");
        if (ImGui::BeginChild("starts", {0, -80})) {
            for (const NamedCampaignStart& one : starts) {
                if (ImGui::Selectable(one.Title.c_str())) DebugStartCampaign(one.Start);
            }
        }
        ImGui::EndChild();
        ImGui::Separator();
        if (ImGui::Button("Grant all progress")) DebugGrantProgress();
        ImGui::SameLine();
        if (ImGui::Button("Remove progress")) DebugRemoveProgress();
        if (ImGui::Button("Delete all saves and settings")) ImGui::OpenPopup("sure");
        if (!ImGui::BeginPopup("sure")) return;
        ImGui::TextUnformatted("Nothing brings them back. Start the game anew afterwards.");
        if (ImGui::Button("Delete")) {
            DebugClearCache();
            ImGui::CloseCurrentPopup();
        }
        ImGui::EndPopup();
    }

private:
    const std::vector<NamedCampaignStart> starts = GetCampaignStarts();
};
DEVELOPER_PANEL(CampaignStarterPanel, "Start a campaign", PanelPlace::Menu);

}  // namespace Gushmere::Client
