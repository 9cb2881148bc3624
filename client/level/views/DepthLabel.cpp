#include <utility>

#include "client/foundation/texts/Money.hpp"
#include "client/level/LevelView.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// Shows the depth of the deepest joint in deep mode.
class DepthLabel : public LevelComponent {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Label>, depthText))

    void Update() override {
        const Elbow* deepest = nullptr;
        for (const Elbow& elbow : GetLevel().Data().Elbows) {
            if (!elbow.Done || elbow.Destroyed || elbow.Position.J <= Fix32::Zero()) continue;
            if (!deepest || elbow.Position.J > deepest->Position.J) deepest = &elbow;
        }
        const bool isSeen = GetLevel().IsDeepMode() && deepest;
        depthText->GetNode().SetActive(isSeen);
        if (!isSeen) return;
        // Places the label on the side of the joint that has more room.
        const bool isRight = deepest->Position.I > Fix32::Zero();
        const Engine::Vec2 size = GetNode().GetSize() * GetNode().GetScale().X;
        GetNode().SetPosition(ToWorld(deepest->Position) + Engine::Vec2{(isRight ? -1 : 1) * (2 + size.X / 2), 0});
        depthText->Align = isRight ? Engine::TextSide::Right : Engine::TextSide::Left;
        // The depth is rounded down, because a goal only counts when it is reached.
        const int depth = Fix32::FloorToInt(deepest->Position.J) / UnitsPerMetre;
        if (std::exchange(shown, depth) != depth) depthText->Text = FormatDepth(-depth);
    }

private:
    int shown = 0;
};
ENGINE_COMPONENT(DepthLabel);

}  // namespace Gushmere::Client
