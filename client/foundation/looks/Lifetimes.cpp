#include "client/foundation/looks/Lifetimes.hpp"

#include <algorithm>

#include "engine/app/App.hpp"
#include "engine/input/Touchable.hpp"
#include "engine/motion/Motions.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(DestroySelf);
ENGINE_COMPONENT(FadeAway);
ENGINE_COMPONENT(TriggerVisitor);
ENGINE_COMPONENT(TriggerDestroy);

void DestroySelf::Start() { end = GetClock().Time + DelaySeconds; }

void DestroySelf::Update() {
    if (GetClock().Time >= end) GetNode().Destroy();
}

void EmergeFromDark(Engine::App& app) {
    if (app.Motions.PlaysEntrances) app.GetOverlay().GetRoot().AddTemplate("widgets/darkness");
}

void FadeAway::Update() {
    constexpr float LongestStep = 0.05f;  // a long frame mustn't skip the whole fade
    const float left = GetNode().GetOpacity() - std::min(GetClock().RealDelta, LongestStep) / Seconds;
    left > 0 ? GetNode().SetOpacity(left) : GetNode().Destroy();
}

// Shows and hides other nodes together with its own node.
class EnableObjectsOnOpen : public Engine::Component {
public:
    using Nodes = std::vector<Engine::Handle<Engine::Node>>;
    GUSHMERE_MEMBERS((Nodes, disableWhenOpened), (Nodes, enableWhenOpened))

    void Enabled() override { Show(true); }
    void Disabled() override { Show(false); }

private:
    void Show(bool isOpen) {
        for (const auto& node : disableWhenOpened) {
            if (node) node->SetActive(!isOpen);
        }
        for (const auto& node : enableWhenOpened) {
            if (node) node->SetActive(isOpen);
        }
    }
};
ENGINE_COMPONENT(EnableObjectsOnOpen);

namespace {

// All visitors in a scene, listed so that TriggerDestroy can find them quickly.
struct Visitors {
    std::vector<TriggerVisitor*> Present;
};

Visitors& GetVisitors(Engine::Scene& scene) { return scene.Members.GetOrAdd<Visitors>(); }

}  // namespace

void TriggerVisitor::Enabled() { GetVisitors(GetScene()).Present.push_back(this); }
void TriggerVisitor::Disabled() { std::erase(GetVisitors(GetScene()).Present, this); }

bool TriggerDestroy::Concerns(const TriggerVisitor& visitor) const {
    return !CompareTags || std::find(tags.begin(), tags.end(), visitor.tag) != tags.end();
}

void TriggerDestroy::FixedStep() {
    const auto& area = GetNode().Require<Engine::Touchable>();
    for (const TriggerVisitor* visitor : GetVisitors(GetScene()).Present) {
        const auto* place = visitor->GetNode().Get<Engine::Touchable>();
        if (place && place != &area && Concerns(*visitor) && area.Overlaps(*place))
            DestroySceneObject(visitor->GetNode());
    }
}

void TriggerDestroy::DestroySceneObject(Engine::Node& node) {
    if (!node.Get<DestroySelf>()) node.Add<DestroySelf>([](DestroySelf& end) { end.DelaySeconds = 1; });
}

}  // namespace Gushmere::Client
