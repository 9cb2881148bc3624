#include "client/foundation/looks/TitleMoles.hpp"

#include "engine/maths/Random.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/scene/Scene.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(TitleMoles);

Routine TitleMoles::LookOut() {
    const int count = static_cast<int>(lookAnimations.size());
    if (count == 0) co_return;
    Random& random = GetScene().Random;
    const Seconds first{animationDelays.Y + random.Range(animationDelays.X, animationDelays.Y)};
    co_await first;
    int selected = random.Range(0, count);
    while (true) {
        lookAnimations[static_cast<size_t>(selected)]->SetActive(true);
        const Seconds pause{random.Range(animationDelays.X, animationDelays.Y)};
        co_await pause;
        lookAnimations[static_cast<size_t>(selected)]->SetActive(false);
        selected = (selected + random.Range(1, count - 1)) % count;
    }
}

}  // namespace Gushmere::Client
