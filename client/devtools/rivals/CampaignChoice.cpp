/*
 * Draws the combo box with which a panel switches campaigns, writing the pick both to the caller's
 * name and to ChosenCampaignName, from which the next panel starts.
 */
#include "client/devtools/rivals/CampaignChoice.hpp"

#include <imgui/imgui.h>

#include "client/campaign/CampaignManager.hpp"

namespace Gushmere::Client {

bool ChooseCampaign(std::string& name) {
    bool isChanged = false;
    ImGui::SetNextItemWidth(200);
    if (!ImGui::BeginCombo("##campaign", name.c_str(), ImGuiComboFlags_HeightLargest)) return false;
    for (const auto& campaign : CampaignManager::Instance()->Campaigns) {
        if (!ImGui::Selectable(campaign->Name.c_str(), campaign->Name == name)) continue;
        // Compared before name is overwritten below, so picking the current campaign again returns
        // false.
        isChanged = campaign->Name != name;
        ChosenCampaignName = name = campaign->Name;
    }
    ImGui::EndCombo();
    return isChanged;
}

}  // namespace Gushmere::Client
