#pragma once
#include <vector>

#include "client/report/LevelReport.hpp"
#include "engine/render/MeshGraphic.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/List.hpp"

namespace Gushmere::Client {

// Shows the course of a level by day or by checkpoint. Clicking a series' button adds or removes its line. The axis
// belongs to the series under the pointer, or else to the one selected last.
class ExcerptGraphs : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::List>, buttonRoot), (Engine::Child<Engine::Node>, graphRoot),
                     (Engine::Child<Engine::Node>, graphValues), (Engine::Child<Engine::Label>, graphName),
                     (Engine::Child<Engine::Label>, noGraphText), (float, lineWidth, 6))

    void SetupGraphs(std::vector<LevelReport::Series> shown, std::vector<LevelReport::Mark> below);
    void ToggleGraph(size_t index);

private:
    void ShowGrid(int index);  // shows the axis of this series; -1: the axis of the last selected one
    void Refresh();
    void DrawGrid(size_t index);
    std::string GetCaption(size_t index) const;  // returns the name of a series, with its unit
    Engine::Label& AddText(Engine::Vec2 anchor, const std::string& text, const Engine::Color& tint);
    void DrawLine(size_t index);

    std::vector<LevelReport::Series> series;
    std::vector<LevelReport::Mark> marks;
    std::vector<GraphAxis> axes;       // one for each series
    std::vector<size_t> activeGraphs;  // in the order in which they were selected
    int pointed = -1;
    Engine::Handle<Engine::MeshGraphic> grid, lines;
};

}  // namespace Gushmere::Client
