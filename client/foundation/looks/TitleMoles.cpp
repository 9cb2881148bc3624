#include <vector>

#include "engine/maths/Random.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

// Shows one of several nodes at a time, each with its own animation, and switches at random intervals.
class TitleMoles : public Component {
public:
    using Nodes = std::vector<Handle<Node>>;
    // animationDelays: the shortest and the longest pause between two animations, in seconds.
    GUSHMERE_MEMBERS((Nodes, lookAnimations), (Vec2, animationDelays, {3, 6}))

    void Start() override { StartRoutine(LookOut()); }

private:
    Routine LookOut() {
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
};
ENGINE_COMPONENT(TitleMoles);

}  // namespace Gushmere::Client
