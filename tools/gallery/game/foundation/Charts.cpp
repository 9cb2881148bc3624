/*
 * Fills a page with three line charts and two figures, using made-up numbers. For each chart, the
 * lines are added first, then the range is set, then the mesh is generated. One random generator
 * with a fixed seed feeds the first two charts in turn, so the page looks the same in each run,
 * and an extra draw in the first chart would also change the second.
 */
#include <array>

#include "client/foundation/looks/MeshLineChart.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"
#include "engine/app/App.hpp"
#include "engine/resources/Resources.hpp"
#include "tools/gallery/Widgets.hpp"

using namespace Gushmere::Client;

namespace {

// One colour for each of the four owners. The other charts use the first two or three.
constexpr const char* Lines[] = {"#c23b26", "#2f7d76", "#b9822a", "#5b4a8a"};

// Simulates how sixty shares change hands in auctions.
std::array<std::vector<float>, 4> MakeShares(Engine::Random& random) {
    std::array<std::vector<float>, 4> shares;
    for (auto& one : shares) one.assign(12, 0);
    for (int i = 0; i < 60; ++i) {
        // Relies on Range leaving out its upper bound, because index 4 would be past the last
        // owner.
        auto& owner = shares[static_cast<size_t>(random.Range(0, 4))];
        // A share counts from its auction to the end: one bought at point 9 raises points 9, 10
        // and 11. So no line ever falls, and the four last points add up to 60.
        for (auto at = static_cast<size_t>(random.Range(0, 12)); at < owner.size(); ++at) ++owner[at];
    }
    return shares;
}

void WriteScale(Engine::Node& chart, float from, float to, bool isMoney) {
    // Five numbers at quarters of the height: a range from 0 to 28 gives 0, 7, 14, 21 and 28.
    for (int row = 0; row <= 4; ++row) {
        Engine::Node& node = chart.AddChild();
        node.SetAnchors({0, 0.25f * static_cast<float>(row)}, {0, 0.25f * static_cast<float>(row)});
        // The right edge is the fixed point, 28 units left of the chart, so numbers of different
        // lengths end at the same x.
        node.SetPivot({1, 0.5f});
        node.SetPosition({-28, 0});
        node.SetSize({120, 36});
        const double value = Engine::Lerp(from, to, 0.25f * static_cast<float>(row));
        auto& label = node.Add<Engine::Label>();
        label.Text = isMoney ? FormatMoney(value) : FormatAmount(value);
        label.FontSize = 24;
        label.Align = Engine::TextSide::Right;
        label.Tint = chart.GetScene().GetApp().Resources.GetColor("ink");
    }
}

MeshLineChart& AddChart(Engine::Node& page, const Engine::Rect& area) {
    Engine::Node& paper = Gallery::AddWidget(page, "line_chart", {});
    // AddWidget places by the middle of the left edge, so pivot and position are set again for the
    // lower left corner.
    paper.SetPivot({0, 0});
    paper.SetPosition(area.Min);
    paper.SetSize(area.Size());
    return *paper.Find<MeshLineChart>("chart");
}

}  // namespace

GALLERY_PAGE(charts, "Charts  图表") {
    Gallery::AddPanel(page, {{60, 40}, {1860, 970}});
    Engine::Random random(5);
    MeshLineChart& shares = AddChart(page, {{260, 520}, {1160, 920}});
    size_t line = 0;
    // The returned array lives until the loop ends, so its vectors can be moved out.
    for (auto& values : MakeShares(random))
        shares.AddLineData(std::move(values), Engine::Color::FromHex(Lines[line++]));
    // WriteScale gets the same 0 and 28. If one changes without the other, the numbers no longer
    // match the lines.
    shares.SetFixedRange(0, 28);
    shares.GenerateMesh();
    WriteScale(shares.GetNode(), 0, 28, false);

    MeshLineChart& profits = AddChart(page, {{260, 90}, {1160, 460}});
    for (int i = 0; i < 2; ++i) {
        std::vector<float> values;
        for (int year = 0; year < 8; ++year) values.push_back(random.Range(-300.f, 2400.f));
        profits.AddLineData(std::move(values), Engine::Color::FromHex(Lines[i]));
    }
    // Takes the range from the lines, so it comes after they are added and before WriteScale reads
    // `ranges`.
    profits.UpdateRanges(MeshLineChart::ScaleType::Linear);
    profits.GenerateMesh();
    WriteScale(profits.GetNode(), profits.ranges.lower, profits.ranges.upper, true);

    MeshLineChart& single = AddChart(page, {{1260, 520}, {1800, 920}});
    // Lines of a single point, at 8, 13 and 18, show how the chart deals with too little data for
    // a stroke.
    for (int i = 0; i < 3; ++i) single.AddLineData({8.f + 5 * static_cast<float>(i)}, Engine::Color::FromHex(Lines[i]));
    single.SetFixedRange(0, 24);
    single.GenerateMesh();

    float height = 420;
    // The first pair is spelled out because the type of the list is deduced from it.
    for (const auto& [name, value] : {std::pair{"gallery_profits", "¥12'480"}, {"gallery_wells", "17"}}) {
        Engine::Node& stat = Gallery::AddWidget(page, "stat", {1300, height});
        stat.Require<StatContainer>().label->Text = Localization::GetString(name);
        stat.Require<StatContainer>().stat->Text = value;
        height -= 60;
    }
}
