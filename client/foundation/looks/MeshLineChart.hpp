#pragma once
#include <vector>

#include "engine/render/MeshGraphic.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// Lines of values, drawn into its node's rectangle when GenerateMesh is called. A single value each makes discs.
//
//   chart->ClearData();
//   chart->AddLineData(profits, color);
//   chart->UpdateRanges(MeshLineChart::ScaleType::Linear);
//   chart->GenerateMesh();
class MeshLineChart : public Engine::MeshGraphic {
public:
    enum class ScaleType { Linear };

    GUSHMERE_DERIVED_MEMBERS(Engine::MeshGraphic, (float, lineWidth, 1),
                             (float, pointSize, 0.2f),           // how wide each value is level, between two lines
                             (int, desiredHorizontalScale, -1),  // room for so many values; -1: for those there are
                             (int, circleVerticesCount, 100), (float, circleSize, 0.1f),
                             // Each line's own form at its values, so wide: colours alone don't tell lines apart.
                             (float, markSize, 0), (Engine::Color, markBorder))

    struct Range {
        float lower = 0, upper = 0;
    };
    Range ranges;  // of the vertical axis

    MeshLineChart() { BlocksTouch = false; }

    // At most four, all with as many values as the first; others are refused with an error in the log.
    void AddLineData(std::vector<float> values, const Engine::Color& color);
    void ClearData() { series.clear(); }  // the picture stays until the next GenerateMesh
    void UpdateRanges(ScaleType scale);   // from the smallest value to the largest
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
    // From the lower end of the range to the upper; no number if the range is empty.
    float GetFraction(float value) const { return (value - ranges.lower) / (ranges.upper - ranges.lower); }

    std::vector<Series> series;
};

// A figure with its name, for who fills both.
class StatContainer : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Label>, label), (Engine::Child<Engine::Label>, stat))
};

}  // namespace Gushmere::Client
