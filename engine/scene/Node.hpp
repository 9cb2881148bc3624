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

// One place in the tree, for a thing in the world as for a widget. Its parent owns it, and it owns its children and
// components.
//
// Place: the node's pivot lies at Position, counted from the parent's anchor. An anchor is a fraction of the parent's
// rectangle; two different anchors stretch the node between them, and Size is added to that span. Things in the world
// leave anchors and size alone: then Position simply counts from the parent.
//
// Draw order: sorting layer, then order (higher is nearer), then Z (smaller is nearer), then the tree (later is
// nearer). Layer and order come from the parent unless set. What lies nearer is also hit first.
class Node final : public Tracked {
public:
    const std::string& GetId() const { return id; }
    void SetId(std::string next) { id = std::move(next); }
    // For messages: "hud/buyRig/price".
    std::string GetPath() const;
    Scene& GetScene() const { return *scene; }

    // --- The tree
    Node* GetParent() const { return parent; }
    size_t ChildCount() const { return children.size(); }
    Node& GetChild(size_t index) const { return *children.at(index); }
    Node& AddChild(std::string id = {});
    // Makes a copy of a layout file, e.g. AddTemplate("widgets/price_button"). Throws if there is no such file.
    Node& AddTemplate(std::string_view path, std::string id = {});
    template <class T>
    T& AddTemplate(std::string_view path) {
        return AddTemplate(path).template Require<T>();
    }
    // Keeps its place relative to the new parent, or on the screen.
    void SetParent(Node& next, bool keepWorldPlace = false);
    size_t GetIndex() const;
    void SetIndex(size_t index);  // among its siblings; past the end means last

    // The node of this id in the same file; "buyRig/price" looks into the copied template "buyRig". Null if absent.
    Node* Find(std::string_view path) const;
    template <class T>
    T* Find(std::string_view path) const {
        Node* found = Find(path);
        return found ? found->Get<T>() : nullptr;
    }

    // All of this path below, inside copied templates as well. For tests and tools.
    std::vector<Node*> FindAll(std::string_view path);
    // The ids below are its own, as in a copied template: others may use them as well.
    void SetOwnsIds(bool value) { isFileRoot = value; }
    // What a layout's reference means: "." is this node; else the id is sought inside this node if it is a copied
    // template, then in the files around it, up to `fileRoot`.
    Node* FindInFile(std::string_view path, Node& fileRoot);

    // At the end of the frame. It leaves layout, hit tests, look-ups and the picture at once.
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
    // Only of this very type, not of one derived from it.
    template <class T>
    T* GetExactly() const {
        for (const auto& component : components) {
            Component& found = *component;
            if (typeid(found) == typeid(T)) return static_cast<T*>(&found);
        }
        return nullptr;
    }
    // Throws, naming the node, if it has none.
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
    // This node's and those below it, hidden ones as well, in the tree's order.
    template <class T>
    std::vector<T*> GetAllBelow() const {
        std::vector<T*> found;
        Collect(found);
        return found;
    }
    // Destroys one component at the end of the frame.
    void Remove(Component& component);

    // --- Visibility. A hidden node's components sleep, and those of everything below it.
    void SetActive(bool active);
    bool IsActive() const { return active; }                // its own switch
    bool IsActiveInScene() const { return activeInScene; }  // and those of all above it

    // --- Place
    Vec2 GetPosition() const { return position; }
    void SetPosition(Vec2 value) { Set(position, value); }
    float GetAngle() const { return angle; }
    void SetAngle(float degrees) { Set(angle, degrees); }
    Vec2 GetScale() const { return scale; }
    void SetScale(Vec2 value) { Set(scale, value); }
    void SetScale(float value) { Set(scale, Vec2{value, value}); }
    float GetZ() const { return z; }
    void SetZ(float value) { z = value; }  // never moves or scales anything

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

    // Its rectangle in its own space, where the pivot is 0,0. Empty for plain things in the world.
    const Rect& GetRect() const;
    // From its own space to the root's: world units, or pixels for what is on the screen.
    const Transform& GetTransform() const;
    Space GetSpace() const;
    // Whether it is a part of the interface, on the screen or on a canvas in the world.
    bool IsOnCanvas() const;

    // In the world, whatever the node is: for a widget on the screen, the point under it in the main camera.
    Vec2 GetWorldPosition() const;
    void SetWorldPosition(Vec2 value);
    PixelPoint GetPixelPosition() const;  // through the main camera for things in the world
    // From pixels to this node's own space.
    Vec2 FromPixels(PixelPoint point) const;

    // --- Drawing, for this node and all below it
    void SetLayer(std::string_view sortingLayer);  // one of App's sorting layers; throws for another name
    void SetOrder(int value) { order = value; }
    void InheritOrder() { layer = order = Inherited; }
    float GetOpacity() const { return opacity; }
    void SetOpacity(float value) { opacity = value; }
    // Draws and takes touches only inside this node's rectangle.
    void SetClips(bool value) { clips = value; }
    // Whether this node and those below it can be touched.
    void SetTouchable(bool value) { touchable = value; }
    // Places it and all below it now, instead of at the end of the frame: for who needs a size at once.
    void ArrangeNow() { Arrange(); }
    // Which cameras see it: 0 is the usual layer, 0 to 31.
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
    void SpreadActive();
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
    bool isFileRoot = false;     // a copied template: ids below it are its own
    std::optional<Space> space;  // set by a canvas

    mutable bool placed = false;  // rect, transform and onScreen are up to date; then those of the parent are, too
    mutable bool onScreen = false, onCanvas = false;
    mutable Rect rect;
    mutable Transform transform;
};

template <class T, class SetUp>
T& Node::Add(SetUp setUp) {
    static_assert(std::is_base_of_v<Component, T>);
    auto made = std::make_unique<T>();
    T& component = *made;
    // A type that doesn't override a step still has the base's member, whose pointer is of the base's type.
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
