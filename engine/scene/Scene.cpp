#include "engine/scene/Scene.hpp"

#include <algorithm>

#include "engine/app/App.hpp"
#include "engine/app/Guard.hpp"
#include "engine/render/Camera.hpp"
#include "engine/scene/Chance.hpp"

namespace Engine {

Scene::Scene(App& app, std::string name) : app(app), name(std::move(name)) {
    root.reset(new Node(*this, nullptr, this->name));
    root->ownsIds = true;
    if (auto* chance = app.Members.Get<Chance>()) Random.State = chance->Draw();
}

Scene::~Scene() {
    root->Destroy();
    Sweep();
    Finish(root->GetAllBelow<Component>());
}

void Scene::SetActive(bool next) {
    if (active == next) return;
    active = next;
    root->RefreshActive();
}

void Scene::Close() { closing = true; }

void Scene::SetPaused(bool next) {
    if (paused == next) return;
    paused = next;
    PauseChanged.Raise(*this, paused);
}

Camera* Scene::GetMainCamera() const {
    for (Camera* camera : cameras) {
        if (camera->IsActive() && !camera->Target) return camera;
    }
    return nullptr;
}

void Scene::Advance(float realSeconds) {
    Clock.RealDelta = realSeconds;
    Clock.RealTime += realSeconds;
    Clock.Delta = realSeconds * Clock.Scale;
    Clock.Time += Clock.Delta;
    if (!paused) Clock.WorldTime += Clock.Delta;
    fixedTime += Clock.Delta;
}

void Scene::RegisterComponent(Component& component) {
    component.age = nextAge++;
    if (Camera* camera = dynamic_cast<Camera*>(&component)) cameras.push_back(camera);
}

void Scene::QueueStart(Component& component) {
    if (component.state.Started || component.state.Queued) return;
    component.state.Queued = true;
    starting.push_back(&component);
}

// Keeps the list in the order in which the components were created. They may have become active in another order.
void Scene::Insert(std::vector<Component*>& list, Component& component) {
    const auto isOlder = [](const Component* a, const Component* b) { return a->age < b->age; };
    list.insert(std::upper_bound(list.begin(), list.end(), &component, isOlder), &component);
}

void Scene::RunStarts() {
    // Uses indices instead of iterators, because a Start method can add components to the list. They are started in the
    // same frame.
    for (size_t i = 0; i < starting.size(); ++i) {
        Component& component = *starting[i];
        component.state.Queued = false;
        if (!component.IsActive()) continue;  // will be added to `starting` again when it becomes active
        component.state.Started = true;
        CallGuarded("Start", [&] { component.Start(); });
        if (component.state.HasFixedStep) Insert(fixedSteps, component);
        if (component.state.HasUpdate) Insert(updates, component);
        if (component.state.HasLateUpdate) Insert(lateUpdates, component);
    }
    starting.clear();
}

template <void (Component::*Step)()>
void Scene::StepAll(const std::vector<Component*>& list, const char* what) {
    for (size_t i = 0; i < list.size(); ++i) {
        if (list[i]->IsActive()) CallGuarded(what, [&] { (list[i]->*Step)(); });
    }
}

void Scene::RunFixedSteps() {
    for (int steps = 0; Clock.FixedStep > 0 && fixedTime >= Clock.FixedStep; ++steps) {
        if (steps == SceneClock::MaxFixedSteps) {  // on a slow machine, skips time instead of falling further behind
            fixedTime = 0;
            break;
        }
        fixedTime -= Clock.FixedStep;
        StepAll<&Component::FixedStep>(fixedSteps, "FixedStep");
    }
}

void Scene::RunUpdates() { StepAll<&Component::Update>(updates, "Update"); }

void Scene::RunLateUpdates() { StepAll<&Component::LateUpdate>(lateUpdates, "LateUpdate"); }

void Scene::Layout() { root->Arrange(); }

void Scene::Sweep() {
    // The Destroyed methods of components may destroy further nodes.
    while (!doomedNodes.empty() || !doomedComponents.empty()) {
        const auto nodes = std::exchange(doomedNodes, {});
        const auto components = std::exchange(doomedComponents, {});
        std::vector<Component*> gone;
        for (const auto& node : nodes) {
            for (Component* component : node->GetAllBelow<Component>()) gone.push_back(component);
        }
        for (const auto& component : components) gone.push_back(component.get());
        Finish(gone);
    }
}

void Scene::Finish(const std::vector<Component*>& gone) {
    for (Component* component : gone) {
        if (component->state.Created) CallGuarded("Destroyed", [&] { component->Destroyed(); });
        component->listening.End();
        component->state.Gone = true;
        std::erase_if(cameras, [&](const Camera* camera) { return camera == component; });
    }
    for (auto* list : {&starting, &fixedSteps, &updates, &lateUpdates}) {
        std::erase_if(*list, [](const Component* component) { return component->state.Gone; });
    }
}

}  // namespace Engine
