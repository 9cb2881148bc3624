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
                             (float, pointSize, 0.2f),  // the length of the horizontal part at each value
                             // Reserves space for that many values; -1: only for the existing ones.
                             (int, desiredHorizontalScale, -1), (int, circleVerticesCount, 100),
                             (float, circleSize, 0.1f),
                             // The size of a marker at each value. Every line has its own shape, because some players
                             // can't distinguish the colours.
                             (float, markSize, 0), (Engine::Color, markBorder))

    struct Range {
        float lower = 0, upper = 0;
    };
    Range ranges;  // of the vertical axis

    MeshLineChart() { BlocksTouch = false; }

    // Adds a line. There can be four, all with the same number of values; others are logged as errors.
    void AddLineData(std::vector<float> values, const Engine::Color& color);
    void ClearData() { series.clear(); }  // doesn't change the picture until the next GenerateMesh
    void UpdateRanges(ScaleType scale);   // from the smallest to the largest value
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
    // Returns the position within the range, from 0 at its lower end to 1; not a number if the range is empty.
    float GetFraction(float value) const { return (value - ranges.lower) / (ranges.upper - ranges.lower); }

    std::vector<Series> series;
};

// A number and its label, to be filled by the owner.
class StatContainer : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Label>, label), (Engine::Child<Engine::Label>, stat))
};

}  // namespace Gushmere::Client
