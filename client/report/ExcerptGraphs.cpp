#include "client/report/ExcerptGraphs.hpp"

#include <algorithm>
#include <cmath>
#include <utility>

#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"
#include "engine/render/Image.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(ExcerptGraphs);

void ExcerptGraphs::SetupGraphs(std::vector<LevelReport::Series> shown, std::vector<LevelReport::Mark> below) {
    series = std::move(shown);
    marks = std::move(below);
    noGraphText->GetNode().SetActive(series.empty());
    if (series.empty()) noGraphText->Text = Localization::GetString("excerpt_graph_no_graphs");
    for (const LevelReport::Series& one : series) {
        std::vector<const std::vector<double>*> same;
        for (const LevelReport::Series& other : series) {
            if (other.Range == one.Range) same.push_back(&other.Values);
        }
        axes.push_back(GraphAxis::For(same, one.Range >= LevelReport::Series::FirstPriceRange));
    }
    grid = graphRoot->AddChild("grid").Add<MeshGraphic>([](MeshGraphic& one) { one.BlocksTouch = false; });
    lines = graphRoot->AddChild("lines").Add<MeshGraphic>([](MeshGraphic& one) { one.BlocksTouch = false; });
    for (size_t i = 0; i < series.size(); ++i) {
        if (series[i].IsShown) activeGraphs.push_back(i);
    }
    buttonRoot->Show(series.size(), [this](ListRow& row, size_t i) {
        const bool isShown = std::find(activeGraphs.begin(), activeGraphs.end(), i) != activeGraphs.end();
        row.Get<Image>("swatch").Tint = series[i].Color.WithAlpha(isShown ? 1 : 0.35f);
        row.Get<Image>("chosen").GetNode().SetActive(isShown);
        Label& name = row.Get<Label>("name");
        name.Text = series[i].Name;
        name.GetNode().SetOpacity(isShown ? 1 : 0.7f);
        Button& button = row.Get<Button>(".");
        row.Listen(button.Clicked, [this, i] { ToggleGraph(i); });
        row.Listen(button.Entered, [this, i] { ShowGrid(static_cast<int>(i)); });
        row.Listen(button.Left, [this, i] {
            if (pointed == static_cast<int>(i)) ShowGrid(-1);
        });
    });
    Refresh();
}

void ExcerptGraphs::ToggleGraph(size_t index) {
    const auto found = std::find(activeGraphs.begin(), activeGraphs.end(), index);
    if (found != activeGraphs.end()) {
        activeGraphs.erase(found);
        pointed = -1;  // otherwise the line would stay until the pointer leaves the button
    } else {
        activeGraphs.push_back(index);
    }
    buttonRoot->Refill();
    Refresh();
}

void ExcerptGraphs::ShowGrid(int index) {
    pointed = index;
    Refresh();
}

void ExcerptGraphs::Refresh() {
    grid->Mesh.Clear();
    lines->Mesh.Clear();
    while (graphValues->ChildCount() > 0) graphValues->GetChild(0).Destroy();
    graphName->Text.clear();
    const bool isPointed = pointed >= 0 && pointed < static_cast<int>(series.size());
    if (isPointed || !activeGraphs.empty()) DrawGrid(isPointed ? static_cast<size_t>(pointed) : activeGraphs.back());
    for (const size_t index : activeGraphs) DrawLine(index);
    if (isPointed) DrawLine(static_cast<size_t>(pointed));
}

void ExcerptGraphs::DrawGrid(size_t index) {
    const GraphAxis& axis = axes[index];
    const LevelReport::Series& shown = series[index];
    const Rect area = graphRoot->GetRect();
    const auto draw = [&](Vec2 from, Vec2 to, float width, float alpha) {
        const Vec2 ends[] = {area.At(from), area.At(to)};
        grid->Mesh.AddLine(ends, width, shown.Color.WithAlpha(alpha));
    };
    const Color ink = Lerp(shown.Color, Colors::Black, 0.25f);
    for (const LevelReport::Mark& mark : marks) {
        const auto x = static_cast<float>(mark.Fraction);
        draw({x, 0}, {x, 1}, 2, 0.2f);
        constexpr float Room = 60;  // a text needs this much space before the axis's numbers
        if ((1 - x) * area.Width() < Room) continue;
        Label& month = AddText({x, 0}, mark.Text, ink);
        month.GetNode().SetPivot({0, 1});
        month.GetNode().SetPosition({2, -6});
    }
    draw({1, 0}, {1, 1}, 2, 0.2f);
    const int steps = static_cast<int>(std::lround((axis.Top - axis.Bottom) / axis.Step));
    for (int i = 0; i <= steps; ++i) {
        const double value = axis.Bottom + i * axis.Step;
        const auto y = static_cast<float>(axis.GetFraction(value));
        const bool isThick = std::abs(value) < axis.Step / 2 || std::abs(value - axis.LargeStep) < axis.Step / 2;
        draw({0, y}, {1, y}, isThick ? 4 : 2, isThick ? 0.6f : 0.25f);
        const bool hasDecimals = axis.Step < 1;
        AddText({1, y},
                shown.IsMoney ? FormatMoney(value, hasDecimals)
                              : Base::FormatNumber(value, {.Decimals = hasDecimals ? 1 : 0}),
                ink);
    }
    graphName->Text = GetCaption(index);
    graphName->Tint = shown.Color;
}

// Returns the name of the graph. If visible graphs have different scales, the name also says that the axis belongs to
// this graph.
std::string ExcerptGraphs::GetCaption(size_t index) const {
    const LevelReport::Series& shown = series[index];
    const bool isAlone = std::ranges::all_of(activeGraphs, [&](size_t i) { return series[i].Range == shown.Range; });
    const std::string name =
        shown.IsMoney ? shown.Name : Localization::GetString("excerpt_graph_barrels", {"name", shown.Name});
    return isAlone ? name : Localization::GetString("excerpt_graph_scales", {"name", name});
}

Label& ExcerptGraphs::AddText(Vec2 anchor, const std::string& text, const Color& tint) {
    Node& node = graphValues->AddTemplate("report/graph_value");
    node.SetAnchors(anchor, anchor);
    Label& label = node.Require<Label>();
    label.Text = text;
    label.Tint = tint;
    return label;
}

void ExcerptGraphs::DrawLine(size_t index) {
    const std::vector<double>& values = series[index].Values;
    const Rect area = graphRoot->GetRect();
    std::vector<Vec2> points;
    for (size_t i = 0; i < values.size(); ++i) {
        const Vec2 point{static_cast<float>(i) / static_cast<float>(values.size()),
                         static_cast<float>(axes[index].GetFraction(values[i]))};
        points.push_back(area.At(point));
    }
    if (points.size() > 1) lines->Mesh.AddLine(points, lineWidth, series[index].Color);
    if (points.size() == 1) lines->Mesh.AddCircle(points[0], lineWidth * 1.5f, series[index].Color);
}

}  // namespace Gushmere::Client
