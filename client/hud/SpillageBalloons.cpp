#include <algorithm>

#include "client/level/CameraController.hpp"
#include "client/level/LevelView.hpp"
#include "engine/render/Image.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

// While the surface isn't visible, shows a warning at the upper edge of the screen above each rig that is about to
// overflow.
class SpillageBalloons : public LevelComponent {
public:
    void Update() override {
        constexpr float RigHeight = 11;  // a rig is visible if at least half of its height is in view
        const Rect view = CameraController::Of(GetScene()).GetCamera().GetView();
        const float patience = GetLevel().Config().RigTimer.Float();
        for (const Rig& rig : GetLevel().Data().Rigs) {
            const auto number = static_cast<size_t>(rig.index);
            while (balloons.size() <= number) {
                balloons.push_back(&GetNode().AddTemplate("hud/spillage_balloon"));
                balloons.back()->SetActive(false);
            }
            Node& balloon = *balloons[number];
            const float x = ToWorld(rig.Position);
            const bool isSeen = view.Max.Y > RigHeight / 2;
            const bool warns = !isSeen && rig.OverflowTimer > Fix32::Zero() && x > view.Min.X && x < view.Max.X;
            balloon.SetActive(warns);
            if (!warns) continue;
            const float top = balloon.GetPosition().Y;
            balloon.SetWorldPosition({x, view.Max.Y});
            balloon.SetPosition({balloon.GetPosition().X, top});
            const float part = patience > 0 ? std::min(rig.OverflowTimer.Float() / patience, 1.f) : 1;
            balloon.Find<Image>("fill")->Fill = part;
            const char* sign = part < 1 ? "hud/clock" : "hud/spillage";
            balloon.Find<Image>("sign")->ShowSprite(sign);
        }
    }

private:
    std::vector<Node*> balloons;  // child nodes, indexed by rig
};
ENGINE_COMPONENT(SpillageBalloons);

}  // namespace Gushmere::Client
