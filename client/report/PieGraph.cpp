#include "client/report/PieGraph.hpp"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(PieGraph);

constexpr float Hole = 0.42f;     // the radius of the hole, relative to that of the pie
constexpr float WideEnough = 28;  // slices of at least this angle, in degrees, have room for their amount
constexpr float NameHeight = 42, NameDistance = 90;

static Vec2 Towards(float clockwise) {
    const float angle = clockwise * std::numbers::pi_v<float> / 180;
    return {std::sin(angle), std::cos(angle)};
}

void PieGraph::SetupPieGraph(const LevelReport& report) {
    const auto spendings = report.GetExpenses();
    nothingSpentText->GetNode().SetActive(report.spendings == 0);
    pieRect->SetActive(report.spendings != 0);
    if (report.spendings == 0) {
        nothingSpentText->Text = Localization::GetString("excerpt_spending_no_spendings");
        return;
    }
    double sum = 0;
    for (const auto& one : spendings) sum += one.Amount;
    totalText->Text = FormatMoney(sum);
    const double gap = HIDDENWEDGEVALUE / 100 * sum;
    const double turn = sum + gap * static_cast<double>(spendings.size());
    std::vector<Slice> slices;
    double at = gap / 2;
    for (const auto& one : spendings) {
        slices.push_back(
            {one, static_cast<float>(at / turn * 360), static_cast<float>((at + one.Amount) / turn * 360)});
        at += one.Amount + gap;
    }
    Mesh& mesh = pieTexts->AddChild("slices").Add<MeshGraphic>().Mesh;
    const float radius = GetRadius();
    mesh.AddCircle({}, radius + 20, Color::FromHex("#5a3a26"), 120);
    mesh.AddCircle({}, radius + 14, Color::FromHex("#e6cf9f"), 120);
    std::vector<const Slice*> right, left;
    for (const Slice& slice : slices) {
        DrawSlice(mesh, slice);
        (slice.Middle() < 180 ? right : left).push_back(&slice);
    }
    std::reverse(left.begin(), left.end());  // so that both sides are listed from top to bottom
    NameSlices(mesh, std::move(right), true);
    NameSlices(mesh, std::move(left), false);
}

void PieGraph::DrawSlice(Mesh& mesh, const Slice& slice) {
    const float outer = GetRadius(), inner = outer * Hole;
    const int steps = std::max(1, static_cast<int>((slice.To - slice.From) / 3));
    std::vector<Vec2> outline;
    for (int i = 0; i <= steps; ++i)
        outline.push_back(Towards(Lerp(slice.From, slice.To, float(i) / float(steps))) * outer);
    for (int i = steps; i >= 0; --i)
        outline.push_back(Towards(Lerp(slice.From, slice.To, float(i) / float(steps))) * inner);
    const Color light = Lerp(slice.Spending.Fill, Colors::White, 0.12f);
    const auto count = outline.size();
    for (size_t i = 0; i + 1 < count / 2; ++i) {
        const uint32_t a = mesh.AddPoint(outline[i], slice.Spending.Fill),
                       b = mesh.AddPoint(outline[i + 1], slice.Spending.Fill);
        const uint32_t c = mesh.AddPoint(outline[count - 2 - i], light),
                       d = mesh.AddPoint(outline[count - 1 - i], light);
        mesh.AddTriangle(a, b, c);
        mesh.AddTriangle(a, c, d);
    }
    mesh.AddLine(outline, 4, slice.Spending.Outline, true);
    if (slice.To - slice.From < WideEnough) return;
    Node& node = pieTexts->AddTemplate("report/pie_amount");
    node.SetPosition(Towards(slice.Middle()) * ((outer + inner) / 2));
    node.Require<Label>().Text = FormatMoney(slice.Spending.Amount);
}

// Places the names beside their slices, and moves them apart where slices are thin.
void PieGraph::NameSlices(Mesh& mesh, std::vector<const Slice*> slices, bool isRight) {
    const float radius = GetRadius(), lowest = pieTexts->GetRect().Min.Y;
    std::vector<float> heights;
    float highest = pieTexts->GetRect().Max.Y - NameHeight / 2;
    for (const Slice* slice : slices) {
        heights.push_back(std::min(Towards(slice->Middle()).Y * (radius + 34), highest));
        highest = heights.back() - NameHeight;
    }
    float least = lowest;
    for (size_t i = heights.size(); i-- > 0;) {
        heights[i] = std::max(heights[i], least);
        least = heights[i] + NameHeight;
    }
    for (size_t i = 0; i < slices.size(); ++i) {
        const Slice& slice = *slices[i];
        const float side = isRight ? 1.f : -1.f;
        const Vec2 way = Towards(slice.Middle()), end{side * (radius + NameDistance - 12), heights[i]};
        const Vec2 leader[] = {way * (radius + 20), way * (radius + 34), end};
        mesh.AddLine(leader, 3, slice.Spending.Outline.WithAlpha(0.6f));
        Node& node = pieTexts->AddTemplate("report/pie_name");
        node.SetPivot({isRight ? 0.f : 1.f, 0.5f});
        node.SetPosition({side * (radius + NameDistance), heights[i]});
        Label& label = node.Require<Label>();
        label.Align = isRight ? TextSide::Left : TextSide::Right;
        label.Tint = slice.Spending.Outline;
        label.Text = slice.Spending.Name;
        if (slice.To - slice.From < WideEnough) label.Text += "  " + FormatMoney(slice.Spending.Amount);
    }
}

}  // namespace Gushmere::Client
