#include "client/mpcampaign/overview/YearChart.hpp"

#include <algorithm>

#include "client/mpcampaign/overview/CampaignOverviewTenant.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(YearChart);

float YearChart::GetPlace(int index, int years) {
    return years > 1 ? static_cast<float>(index) / static_cast<float>(years - 1) : 0;
}

void YearChart::Show(Lines lines, const Seats& seats, Years years, float least,
                     const std::function<std::string(int)>& format) {
    constexpr float DeepestDip = 0.06f;
    float upper = least;
    for (const auto& line : lines) {
        for (const float value : line) upper = std::max(upper, value);
    }
    targetChart->ClearData();
    targetChart->desiredHorizontalScale = years.Count;
    targetChart->SetFixedRange(0, upper);
    const auto colors = GetLineColors(seats);
    for (size_t i = 0; i < lines.size(); ++i) {
        for (float& value : lines[i]) value = std::max(value, -DeepestDip * upper);
        targetChart->AddLineData(lines[i], colors[i].WithAlpha(lineAlpha));
    }
    if (!lines.empty() && !lines.front().empty()) {
        targetChart->GenerateMesh();
        ShowEnds(lines, seats, years.Count);
    }
    for (int i = 0; i < years.Count; ++i) {
        Node& label = yearIndicatorRoot->AddTemplate(yearLabel);
        label.SetAnchors({GetPlace(i, years.Count), 0.5f}, {GetPlace(i, years.Count), 0.5f});
        label.Require<Label>().Text = std::to_string(years.First + i);
    }
    const auto scale = GetScale(upper, chartRows);
    for (size_t i = 0; i < scale.size(); ++i) {
        const float height = 1 - GetPlace(static_cast<int>(i), chartRows);
        Node& label = scaleIndicatorRoot->AddTemplate(scaleLabel);
        label.SetAnchors({1, height}, {1, height});
        label.Require<Label>().Text = format(scale[i]);
    }
}

void YearChart::ShowEnds(const Lines& lines, const Seats& seats, int years) {
    const float height = ends->GetRect().Height();
    std::vector<float> places;
    for (const auto& line : lines) places.push_back(line.back() / targetChart->ranges.upper * height);
    places = SpreadApart(places, seatGap, 0, height);
    const float year = GetPlace(static_cast<int>(lines.front().size()) - 1, years);
    for (size_t i = 0; i < lines.size(); ++i) {
        auto& face = ends->AddTemplate<CampaignOverviewTenant>(seat);
        face.GetNode().SetAnchors({year, 0}, {year, 0});
        face.GetNode().SetPosition({seatGap, places[i]});
        face.GetNode().SetScale(seatScale);
        face.Setup(seats[i]);
    }
}

}  // namespace Gushmere::Client
