#include "client/foundation/looks/MeshLineChart.hpp"

#include <algorithm>
#include <cmath>
#include <utility>

#include "base/Log.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(MeshLineChart);
ENGINE_COMPONENT(StatContainer);

namespace {

using Engine::Vec2;

constexpr size_t MostSeries = 4;

}  // namespace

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
    for (const Series& one : series) one.Values.size() == 1 ? AddDisc(one) : AddLine(one);
}

void MeshLineChart::AddLine(const Series& line) {
    const Engine::Rect& area = GetNode().GetRect();
    const int count = static_cast<int>(line.Values.size());
    const int slots = std::max(1, (desiredHorizontalScale == -1 ? count : desiredHorizontalScale) - 1);
    const float half = lineWidth / 2, gap = pointSize / 2;
    const auto place = [&](int i) {
        const float fraction = GetFraction(line.Values[static_cast<size_t>(i)]);
        return Vec2{area.Min.X + area.Width() * static_cast<float>(i) / static_cast<float>(slots),
                    area.Min.Y + area.Height() * (std::isfinite(fraction) ? fraction : 0.5f) + half};
    };
    // Where the line leaves a value: an upper and a lower end, upright but shifted so that steep lines keep their
    // width.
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
