#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <typeindex>
#include <vector>

#include "base/Event.hpp"
#include "base/Members.hpp"
#include "engine/async/Routine.hpp"
#include "engine/maths/Random.hpp"
#include "engine/scene/Clock.hpp"
#include "engine/scene/Node.hpp"

namespace Engine {

class App;
class Camera;
class RenderTarget;

// A tree of nodes with a clock of its own, and all that ends with them.
class Scene final : public Tracked {
public:
    Scene(App& app, std::string name);
    ~Scene() override;
    Scene(const Scene&) = delete;

    App& GetApp() const { return app; }
    const std::string& GetName() const { return name; }
    Node& GetRoot() const { return *root; }
    Node* Find(std::string_view path) const { return root->Find(path); }
    template <class T>
    T* Find(std::string_view path) const {
        return root->Find<T>(path);
    }

    // An inactive scene is loaded and waits: nothing in it is created, stepped or drawn.
    void SetActive(bool active);
    bool IsActive() const { return active; }
    void Close();  // at the end of the frame
    bool IsClosing() const { return closing; }

    SceneClock Clock;
    Engine::Random Random;
    Base::Members Members;  // what the game keeps for the life of this scene
    // Draws all of it there, canvases as well, instead of in the window: a level inside a widget.
    RenderTarget* Target = nullptr;
    float PixelsPerUnit = 32;  // of pictures in the world

    // Figures and particles in the world stand still. The clock goes on, for menus; others ask this flag.
    void SetPaused(bool paused);
    bool IsPaused() const { return paused; }
    Base::Event<Scene, bool> PauseChanged;

    // Components of these types are stepped in this order, before all others; within a type by age.
    template <class... Types>
    void SetStepOrder() {
        stepOrder = {std::type_index(typeid(Types))...};
    }

    // The first active camera that has no target of its own; null if there is none.
    Camera* GetMainCamera() const;
    const std::vector<Camera*>& GetCameras() const { return cameras; }  // active or not, by age

private:
    friend class App;
    friend class Node;
    friend class Component;

    // The stages of a frame, in the app's order.
    void Advance(float realSeconds);
    void Starts();
    void FixedSteps();
    void Updates();
    void LateUpdates();
    void Layout();
    void Sweep();  // destroys what was asked to be

    void Finish(const std::vector<Component*>& gone);
    void Joined(Component& component);
    void QueueStart(Component& component);
    void Insert(std::vector<Component*>& list, Component& component);
    template <void (Component::*Step)()>
    void StepAll(const std::vector<Component*>& list, const char* what);

    App& app;
    std::string name;
    bool active = false, closing = false, paused = false;
    float fixedTime = 0;
    uint64_t nextAge = 0;
    std::vector<std::type_index> stepOrder;
    Engine::Routines routines;
    std::vector<Camera*> cameras;
    std::vector<Component*> starting, fixedSteps, updates, lateUpdates;
    std::vector<std::unique_ptr<Node>> doomedNodes;
    std::vector<std::unique_ptr<Component>> doomedComponents;
    std::unique_ptr<Node> root;
};

}  // namespace Engine
