#include "client/foundation/looks/MeshLineChart.hpp"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

#include "base/Log.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(MeshLineChart);
ENGINE_COMPONENT(StatContainer);

using Engine::Vec2;

constexpr size_t MostSeries = 4;

void MeshLineChart::AddLineData(std::vector<float> values, const Engine::Color& color) {
    if (!series.empty() && values.size() != series.front().Values.size()) {
        Base::Log("MeshLineChart")
            .Error("Value sets of different lengths not allowed. Make sure your value arrays all have the same length");
    } else if (series.size() == MostSeries) {
        Base::Log("MeshLineChart").Error("A line chart has at most {} lines", MostSeries);
    } else {
        series.push_back({std::move(values), color});
    }
}

void MeshLineChart::UpdateRanges(ScaleType) {
    if (series.empty() || series.front().Values.empty()) return;
    ranges = {series.front().Values.front(), series.front().Values.front()};
    for (const Series& one : series) {
        const auto [least, most] = std::minmax_element(one.Values.begin(), one.Values.end());
        ranges = {std::min(ranges.lower, *least), std::max(ranges.upper, *most)};
    }
}

void MeshLineChart::GenerateMesh() {
    if (series.empty()) {
        Base::Log("MeshLineChart").Warn("Trying to generate linechart mesh without any data. Call AddLineData first.");
        return;
    }
    Mesh.Clear();
    for (const Series& one : series) one.Values.size() == 1 && markSize <= 0 ? AddDisc(one) : AddLine(one);
    for (size_t line = 0; markSize > 0 && line < series.size(); ++line) {
        for (size_t i = 0; i < series[line].Values.size(); ++i) AddMark(GetPlace(series[line], i), line);
    }
}

Vec2 MeshLineChart::GetPlace(const Series& line, size_t value) const {
    const Engine::Rect& area = GetNode().GetRect();
    const int count = desiredHorizontalScale == -1 ? static_cast<int>(line.Values.size()) : desiredHorizontalScale;
    const float fraction = GetFraction(line.Values[value]);
    return {area.Min.X + area.Width() * static_cast<float>(value) / static_cast<float>(std::max(1, count - 1)),
            area.Min.Y + area.Height() * (std::isfinite(fraction) ? fraction : 0.5f) + lineWidth / 2};
}

// Draws the marker of a value: a disc, a square, a triangle or a diamond, depending on the line.
void MeshLineChart::AddMark(Vec2 at, size_t line) {
    struct Form {
        int Corners;
        float Turn, Width;
    };
    constexpr std::array<Form, MostSeries> forms{{{24, 0, 1}, {4, 45, 1.2f}, {3, 90, 1.35f}, {4, 0, 1.35f}}};
    const Form& form = forms[line];
    const auto draw = [&](float width, const Engine::Color& color) {
        const uint32_t middle = Mesh.AddPoint(at, color);
        for (int i = 0; i < form.Corners; ++i) {
            const float angle = form.Turn + 360 * static_cast<float>(i) / static_cast<float>(form.Corners);
            Mesh.AddPoint(at + Vec2{width / 2 * form.Width, 0}.Rotated(angle), color);
        }
        Mesh.AddFan(middle);
    };
    draw(markSize, markBorder);
    draw(markSize * 0.7f, series[line].Color);
}

void MeshLineChart::AddLine(const Series& line) {
    const int count = static_cast<int>(line.Values.size());
    const float half = lineWidth / 2, gap = pointSize / 2;
    const auto place = [&](int i) { return GetPlace(line, static_cast<size_t>(i)); };
    // Adds the upper and lower end of a line segment. On steep lines, the two ends are shifted sideways, so that the
    // line keeps its width.
    const auto addEnds = [&](Vec2 at, Vec2 to) {
        const Vec2 way = (to - at - Vec2{gap, 0}).Normalized();
        const float lean = half * way.Y * (way.X < 0 ? -1.f : 1.f);
        const uint32_t upper = Mesh.AddPoint({at.X + gap * way.X - lean, at.Y + half}, line.Color);
        Mesh.AddPoint({at.X + gap * way.X + lean, at.Y - half}, line.Color);
        return upper;
    };
    const auto join = [&](uint32_t left, uint32_t right) {
        Mesh.AddTriangle(left, left + 1, right);
        Mesh.AddTriangle(right, left + 1, right + 1);
    };
    uint32_t before = 0;
    for (int i = 0; i < count; ++i) {
        const Vec2 at = place(i);
        const uint32_t back = addEnds(at, i > 0 ? place(i - 1) : at + Vec2{gap, 0});
        const uint32_t front = addEnds(at, i + 1 < count ? place(i + 1) : at + Vec2{2 * gap + 1, 0});
        if (i > 0) join(before, back);
        join(back, front);
        before = front;
    }
}

void MeshLineChart::AddDisc(const Series& disc) {
    const Engine::Rect& area = GetNode().GetRect();
    const float fraction = GetFraction(disc.Values.front());
    const float y = area.Min.Y + area.Height() * (std::isfinite(fraction) ? fraction : 1);
    Mesh.AddCircle({area.Min.X, y}, circleSize, disc.Color, circleVerticesCount);
}

}  // namespace Gushmere::Client
