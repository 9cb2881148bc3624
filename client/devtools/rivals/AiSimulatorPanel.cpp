#include "client/devtools/rivals/AiSimulatorPanel.hpp"

#include <imgui/imgui.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <span>

#include "client/app/LevelOptions.hpp"
#include "client/devtools/RecordEditor.hpp"
#include "client/foundation/texts/Money.hpp"

namespace Gushmere::Client {
namespace {

constexpr std::array GraphProfileColors = {IM_COL32(255, 60, 50, 255), IM_COL32(90, 130, 255, 255),
                                           IM_COL32(60, 220, 80, 255), IM_COL32(255, 235, 4, 255),
                                           IM_COL32(0, 255, 255, 255)};
constexpr ImU32 Grey = IM_COL32(77, 77, 77, 160), Blue = IM_COL32(60, 60, 255, 160),
                Bright = IM_COL32(230, 230, 230, 200);

ImU32 GetColor(size_t profile) { return GraphProfileColors[profile % GraphProfileColors.size()]; }

struct GraphScale {
    double Bottom, Top, Step;
    std::string Label;
};

// Draws the yearly averages over a grid that shows the years of the first two provinces. Values outside the scale are
// clipped.
void DrawGraph(const AiSimulator& simulator, const GraphScale& scale, ImVec2 size,
               std::vector<double> AiSimulator::Profile::*sums) {
    const ImVec2 corner = ImGui::GetCursorScreenPos();
    const ImVec2 end{corner.x + size.x, corner.y + size.y};
    ImGui::Dummy(size);
    ImDrawList& lines = *ImGui::GetWindowDrawList();
    lines.AddRectFilled(corner, end, IM_COL32(0, 0, 0, 90), 4);
    lines.PushClipRect(corner, end, true);
    const Gushmere::Campaign::Campaign& campaign = *simulator.GetCampaign();
    const int years = campaign.GetMaxOccasions();
    const auto across = [&](double year) { return corner.x + size.x * static_cast<float>(year / years); };
    const auto up = [&](double value) {
        return end.y - size.y * static_cast<float>((value - scale.Bottom) / (scale.Top - scale.Bottom));
    };
    for (int year = 0; year <= years; ++year) {
        const int area = campaign.GetAreaIndex(year);
        if (area != 0 && area != 1) continue;
        lines.AddLine({across(year), corner.y}, {across(year), end.y}, area == 0 ? Grey : Blue, 2);
    }
    for (double value = std::ceil(scale.Bottom / scale.Step) * scale.Step; value <= scale.Top; value += scale.Step) {
        const bool isZero = value == 0 && scale.Bottom < 0;  // highlights the zero line if there are losses below it
        lines.AddLine({corner.x, up(value)}, {end.x, up(value)}, isZero ? Bright : Grey, 2);
    }
    const auto& profiles = simulator.GetProfiles();
    for (size_t i = 0; i < profiles.size(); ++i) {
        if (profiles[i].TimesTracked == 0) continue;
        std::vector<ImVec2> points;
        for (const double sum : profiles[i].*sums) {
            points.push_back({across(static_cast<double>(points.size())), up(sum / profiles[i].TimesTracked)});
        }
        lines.AddPolyline(points.data(), static_cast<int>(points.size()), GetColor(i), ImDrawFlags_None, 2.5f);
    }
    lines.AddText({corner.x + 6, corner.y + 4}, ImGui::GetColorU32(ImGuiCol_Text), scale.Label.c_str());
    lines.PopClipRect();
}

}  // namespace

DEVELOPER_PANEL(AiSimulatorPanel, "Rivals: simulator", PanelPlace::Menu);

AiSimulatorPanel::AiSimulatorPanel() : Simulator(DrawSeed()) {}

void AiSimulatorPanel::Draw() {
    Simulator.RunCampaigns();
    ImGui::BeginDisabled(Simulator.IsRunning());
    ChooseCampaign(selectedCampaignName);
    ImGui::SameLine();
    ImGui::BeginChild("games", {70, ImGui::GetFrameHeight()});
    EditValue("games", numberOfGames);
    ImGui::EndChild();
    ImGui::SameLine();
    ImGui::TextUnformatted("campaigns");
    ImGui::SameLine();
    if (ImGui::Button((Simulator.GetButtonText() + "###go").c_str()))
        Simulator.Simulate(selectedCampaignName, numberOfGames);
    ImGui::EndDisabled();
    if (!Simulator.GetCampaign()) {
        ImGui::TextDisabled("Rivals play every seat, the player's too. Close the panel to stop them.");
        return;
    }
    ImGui::SameLine();
    ImGui::TextDisabled("%s, %s", Simulator.GetCampaign()->Name.c_str(),
                        Simulator.HasChanges() ? "with your changes" : "by the packaged rules");
    for (const std::string& problem : Simulator.GetProblems()) ImGui::TextWrapped("%s", problem.c_str());
    if (!Simulator.IsRunning() && Simulator.GetGamesPlayed() == 0) {
        ImGui::TextUnformatted("No campaign was played, so there is nothing to show. Ask for one or more.");
    }
    DrawLegend();
    const ImVec2 room = ImGui::GetContentRegionAvail();
    const float gap = ImGui::GetStyle().ItemSpacing.y;
    const float land = ImGui::GetTextLineHeightWithSpacing();
    const ImVec2 size{room.x, std::max(60.0f, (room.y - land - 3 * gap) / 2)};
    const int top = Simulator.GetTopValue(), bottom = Simulator.GetBottomValue();
    const std::string range = (bottom < 0 ? "from " + FormatAmount(bottom) + " " : "") + "up to " + FormatAmount(top);
    const int step = Simulator.GetGridStep();
    const std::string lines = step == AiSimulator::ProfitStep ? "" : ", a line each " + FormatAmount(step);
    DrawGraph(Simulator, {1.0 * bottom, 1.0 * top, 1.0 * step, "Profit a year, " + range + lines}, size,
              &AiSimulator::Profile::occasionProfits);
    DrawGraph(Simulator, {0, 1000, 100, "Depth, up to 1000 m"}, size, &AiSimulator::Profile::occasionDeepModeDepths);
    DrawLand();
}

void AiSimulatorPanel::DrawLegend() {
    const auto& profiles = Simulator.GetProfiles();
    for (size_t i = 0; i < profiles.size(); ++i) {
        if (i > 0) ImGui::SameLine(0, 24);
        ImGui::PushStyleColor(ImGuiCol_Text, GetColor(i));
        ImGui::TextUnformatted(profiles[i].Name.c_str());
        ImGui::PopStyleColor();
        if (profiles[i].TimesTracked == 0) continue;
        double earned = 0;
        for (const double sum : std::span(profiles[i].occasionProfits).first(profiles[i].occasionProfits.size() - 1))
            earned += sum;
        ImGui::SameLine();
        ImGui::TextDisabled("%s", FormatDigits(earned / profiles[i].TimesTracked).c_str());
    }
}

// Shows whether prices at auctions correspond to the value of the land.
void AiSimulatorPanel::DrawLand() {
    const std::vector<int> prices = Simulator.GetLandPrices();
    if (prices.empty()) return;
    std::string text = "What a year's land fetched, from the most oil to the least:";
    for (const int price : prices) text += "   " + FormatAmount(price);
    ImGui::TextUnformatted(text.c_str());
}

}  // namespace Gushmere::Client
