#pragma once
#include <vector>

#include "engine/render/MeshGraphic.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// Draws lines of values into its node's rectangle when GenerateMesh is called. Series with a single value are drawn as
// discs.
//
//   chart->ClearData();
//   chart->AddLineData(profits, color);
//   chart->UpdateRanges(MeshLineChart::ScaleType::Linear);
//   chart->GenerateMesh();
class MeshLineChart : public Engine::MeshGraphic {
public:
    enum class ScaleType { Linear };

    GUSHMERE_DERIVED_MEMBERS(Engine::MeshGraphic, (float, lineWidth, 1),
                             (float, pointSize, 0.2f),  // the length of the horizontal piece of the line at each value
                             // desiredHorizontalScale: the number of values to reserve space for; -1 for only the
                             // existing ones.
                             (int, desiredHorizontalScale, -1), (int, circleVerticesCount, 100),
                             (float, circleSize, 0.1f),
                             // The size of the markers on the lines. Each line has markers of a different shape,
                             // because some players can't distinguish the colours.
                             (float, markSize, 0), (Engine::Color, markBorder))

    struct Range {
        float lower = 0, upper = 0;
    };
    Range ranges;  // the range of the vertical axis

    MeshLineChart() { BlocksTouch = false; }

    // Adds a line. At most four are allowed, all with the same number of values; anything else is logged as an error.
    void AddLineData(std::vector<float> values, const Engine::Color& color);
    void ClearData() { series.clear(); }  // the chart doesn't change until GenerateMesh is called
    void UpdateRanges(ScaleType scale);   // sets the range from the smallest to the largest value
    void SetFixedRange(float lower, float upper) { ranges = {lower, upper}; }
    void GenerateMesh();

private:
    struct Series {
        std::vector<float> Values;
        Engine::Color Color;
    };
    void AddLine(const Series& line);
    void AddDisc(const Series& disc);
    void AddMark(Engine::Vec2 at, size_t line);
    Engine::Vec2 GetPlace(const Series& line, size_t value) const;
    // Returns the value's position within the range: 0 at the lower end, 1 at the upper end, NaN if the range is empty.
    float GetFraction(float value) const { return (value - ranges.lower) / (ranges.upper - ranges.lower); }

    std::vector<Series> series;
};

// Shows a number with a label.
class StatContainer : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Label>, label), (Engine::Child<Engine::Label>, stat))
};

}  // namespace Gushmere::Client
