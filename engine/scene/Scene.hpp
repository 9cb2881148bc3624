#pragma once
#include <memory>
#include <string>
#include <string_view>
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

// A tree of nodes with its own clock, and other objects that are destroyed together with the tree.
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

    // Activates or deactivates the scene. In an inactive scene, components are neither created nor updated, and nothing
    // is drawn.
    void SetActive(bool active);
    bool IsActive() const { return active; }
    void Close();  // closes the scene at the end of the frame
    bool IsClosing() const { return closing; }

    SceneClock Clock;
    Engine::Random Random;
    Base::Members Members;  // other objects that the game adds to this scene
    // If set, the whole scene with its canvases is drawn into this target instead of the window. Used to show a level
    // inside a widget.
    RenderTarget* Target = nullptr;
    float PixelsPerUnit = 32;  // number of picture pixels in a world unit

    // Pauses figures and particles in the world. The scene's clock keeps running for its menus.
    void SetPaused(bool paused);
    bool IsPaused() const { return paused; }
    Base::Event<Scene, bool> PauseChanged;

    // Returns the first active camera that draws into the window, or null if there is none.
    Camera* GetMainCamera() const;
    const std::vector<Camera*>& GetCameras() const { return cameras; }  // all cameras, the oldest first

private:
    friend class App;
    friend class Node;
    friend class Component;

    // The stages of a frame. The app calls them in this order.
    void Advance(float realSeconds);
    void RunStarts();
    void RunFixedSteps();
    void RunUpdates();
    void RunLateUpdates();
    void Layout();
    void Sweep();  // destroys the nodes and components for which Destroy or Remove was called

    void Finish(const std::vector<Component*>& gone);
    void RegisterComponent(Component& component);
    void QueueStart(Component& component);
    void Insert(std::vector<Component*>& list, Component& component);
    template <void (Component::*Step)()>
    void StepAll(const std::vector<Component*>& list, const char* what);

    App& app;
    std::string name;
    bool active = false, closing = false, paused = false;
    float fixedTime = 0;
    uint64_t nextAge = 0;
    Engine::Routines routines;
    std::vector<Camera*> cameras;
    std::vector<Component*> starting, fixedSteps, updates, lateUpdates;
    std::vector<std::unique_ptr<Node>> doomedNodes;
    std::vector<std::unique_ptr<Component>> doomedComponents;
    std::unique_ptr<Node> root;
};

}  // namespace Engine
