/*
 * Draws a developer menu that begins a campaign from a list of prepared starts or from a year,
 * character and money chosen by hand. Both ways go through one lambda in Draw, which adds the
 * checkbox options and either starts at once or remembers the start until the loss of a save is
 * confirmed. The remaining buttons replay the last level, and change or delete what is stored,
 * with a confirmation before anything is taken away.
 */
#include <imgui/imgui.h>

#include <algorithm>

#include "client/campaign/CampaignManager.hpp"
#include "client/devtools/Panels.hpp"
#include "client/devtools/campaigns/CampaignStarter.hpp"
#include "client/level/LastLevel.hpp"

namespace Gushmere::Client {

class CampaignStarterPanel : public Panel {
public:
    Engine::Vec2 GetSize() const override { return {520, 640}; }
    void Draw() override {
        ImGui::Checkbox("With the inventions that rivals have by then", &hasInventions);
        ImGui::Checkbox("With all artefacts", &hasArtifacts);
        // The popup isn't opened in the lambda, because ImGui ties a popup's name to the current
        // ID stack. Inside the "starts" child, the name would give another ID than at the level
        // where DrawConfirmation is called. The flag carries the request out.
        bool asks = false;
        const auto begin = [&](const CampaignStart& start) {
            // Kept in a field, because the confirmation is answered in a later frame.
            chosen = start;
            chosen.HasInventions = hasInventions;
            chosen.HasArtifacts = hasArtifacts;
            // False for a start that isn't saved, so those from ChooseYear begin at once.
            asks = ReplacesCampaign(chosen);
            if (!asks) DebugStartCampaign(chosen);
        };
        if (ImGui::CollapsingHeader("Any year")) {
            if (const auto start = ChooseYear()) begin(*start);
        }
        // A width of 0 takes all that is available, and a height of -80 leaves 80 pixels below for
        // the buttons.
        if (ImGui::BeginChild("starts", {0, -80})) {
            for (const NamedCampaignStart& one : starts) {
                if (ImGui::Selectable(one.Title.c_str())) begin(one.Start);
            }
        }
        // ImGui wants EndChild even if BeginChild returned false, unlike EndCombo below.
        ImGui::EndChild();
        if (asks) ImGui::OpenPopup("replace");
        if (DrawConfirmation("replace", "A campaign of this kind is saved. It would be lost.", "Replace it")) {
            DebugStartCampaign(chosen);
        }
        ImGui::Separator();
        if (const LastLevel& last = *LastLevel::Instance(); last.CanBeWatched()) {
            if (ImGui::Button("Watch the last level")) last.PlayReplayLastLevel();
            ImGui::SameLine();
        }
        if (ImGui::Button("Grant all progress")) DebugGrantProgress();
        ImGui::SameLine();
        if (ImGui::Button("Remove progress")) ImGui::OpenPopup("remove");
        if (DrawConfirmation("remove", "All campaigns count as not won, and all areas as not seen.", "Remove")) {
            DebugRemoveProgress();
        }
        if (ImGui::Button("Delete all saves and settings")) ImGui::OpenPopup("delete");
        if (DrawConfirmation("delete", "Nothing brings them back. Start the game anew afterwards.", "Delete")) {
            DebugClearCache();
        }
    }

private:
    std::optional<CampaignStart> ChooseYear() {
        const auto choose = [](const char* title, const std::vector<std::string>& names, size_t& index) {
            if (!ImGui::BeginCombo(title, names.at(index).c_str())) return;
            for (size_t i = 0; i < names.size(); ++i) {
                if (ImGui::Selectable(names[i].c_str(), i == index)) index = i;
            }
            ImGui::EndCombo();
        };
        const size_t before = campaign;
        choose("Campaign", campaigns, campaign);
        // The index belongs to the previous campaign's characters and could lie past the end of
        // the new list, where at() throws.
        if (before != campaign) character = 0;
        const auto rules = CampaignManager::Instance()->FindCampaign(campaigns.at(campaign));
        const int lastYear = rules->GetMaxOccasions() + 1;
        year = std::min(year, lastYear);  // the newly selected campaign may be shorter
        std::vector<std::string> characters{"anybody"};
        for (const auto& tenant : rules->PossibleTenants) characters.push_back(tenant.Name);
        choose("Character", characters, character);
        ImGui::SliderInt("Year", &year, 1, lastYear);
        ImGui::InputInt("Money", &startingMoney, 5000);
        ImGui::Checkbox("With a random seed", &hasRandomSeed);
        ImGui::Checkbox("Without the first year's lessons", &skipTutorial);
        if (!ImGui::Button("Begin there without saving")) return {};
        // Year 1 means no finished years, so Occasion is 0. Area is -1 to have it derived from the
        // year.
        CampaignStart start{.Campaign = campaigns.at(campaign),
                            .Area = -1,
                            .Occasion = year - 1,
                            .Money = startingMoney,
                            .SkipsTutorial = skipTutorial,
                            .IsSaved = false};
        if (!hasRandomSeed) start.Seed = UsualSeed;
        // Entry 0 is "anybody", which leaves Character empty.
        if (character > 0) start.Character = characters.at(character);
        return start;
    }

    const std::vector<NamedCampaignStart> starts = GetCampaignStarts();
    const std::vector<std::string> campaigns = GetStartableCampaigns();
    size_t campaign = 0, character = 0;
    static constexpr uint64_t UsualSeed = 2347689;
    int year = 1, startingMoney = 20000;
    CampaignStart chosen;
    bool hasInventions = false, hasArtifacts = false, hasRandomSeed = false, skipTutorial = false;
};
DEVELOPER_PANEL(CampaignStarterPanel, "Start a campaign", PanelPlace::Menu);

}  // namespace Gushmere::Client
