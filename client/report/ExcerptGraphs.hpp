#pragma once
#include <vector>

#include "client/report/LevelReport.hpp"
#include "engine/render/MeshGraphic.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/List.hpp"

namespace Gushmere::Client {

// The level day by day, or checkpoint by checkpoint. A click on a series' button keeps its line or takes it away. The
// axis is that of the series under the pointer, or else of the one chosen last.
class ExcerptGraphs : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::List>, buttonRoot), (Engine::Child<Engine::Node>, graphRoot),
                     (Engine::Child<Engine::Node>, graphValues), (Engine::Child<Engine::Label>, graphName),
                     (Engine::Child<Engine::Label>, noGraphText), (float, lineWidth, 6))

    void SetupGraphs(std::vector<LevelReport::Series> shown, std::vector<LevelReport::Mark> below);
    void ToggleGraph(size_t index);

private:
    void ShowGrid(int index);  // -1: nothing is under the pointer
    void Refresh();
    void DrawGrid(size_t index);
    std::string GetCaption(size_t index) const;  // of the series whose axis is drawn
    Engine::Label& AddText(Engine::Vec2 anchor, const std::string& text, const Engine::Color& tint);
    void DrawLine(size_t index);

    std::vector<LevelReport::Series> series;
    std::vector<LevelReport::Mark> marks;
    std::vector<GraphAxis> axes;       // of each series
    std::vector<size_t> activeGraphs;  // in the order in which they were chosen
    int pointed = -1;
    Engine::Handle<Engine::MeshGraphic> grid, lines;
};

}  // namespace Gushmere::Client
