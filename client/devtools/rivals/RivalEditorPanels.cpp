/*
 * Draws the three editor windows and turns clicks into calls on their Menu, which holds the data
 * being edited. Each Draw begins with DrawFile, the shared row for campaign, save and delete, and
 * then shows currentData. Edits go straight into currentData and reach the disk only through Save.
 * Lists can shrink while they are being drawn, so the loops that offer removal adjust their own
 * index.
 */
#include "client/devtools/rivals/RivalEditorPanels.hpp"

#include <imgui/imgui.h>

#include "client/devtools/RecordEditor.hpp"

namespace Gushmere::Client {

// The first line of each editor: the campaign, and the buttons to save and discard changes.
template <class Menu>
static void DrawFile(Menu& menu) {
    // A copy, because ChooseCampaign overwrites its argument, while configName has to match the
    // loaded data.
    std::string campaign = menu.configName;
    // Another campaign replaces the whole menu, along with its unsaved edits. The new menu is
    // built before the assignment, so if its Load throws, the old one stays as it was.
    if (ChooseCampaign(campaign)) menu = Menu(campaign);
    ImGui::SameLine();
    if (ImGui::Button("Save")) menu.Save();
    if (ImGui::IsItemHovered()) {
        ImGui::SetTooltip("For campaigns begun from now on, in\n%s", menu.GetPath().string().c_str());
    }
    ImGui::SameLine();
    ImGui::BeginDisabled(!menu.IsOverridden());
    // Resolved for the concrete menu type, so the inventions editor runs its own DeleteOverride,
    // which clears OldNames as well.
    if (ImGui::Button("Delete file")) menu.DeleteOverride();
    ImGui::EndDisabled();
    ImGui::SameLine();
    ImGui::TextDisabled(menu.IsOverridden() ? "a file holds" : "packaged rules hold");
    if (!menu.Problem.empty()) ImGui::TextWrapped("%s", menu.Problem.c_str());
}

DEVELOPER_PANEL(AiLevelConfigPanel, "Rivals: levels", PanelPlace::Menu);
DEVELOPER_PANEL(AiUpgradeModifierPanel, "Rivals: inventions", PanelPlace::Menu);
DEVELOPER_PANEL(AiUpgradeProfilePanel, "Rivals: profiles", PanelPlace::Menu);

void AiLevelConfigPanel::Draw() {
    DrawFile(Menu);
    SearchField("Search", search);
    EditRecord(Menu.currentData, Menu.Packaged, search);
}

// ---- The effects of upgrades on rivals

void AiUpgradeModifierPanel::Draw() {
    DrawFile(Menu);
    SearchField("Invention", Filter);
    ImGui::BeginChild("upgrades");
    for (auto& upgrade : Menu.currentData) {
        if (AiUpgradeModifierOverrideMenu::IsShown(upgrade, Filter)) DrawUpgrade(upgrade);
    }
    // Dear ImGui requires EndChild even if BeginChild returned false, which is why that result
    // isn't checked.
    ImGui::EndChild();
}

void AiUpgradeModifierPanel::DrawUpgrade(AiUpgradeModifierOverrideMenu::Upgrade& upgrade) {
    ImGui::PushID(upgrade.Name.c_str());
    ImGui::Separator();
    ImGui::AlignTextToFramePadding();
    ImGui::TextUnformatted(upgrade.Name.c_str());
    ImGui::SameLine(ImGui::GetWindowWidth() - 130);
    if (ImGui::SmallButton("Add")) Menu.AddModifier(upgrade);
    ImGui::SameLine();
    if (ImGui::SmallButton("Reset")) Menu.Reset(upgrade);
    if (ImGui::BeginTable("modifiers", 5, ImGuiTableFlags_SizingStretchProp)) {
        for (const float width : {5.0f, 1.7f, 2.0f, 1.7f, 0.6f}) {
            ImGui::TableSetupColumn("", ImGuiTableColumnFlags_WidthStretch, width);
        }
        auto& modifiers = upgrade.AIConfigModifiers;
        // Runs parallel to modifiers: entry i is the name that modifier i had when first shown. It
        // is fetched after the Reset button, which erases the entry. The loop below adds what is
        // missing, so a modifier that was just added gets an empty old name.
        auto& oldNames = Menu.OldNames[upgrade.Name];
        while (oldNames.size() < modifiers.size()) oldNames.push_back(modifiers[oldNames.size()].Name);
        for (size_t i = 0; i < modifiers.size(); ++i) {
            ImGui::PushID(static_cast<int>(i));
            const bool stays = DrawModifier(upgrade, modifiers[i], oldNames[i]);
            ImGui::PopID();
            if (stays) continue;
            // Both lists lose the same position, or later modifiers would be paired with their
            // neighbours' old names.
            oldNames.erase(oldNames.begin() + static_cast<std::ptrdiff_t>(i));
            // Stepping back makes the loop visit the modifier that moved up. At i = 0 the index
            // wraps to the largest size_t, and ++i brings it back to 0.
            modifiers.erase(modifiers.begin() + static_cast<std::ptrdiff_t>(i--));
        }
        ImGui::EndTable();
    }
    ImGui::PopID();
}

bool AiUpgradeModifierPanel::DrawModifier(const AiUpgradeModifierOverrideMenu::Upgrade& upgrade,
                                          SerializableModifier& modifier, const std::string& oldName) {
    ImGui::TableNextColumn();
    ImGui::SetNextItemWidth(-1);
    if (ImGui::BeginCombo("##field", modifier.Name.empty() ? "choose what it changes" : modifier.Name.c_str())) {
        for (const std::string& name : AiUpgradeModifierOverrideMenu::GetPossibleConfigNames()) {
            if (ImGui::Selectable(name.c_str(), name == modifier.Name)) modifier.Name = name;
        }
        ImGui::EndCombo();
    }
    ImGui::TableNextColumn();
    ImGui::TextDisabled("%s", modifier.Type.c_str());
    ImGui::TableNextColumn();
    EditValue("value", modifier.Value);
    ImGui::TableNextColumn();
    // Searches by the old name, not the current one, so that after another field was chosen the
    // button still restores the original field and value.
    const SerializableModifier* packaged = Menu.FindPackaged(upgrade, oldName);
    const std::string old = ToFieldText(packaged ? packaged->Value : Fix32::Zero());
    // While disabled, the button can't return true, so a null packaged is never dereferenced
    // below.
    ImGui::BeginDisabled(!packaged);
    if (ImGui::Button((old + "##packaged").c_str())) {
        modifier.Value = packaged->Value;
        modifier.Name = oldName;
    }
    ImGui::EndDisabled();
    ImGui::TableNextColumn();
    // False once the button is pressed. The caller then erases the modifier, after this row has
    // been drawn completely.
    return !ImGui::Button("x");
}

// ---- The upgrades that rivals buy

void AiUpgradeProfilePanel::Draw() {
    DrawFile(Menu);
    if (auto* profile = Menu.GetSelected()) {
        DrawProfile(*profile);
    } else {
        DrawSelection();
    }
}

void AiUpgradeProfilePanel::DrawSelection() {
    for (int i = 0; i < static_cast<int>(Menu.currentData.size()); ++i) {
        // Identifies rows by index, since profiles may have equal names and every row has an "x"
        // button.
        ImGui::PushID(i);
        if (ImGui::Button(Menu.currentData[static_cast<size_t>(i)].Name.c_str(), {220, 0})) Menu.SelectProfile(i);
        ImGui::SameLine();
        // Passes the current index and then steps back, so that the next pass shows the profile
        // that moved into this place.
        if (ImGui::Button("x")) Menu.RemoveProfile(i--);
        ImGui::PopID();
    }
    ImGui::Separator();
    ImGui::BeginChild("name", {220, ImGui::GetFrameHeight()});
    SearchField("Name", newName);
    ImGui::EndChild();
    ImGui::SameLine();
    ImGui::BeginDisabled(newName.empty());
    if (ImGui::Button("New profile")) {
        Menu.AddNewProfile(newName);
        newName.clear();
    }
    ImGui::EndDisabled();
}

void AiUpgradeProfilePanel::DrawProfile(AiUpgradeProfileOverrideMenu::Profile& profile) {
    // Only resets the index. The profile itself stays in place, so the reference remains valid for
    // the rest of this call, and the list appears at the next Draw.
    if (ImGui::Button("< Profiles")) Menu.BackToProfileSelection();
    ImGui::SameLine();
    ImGui::TextUnformatted(profile.Name.c_str());
    ImGui::TextDisabled("The highest is bought first, what lies below -98 never.");
    // EndTable may only be called if BeginTable returned true, hence the early return.
    if (!ImGui::BeginTable("priorities", 2, ImGuiTableFlags_RowBg | ImGuiTableFlags_ScrollY)) return;
    for (auto& [name, priority] : profile.Upgrades) {
        ImGui::PushID(name.c_str());
        ImGui::TableNextColumn();
        ImGui::AlignTextToFramePadding();
        ImGui::TextUnformatted(name.c_str());
        ImGui::TableNextColumn();
        EditValue("priority", priority);
        ImGui::PopID();
    }
    ImGui::EndTable();
}

}  // namespace Gushmere::Client
