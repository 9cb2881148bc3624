#include "client/foundation/looks/SheetAnimations.hpp"

#include "client/foundation/running/Sounds.hpp"
#include "engine/motion/Curve.hpp"
#include "engine/scene/Clock.hpp"
#include "engine/scene/Node.hpp"
#include "engine/scene/Scene.hpp"

namespace Gushmere::Client {

using namespace Engine;

Routine DropSheet(Component& on, Handle<Node> sheet, float height, float seconds, int turn) {
    PlaySound(on, "report/enter", {.Pitch = 0.9f + 0.07f * static_cast<float>(turn)});
    for (float time = 0; time < seconds; time += on.GetClock().Delta) {
        sheet->SetPosition({0, height * (1 - Ease::Back(time / seconds))});
        co_await NextFrame{};
    }
    sheet->SetPosition({});
}

Routine PressStamp(Component& on, Handle<Node> stamp, float seconds) {
    constexpr float StartScale = 2.6f, Tilt = 14;
    stamp->SetActive(true);
    stamp->SetAngle(on.GetScene().Random.Range(-Tilt, Tilt));
    for (float time = 0; time < seconds; time += on.GetClock().Delta) {
        const float share = time / seconds;
        stamp->SetScale(Lerp(StartScale, 1, share * share));
        stamp->SetOpacity(share);
        co_await NextFrame{};
    }
    ShowAtOnce(*stamp, true);
    PlaySound(on, "report/stamp");
}

Routine AnimateWinnerSheet(Component& on, Handle<Node> laurel, Handle<Node> banner, float seconds) {
    laurel->SetActive(true);
    banner->SetActive(true);
    PlaySound(on, "report/laurel");
    for (float time = 0; time < seconds; time += on.GetClock().Delta) {
        laurel->SetScale(Ease::Back(time / seconds));
        banner->SetScale({Ease::Out(time / seconds), 1});
        co_await NextFrame{};
    }
    ShowAtOnce(*laurel, true);
    ShowAtOnce(*banner, true);
}

void ShowAtOnce(Node& part, bool isShown) {
    part.SetActive(isShown);
    part.SetScale(1);
    part.SetOpacity(1);
}

}  // namespace Gushmere::Client
