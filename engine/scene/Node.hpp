#pragma once
#include <climits>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <vector>

#include "engine/maths/Geometry.hpp"
#include "engine/scene/Component.hpp"
#include "engine/scene/Handle.hpp"

namespace Engine {

class Graphic;
class Touchable;

enum class Space { World, Screen };

// A node of the scene tree, for objects in the world and for widgets alike. Nodes are owned by their parent, and own
// their children and components.
//
// Place: Position is the place of the node's pivot, relative to an anchor. An anchor is a fraction of the parent's
// rectangle. If its two anchors differ, the node is stretched between them, and Size is added to that span. Objects in
// the world usually have no anchors or size: then Position is relative to the parent.
//
// Drawing order: by sorting layer, then order (higher in front), then Z (smaller in front), then tree order (later in
// front). Layer and order are inherited from the parent unless set. Touches reach the frontmost node first.
class Node final : public Tracked {
public:
    const std::string& GetId() const { return id; }
    void SetId(std::string next) { id = std::move(next); }
    // Returns the ids from the root to this node, such as "hud/buyRig/price", for use in messages.
    std::string GetPath() const;
    Scene& GetScene() const { return *scene; }

    // --- The tree
    Node* GetParent() const { return parent; }
    size_t ChildCount() const { return children.size(); }
    Node& GetChild(size_t index) const { return *children.at(index); }
    Node& AddChild(std::string id = {});
    // Adds a copy of a layout file, such as "widgets/price_button". Throws if there is no such file.
    Node& AddTemplate(std::string_view path, std::string id = {});
    template <class T>
    T& AddTemplate(std::string_view path) {
        return AddTemplate(path).template Require<T>();
    }
    // Moves the node to another parent. By default, the node keeps its position relative to the parent. If
    // `keepWorldPlace` is true, it keeps its position in the scene.
    void SetParent(Node& next, bool keepWorldPlace = false);
    size_t GetIndex() const;
    void SetIndex(size_t index);  // moves the node to this position among its siblings, or to the end

    // Finds a node of the same layout file by its id. "buyRig/price" searches inside the template "buyRig". Returns
    // null if there is none.
    Node* Find(std::string_view path) const;
    template <class T>
    T* Find(std::string_view path) const {
        Node* found = Find(path);
        return found ? found->Get<T>() : nullptr;
    }

    // Finds all nodes with this path below this node, even inside templates. For tests and tools.
    std::vector<Node*> FindAll(std::string_view path);
    // If true, the ids of this node's descendants are separate, as in a template: the same ids may exist outside this
    // node.
    void SetOwnsIds(bool value) { ownsIds = value; }
    // Resolves a reference in a layout. "." is this node. Other ids are searched inside this node if it is a template,
    // then in the files around it up to `fileRoot`.
    Node* FindInFile(std::string_view path, Node& fileRoot);

    // Destroys the node at the end of the frame. Until then, the node already counts as missing: it isn't drawn,
    // touched or found.
    void Destroy();
    bool IsDestroyed() const { return destroyed; }

    // --- Components
    // `setUp` may set fields before Created runs.
    template <class T, class SetUp>
    T& Add(SetUp setUp);
    template <class T>
    T& Add() {
        return Add<T>([](T&) {});
    }
    template <class T>
    T* Get() const {
        for (const auto& component : components) {
            if (T* found = dynamic_cast<T*>(component.get())) return found;
        }
        return nullptr;
    }
    // Returns the component of exactly this type, not of a derived one. Null if there is none.
    template <class T>
    T* GetExactly() const {
        for (const auto& component : components) {
            Component& found = *component;
            if (typeid(found) == typeid(T)) return static_cast<T*>(&found);
        }
        return nullptr;
    }
    // Returns the component of this type. Throws an exception with the node's path if there is none.
    template <class T>
    T& Require() const {
        if (T* found = Get<T>()) return *found;
        ThrowMissing(typeid(T).name());
    }
    template <class T>
    T* GetInParents() const {
        for (const Node* at = this; at; at = at->parent) {
            if (T* found = at->Get<T>()) return found;
        }
        return nullptr;
    }
    // Returns the components of this node and all nodes below it in tree order, including hidden ones.
    template <class T>
    std::vector<T*> GetAllBelow() const {
        std::vector<T*> found;
        Collect(found);
        return found;
    }
    // Destroys the component at the end of the frame. The node stays.
    void Remove(Component& component);

    // --- Visibility. The components of a hidden node and of all nodes below it are inactive.
    void SetActive(bool active);
    bool IsActive() const { return active; }                // as set by SetActive, even if a parent is hidden
    bool IsActiveInScene() const { return activeInScene; }  // true if this node and all its parents are active

    // --- Place
    Vec2 GetPosition() const { return position; }
    void SetPosition(Vec2 value) { Set(position, value); }
    float GetAngle() const { return angle; }
    void SetAngle(float degrees) { Set(angle, degrees); }
    Vec2 GetScale() const { return scale; }
    void SetScale(Vec2 value) { Set(scale, value); }
    void SetScale(float value) { Set(scale, Vec2{value, value}); }
    void SetZ(float value) { z = value; }  // only influences the drawing order

