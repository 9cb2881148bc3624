#include <imgui/imgui.h>

#include "client/devtools/Panels.hpp"
#include "client/devtools/campaigns/CampaignStarter.hpp"

namespace Gushmere::Client {

class CampaignStarterPanel : public Panel {
public:
    Engine::Vec2 GetSize() const override { return {460, 560}; }
    void Draw() override {
        ImGui::Checkbox("With the inventions that rivals have by then", &hasInventions);
        bool asks = false;
        if (ImGui::BeginChild("starts", {0, -80})) {
            for (const NamedCampaignStart& one : starts) {
                if (!ImGui::Selectable(one.Title.c_str())) continue;
                chosen = one.Start;
                chosen.HasInventions = hasInventions;
                asks = ReplacesCampaign(chosen);
                if (!asks) DebugStartCampaign(chosen);
            }
        }
        ImGui::EndChild();
        if (asks) ImGui::OpenPopup("replace");
        if (IsAgreed("replace", "A campaign of this kind is saved. It would be lost.", "Replace it")) {
            DebugStartCampaign(chosen);
        }
        ImGui::Separator();
        if (ImGui::Button("Grant all progress")) DebugGrantProgress();
        ImGui::SameLine();
        if (ImGui::Button("Remove progress")) ImGui::OpenPopup("remove");
        if (IsAgreed("remove", "All campaigns count as not won, and all areas as not seen.", "Remove")) {
            DebugRemoveProgress();
        }
        if (ImGui::Button("Delete all saves and settings")) ImGui::OpenPopup("delete");
        if (IsAgreed("delete", "Nothing brings them back. Start the game anew afterwards.", "Delete")) {
            DebugClearCache();
        }
    }

private:
    const std::vector<NamedCampaignStart> starts = GetCampaignStarts();
    CampaignStart chosen;
    bool hasInventions = false;
};
DEVELOPER_PANEL(CampaignStarterPanel, "Start a campaign", PanelPlace::Menu);

}  // namespace Gushmere::Client
