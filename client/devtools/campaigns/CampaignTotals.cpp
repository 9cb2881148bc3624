#include "client/devtools/campaigns/CampaignTotals.hpp"

#include <fmt/format.h>
#include <imgui/imgui.h>

#include <algorithm>
#include <array>
#include <functional>
#include <map>
#include <string_view>

#include "client/campaign/CampaignManager.hpp"
#include "client/devtools/Panels.hpp"
#include "core/level/LevelStats.hpp"

namespace Gushmere::Client {
namespace {

// The expenses that are shown, in this order.
constexpr std::array<std::string_view, 13> Order{
    "SpentOnRig",        "SpentOnDrillUpgrade", "SpentOnSpeedUpgrade", "SpentOnSilo",    "SpentOnSiloUpgrade",
    "SpentOnSuperSilo",  "SpentOnDowser",       "SpentOnMole",         "SpentOnScanner", "SpentOnPipe",
    "SpentOnElbowClose", "SpentOnWagon",        "SpentOnWagonUpgrade"};

}  // namespace

std::vector<std::string> GetCampaignTotals(const LevelStats& total, bool sellsPetrol) {
    std::vector<std::string> lines;
    const auto one = [&](const char* name, Fix64 value) {
        lines.push_back(fmt::format("{}: {}", name, value.ToString()));
    };
    const auto list = [&](const char* name, const LevelSeries& series) {
        if (series.empty()) return;
        lines.push_back(name);
        for (const Fix64 value : series) lines.push_back(fmt::format("{}", value.Float()));
    };
#define TOTAL(Name) one(#Name, total.Name)
#define TOTALS(Name) list(#Name, total.Name)
    TOTAL(Debt);
    TOTAL(Interest);
    TOTAL(SpillageFine);
    LevelBonuses::Fields(total, one);
    std::multimap<size_t, std::function<void()>> expenses;
    LevelExpenses::Fields(total, [&](const char* name, const auto& spent) {
        const auto place = static_cast<size_t>(std::ranges::find(Order, name) - Order.begin());
        if (place == Order.size()) return;
        expenses.emplace(place, [&, name] {
            if constexpr (std::is_same_v<decltype(spent), const Fix64&>)
                one(name, spent);
            else
                list(name, spent);
        });
    });
    for (const auto& [place, write] : expenses) write();
    if (sellsPetrol) {
        TOTALS(EarnedFromOilCompany);
        TOTALS(EarnedFromPetrolCompany);
        TOTALS(OilSoldToCompany);
        TOTALS(PetrolSoldToCompany);
    } else {
        list("EarnedFromCompany", total.EarnedFromOilCompany);
        list("SoldToCompany", total.OilSoldToCompany);
    }
    TOTALS(DealWithCompany);
#undef TOTALS
#undef TOTAL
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