    Vec2 GetSize() const { return size; }
    void SetSize(Vec2 value) { Set(size, value); }
    Vec2 GetPivot() const { return pivot; }
    void SetPivot(Vec2 value) { Set(pivot, value); }
    Vec2 GetAnchorMin() const { return anchorMin; }
    Vec2 GetAnchorMax() const { return anchorMax; }
    void SetAnchors(Vec2 min, Vec2 max) {
        Set(anchorMin, min);
        Set(anchorMax, max);
    }

    // Returns the node's rectangle in its own space, with the pivot at 0,0. Empty for nodes without a size.
    const Rect& GetRect() const;
    // The transform from the node's own space to world units, or to pixels for nodes on the screen.
    const Transform& GetTransform() const;
    Space GetSpace() const;
    // Returns true if the node is part of a canvas, on the screen or in the world.
    bool IsOnCanvas() const;

    // Returns the node's position in the world. For a node on the screen, this is the point of the world that the main
    // camera shows at the node's place.
    Vec2 GetWorldPosition() const;
    void SetWorldPosition(Vec2 value);
    PixelPoint GetPixelPosition() const;  // for a node in the world, its position as seen by the main camera
    // Converts a pixel to the node's own space.
    Vec2 FromPixels(PixelPoint point) const;

    // --- Drawing, for this node and all below it
    void SetLayer(std::string_view sortingLayer);  // throws if the name isn't one of AppOptions::SortingLayers
    void SetOrder(int value) { order = value; }
    float GetOpacity() const { return opacity; }
    void SetOpacity(float value) { opacity = value; }
    // If true, everything below this node is only visible and touchable inside this node's rectangle.
    void SetClips(bool value) { clips = value; }
    // If false, neither this node nor any node below it reacts to touches.
    void SetTouchable(bool value) { touchable = value; }
    // Updates the layout of this node and all nodes below it immediately, for code that needs a size before the end of
    // the frame.
    void ArrangeNow() { Arrange(); }
    // Sets the render layer, from 0 (the default) to 31. Cameras can hide certain layers.
    void SetRenderLayer(int value) { renderLayer = value; }

private:
    friend class Scene;
    friend class Component;
    friend class TemplateLoader;
    friend class DrawList;
    friend class Canvas;

    static constexpr int Inherited = INT_MIN;

    Node(Scene& scene, Node* parent, std::string id) : id(std::move(id)), scene(&scene), parent(parent) {}

    Node* Local(std::string_view name) const;
    template <class T>
    void Collect(std::vector<T*>& found) const {
        for (const auto& component : components) {
            if (T* one = dynamic_cast<T*>(component.get())) found.push_back(one);
        }
        for (const auto& child : children) {
            if (!child->destroyed) child->Collect(found);
        }
    }
    [[noreturn]] void ThrowMissing(const char* type) const;
    void Adopt(std::unique_ptr<Component> component);
    void Create(Component& component);
    void RefreshComponent(Component& component);
    void UpdateActiveInScene();
    void RefreshActive();
    void Arrange();
    void MarkMoved() const;
    void Place() const;
    template <class T>
    void Set(T& field, const T& value) {
        if (field == value) return;
        field = value;
        MarkMoved();
    }

    std::string id;
    Scene* scene;
    Node* parent;
    std::vector<std::unique_ptr<Node>> children;
    std::vector<std::unique_ptr<Component>> components;

    Vec2 position, scale{1, 1}, size, pivot{0.5f, 0.5f}, anchorMin{0.5f, 0.5f}, anchorMax{0.5f, 0.5f};
    float angle = 0, z = 0, opacity = 1;
    int layer = Inherited, order = Inherited, renderLayer = Inherited;
    bool active = true, activeInScene = false, destroyed = false, building = false;
    bool clips = false, touchable = true;
    bool ownsIds = false;        // whether ids below this node are separate from those outside
    std::optional<Space> space;  // the coordinate space, if a canvas has set it for this node and those below

    mutable bool placed = false;  // whether the fields below are up to date for this node and its parent
    mutable bool onScreen = false, onCanvas = false;
    mutable Rect rect;
    mutable Transform transform;
};

template <class T, class SetUp>
T& Node::Add(SetUp setUp) {
    static_assert(std::is_base_of_v<Component, T>);
    auto made = std::make_unique<T>();
    T& component = *made;
    // For a method that T doesn't override, &T::Method is a pointer to a member of Component.
    using Base = void (Component::*)();
    component.state.HasFixedStep = !requires { requires std::is_same_v<decltype(&T::FixedStep), Base>; };
    component.state.HasUpdate = !requires { requires std::is_same_v<decltype(&T::Update), Base>; };
    component.state.HasLateUpdate = !requires { requires std::is_same_v<decltype(&T::LateUpdate), Base>; };
    component.state.HasLayout = !requires { requires std::is_same_v<decltype(&T::Layout), Base>; };
    component.state.IsGraphic = std::is_base_of_v<Graphic, T>;
    component.state.IsTouchable = std::is_base_of_v<Touchable, T>;
    component.node = this;
    setUp(component);
    Adopt(std::move(made));
    return component;
}

}  // namespace Engine
