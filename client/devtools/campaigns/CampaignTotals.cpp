/*
 * Turns a campaign's accumulated level statistics into lines of text and shows them in a panel.
 * While the display is switched on, the panel fetches the current campaign on each draw and passes
 * its totals to GetCampaignTotals, which writes them in a fixed order through one generic lambda.
 */
#include "client/devtools/campaigns/CampaignTotals.hpp"

#include <fmt/format.h>
#include <imgui/imgui.h>

#include <string_view>

#include "client/campaign/CampaignManager.hpp"
#include "client/devtools/Panels.hpp"
#include "core/level/LevelStats.hpp"

namespace Gushmere::Client {

std::vector<std::string> GetCampaignTotals(const LevelStats& total, bool sellsPetrol) {
    std::vector<std::string> lines;
    const auto add = [&](const char* name, const auto& value) {
        // Single values have ToString and make one line. Anything else is treated as a list: a
        // line with the name, then one per entry, so two entries make three lines. An empty list
        // is left out.
        if constexpr (requires { value.ToString(); }) {
            lines.push_back(fmt::format("{}: {}", name, value.ToString()));
        } else if (!value.empty()) {
            lines.push_back(name);
            for (const Fix64 one : value) lines.push_back(fmt::format("{}", one.Float()));
        }
    };
    add("Debt", total.Debt);
    add("Interest", total.Interest);
    add("SpillageFine", total.SpillageFine);
    LevelBonuses::Fields(total, add);
    // This list sets the choice and the order of the expenses. The fields are visited once per
    // name, and a name without a matching field adds nothing.
    for (const std::string_view expense :
         {"SpentOnRig", "SpentOnDrillUpgrade", "SpentOnSpeedUpgrade", "SpentOnSilo", "SpentOnSiloUpgrade",
          "SpentOnSuperSilo", "SpentOnDowser", "SpentOnMole", "SpentOnScanner", "SpentOnPipe", "SpentOnElbowClose",
          "SpentOnWagon", "SpentOnWagonUpgrade"}) {
        LevelExpenses::Fields(total, [&](const char* name, const auto& spent) {
            if (name == expense) add(name, spent);
        });
    }
    add(sellsPetrol ? "EarnedFromOilCompany" : "EarnedFromCompany", total.EarnedFromOilCompany);
    if (sellsPetrol) add("EarnedFromPetrolCompany", total.EarnedFromPetrolCompany);
    add(sellsPetrol ? "OilSoldToCompany" : "SoldToCompany", total.OilSoldToCompany);
    if (sellsPetrol) add("PetrolSoldToCompany", total.PetrolSoldToCompany);
    add("DealWithCompany", total.DealWithCompany);
    return lines;
}

class CampaignTotalsPanel : public Panel {
public:
    Engine::Vec2 GetSize() const override { return {340, 600}; }
    void Draw() override {
        ImGui::TextUnformatted("Stats: ");
        if (ImGui::Button("Show/Hide")) DrawStats = !DrawStats;
        const auto* data = CampaignManager::Instance()->CampaignData();
        if (!DrawStats || !data || !data->TotalCampaignStats) return;
        // Without this upgrade in the campaign, the petrol lines are left out and the oil lines
        // get names that don't mention oil.
        const bool sellsPetrol = data->Campaign->FindUpgrade("refinery");
        for (const std::string& line : GetCampaignTotals(*data->TotalCampaignStats, sellsPetrol)) {
            ImGui::TextUnformatted(line.c_str());
        }
    }

private:
    bool DrawStats = false;
};
DEVELOPER_PANEL(CampaignTotalsPanel, "Campaign totals", PanelPlace::Everywhere);

}  // namespace Gushmere::Client
