#include <imgui/imgui.h>

#include <iterator>
#include <utility>

#include "base/Log.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/devtools/Panels.hpp"
#include "client/devtools/RecordEditor.hpp"
#include "client/devtools/level/LevelCheats.hpp"
#include "client/devtools/level/OverrideEditor.hpp"
#include "client/level/LevelScript.hpp"

namespace Gushmere::Client {

class OverridesPanel : public Panel {
public:
    Engine::Vec2 GetSize() const override { return {740, 600}; }
    void Draw() override {
        LevelScript* level = FindOpenLevel();
        if (!level) return;
        ConfigOverrides& overrides = SceneSwitcher::Instance()->configOverrides;
        OverrideEditor editor(overrides, *level->level);
        if (!level->TakesOverrides()) {
            ImGui::TextWrapped("Overrides only apply to single deep levels, so not to this one.");
        } else {
            if (!std::exchange(hasUsualRows, true)) editor.AddUsualRows();
            ImGui::TextWrapped(
                level->HasOverrides
                    ? "This level has changed rules, so it isn't saved. Further changes take effect after a restart."
                    : "Changes take effect after a restart. If they change the level's rules, it isn't saved.");
            if (ImGui::Button("Restart")) level->ResetScene();
            ImGui::SameLine();
        }
        DrawFileButtons(overrides);
        if (!trouble.empty()) ImGui::TextWrapped("%s", trouble.c_str());
        if (!ImGui::BeginTabBar("kinds")) return;
        for (size_t kind = 0; kind < std::size(ConfigOverrides::TypeNames); ++kind) {
            if (!ImGui::BeginTabItem(ConfigOverrides::TypeNames[kind].data())) continue;
            if (ConfigOverrides::TypeNames[kind].starts_with("LevelGen"))
                ImGui::TextWrapped("Deep levels don't use this record, so these changes have no effect.");
            DrawRows(editor.GetRows(kind));
            DrawOffers(editor, kind);
            ImGui::EndTabItem();
        }
        ImGui::EndTabBar();
    }

private:
    static void DrawRows(ConfigOverrides::Overrides& rows) {
        const float height = ImGui::GetContentRegionAvail().y / 2;
        if (!ImGui::BeginTable("rows", 3, ImGuiTableFlags_RowBg | ImGuiTableFlags_ScrollY, {0, height})) return;
        ImGui::TableSetupColumn("name", ImGuiTableColumnFlags_WidthStretch, 3);
        ImGui::TableSetupColumn("value", ImGuiTableColumnFlags_WidthStretch, 2);
        ImGui::TableSetupColumn("remove", ImGuiTableColumnFlags_WidthFixed);
        for (auto row = rows.begin(); row != rows.end();) {
            BeginFieldRow(row->first.c_str());
            std::visit([](auto& value) { EditValue("value", value); }, row->second);
            ImGui::TableNextColumn();
            const bool isRemoved = ImGui::Button("Remove");
            ImGui::PopID();
            row = isRemoved ? rows.erase(row) : std::next(row);
        }
        ImGui::EndTable();
    }

    void DrawOffers(OverrideEditor& editor, size_t kind) {
        SearchField("Another rule: type a part of its name", search);
        if (ImGui::BeginChild("offers")) {
            for (const OverrideEditor::Offer& offer : editor.GetOffers(kind, search)) {
                if (ImGui::Selectable(offer.Text.c_str())) editor.Add(kind, offer);
            }
        }
        ImGui::EndChild();
    }

    void DrawFileButtons(ConfigOverrides& overrides) {
        if (ImGui::Button("Save")) ImGui::OpenPopup("save");
        ImGui::SameLine();
        if (ImGui::Button("Load")) ImGui::OpenPopup("load");
        const std::string path = ConfigOverrides::GetSaveFilePath().string();
        const std::string saves =
            "Are you sure you want to save config overrides?\nThis will overwrite older saved overrides!\n\nThe saved "
            "file can be found at " +
            path;
        if (DrawConfirmation("save", saves, "Save")) Try([&] { overrides.Save(); });
        if (DrawConfirmation(
                "load",
                "Are you sure you want to load config overrides?\nThis will overwrite all current changes you "
                "have!",
                "Load")) {
            Try([&] {
                overrides = ConfigOverrides::Load();
                hasUsualRows = false;
            });
        }
    }

    template <class Work>
    void Try(Work&& work) {
        trouble.clear();
        try {
            work();
        } catch (const std::exception& error) {
            trouble = std::string("That didn't work: ") + error.what();
            Base::Log("OverridesPanel").Error("{}", trouble);
        }
    }

    std::string search, trouble;
    bool hasUsualRows = false;  // whether the list already contains the rows that are shown by default
};
DEVELOPER_PANEL(OverridesPanel, "Rule overrides", PanelPlace::Level);

}  // namespace Gushmere::Client
