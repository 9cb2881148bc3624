#pragma once
#include <vector>

#include "client/report/LevelReport.hpp"
#include "engine/render/MeshGraphic.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// A pie chart of the expenses, clockwise from the top. Labels are beside the pie. Amounts are inside the slices or, for
// thin slices, after the label.
class PieGraph : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, pieRect), (Engine::Child<Engine::Node>, pieTexts),
                     (Engine::Child<Engine::Label>, totalText), (Engine::Child<Engine::Label>, nothingSpentText),
                     (float, HIDDENWEDGEVALUE, 2))  // the gap after each slice, in percent of the whole chart

    void SetupPieGraph(const LevelReport& report);

private:
    struct Slice {
        LevelReport::Spending Spending;
        float From, To;  // degrees clockwise from the top
        float Middle() const { return (From + To) / 2; }
    };
    void DrawSlice(Engine::Mesh& mesh, const Slice& slice);
    void NameSlices(Engine::Mesh& mesh, std::vector<const Slice*> slices, bool isRight);
    float GetRadius() const { return pieRect->GetRect().Width() / 2; }
};

}  // namespace Gushmere::Client
