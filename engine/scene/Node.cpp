/*
 * Keeps the tree of nodes, with parents owning their children, and derives from it which
 * components run and where nodes lie. Changes to the tree or to flags end in RefreshActive, which
 * updates activeInScene downwards and then calls Created, Enabled and Disabled. Places are
 * computed on demand by Place and cached until MarkMoved. Destroyed nodes and removed components
 * are handed to the scene's doomed lists rather than deleted on the spot, since their own methods
 * may still be running.
 */
#include "engine/scene/Node.hpp"

#include <algorithm>
#include <stdexcept>

#include "engine/app/App.hpp"
#include "engine/app/Guard.hpp"
#include "engine/render/Camera.hpp"
#include "engine/scene/Scene.hpp"
#include "engine/scene/Template.hpp"

namespace Engine {

std::string Node::GetPath() const { return parent ? parent->GetPath() + "/" + id : id; }

void Node::ThrowMissing(const char* type) const {
    throw std::runtime_error("node \"" + GetPath() + "\" has no component " + type);
}

// --- The tree

Node& Node::AddChild(std::string childId) {
    children.emplace_back(new Node(*scene, this, std::move(childId)));
    Node& child = *children.back();
    child.RefreshActive();
    return child;
}

Node& Node::AddTemplate(std::string_view path, std::string childId) {
    children.emplace_back(new Node(*scene, this, std::move(childId)));
    Node& child = *children.back();
    // Keeps the whole branch inactive while it is built, so that no component gets Created before
    // its fields and neighbours are there. RefreshActive below then wakes them together.
    child.building = true;
    try {
        BuildTemplate(child, path);
    } catch (...) {
        // Drops the half-built child, found by address because siblings may share its id.
        std::erase_if(children, [&](const auto& one) { return one.get() == &child; });
        throw;
    }
    child.building = false;
    child.RefreshActive();
    return child;
}

// Moves the node to the end of the next parent's children. With keepWorldPlace its origin stays
// where it was, but angle and scale are not corrected and follow the new parent.
void Node::SetParent(Node& next, bool keepWorldPlace) {
    for (const Node* at = &next; at; at = at->parent) {
        if (at == this) throw std::logic_error("node \"" + GetPath() + "\" can't lie below itself");
    }
    if (!parent || next.scene != scene) throw std::logic_error("node \"" + GetPath() + "\" can't leave its scene");
    if (destroyed) return;
    // Must be read before the parent changes.
    const Vec2 place = GetTransform().Origin;
    auto& siblings = parent->children;
    const auto here = siblings.begin() + static_cast<std::ptrdiff_t>(GetIndex());
    // Taking ownership first keeps the node alive through the erase, and also works if `next` is
    // the current parent.
    std::unique_ptr<Node> self = std::move(*here);
    siblings.erase(here);
    parent = &next;
    next.children.push_back(std::move(self));
    MarkMoved();
    if (keepWorldPlace) {
        const Transform outer = next.GetTransform();
        // The position is relative to an anchor, so it is shifted by a difference instead of being
        // set. Example: the origin was (10, 5), the new parent lies at (4, 0) without turn or
        // scale, and the node now lands at (14, 5). In the parent's coordinates that is (6, 5) -
        // (10, 5), so the position changes by (-4, 0).
        position += outer.Inverse() * place - outer.Inverse() * GetTransform().Origin;
        MarkMoved();
    }
    RefreshActive();
}

size_t Node::GetIndex() const {
    if (!parent) return 0;
    const auto& siblings = parent->children;
    const auto here =
        std::find_if(siblings.begin(), siblings.end(), [this](const auto& one) { return one.get() == this; });
    return static_cast<size_t>(here - siblings.begin());
}

void Node::SetIndex(size_t index) {
    // A destroyed node still has its parent pointer but is no longer among the siblings, so
    // GetIndex would return their count.
    if (!parent || destroyed) return;
    auto& siblings = parent->children;
    const size_t from = GetIndex();
    const size_t to = std::min(index, siblings.size() - 1);
    const auto at = [&](size_t i) { return siblings.begin() + static_cast<std::ptrdiff_t>(i); };
    // Rotating keeps the order of the others. In A B C D, moving A to 2 gives B C A D; moving D to
    // 1 gives A D B C.
    if (from < to) std::rotate(at(from), at(from + 1), at(to + 1));
    if (to < from) std::rotate(at(to), at(from), at(from + 1));
}

// Looks at direct children first, then depth-first below them. A child that owns its ids can be
// found itself, but names inside it stay hidden.
Node* Node::Local(std::string_view name) const {
    for (const auto& child : children) {
        if (child->id == name) return child.get();
    }
    for (const auto& child : children) {
        if (child->ownsIds) continue;
        if (Node* found = child->Local(name)) return found;
    }
    return nullptr;
}

// Each step of the path may skip levels, as Local searches deeper than the direct children. Only
// the first match of a step is followed.
Node* Node::Find(std::string_view path) const {
    const size_t slash = path.find('/');
    Node* found = Local(path.substr(0, slash));
    return !found || slash == std::string_view::npos ? found : found->Find(path.substr(slash + 1));
}

// Unlike Find, this also enters nodes that own their ids. Matches come in tree order, parents
// before children.
std::vector<Node*> Node::FindAll(std::string_view path) {
    const size_t slash = path.find('/');
    std::vector<Node*> found;
    for (const auto& child : children) {
        if (child->id == path.substr(0, slash)) {
            if (slash == std::string_view::npos) {
                found.push_back(child.get());
            } else {
                for (Node* inner : child->FindAll(path.substr(slash + 1))) found.push_back(inner);
                // The call above has searched everything below this child. Going on would find the
                // icon of a "row" inside another "row" twice for "row/icon".
                continue;
            }
        }
        for (Node* inner : child->FindAll(path)) found.push_back(inner);
    }
    return found;
}

// Searches from the nearest enclosing node that owns its ids outwards, up to the root of the file,
// so inner names hide outer ones. The root itself is tried last, by its id.
Node* Node::FindInFile(std::string_view path, Node& fileRoot) {
    if (path == ".") return this;
    for (Node* at = this; at; at = at->parent) {
        if (!at->ownsIds && at != &fileRoot) continue;
        if (Node* found = at->Find(path)) return found;
        if (at == &fileRoot) return at->id == path ? at : nullptr;
    }
    return nullptr;
}

void Node::Destroy() {
    if (destroyed) return;
    destroyed = true;
    // With the flag set, this turns the whole branch inactive, so Disabled runs while the node is
    // still in the tree. The index is looked up afterwards, as those calls may change the
    // siblings.
    RefreshActive();
    if (!parent) return;  // the root has no parent and is destroyed with its scene
    auto& siblings = parent->children;
    const auto here = siblings.begin() + static_cast<std::ptrdiff_t>(GetIndex());
    scene->doomedNodes.push_back(std::move(*here));
    siblings.erase(here);
}

// --- Components

void Node::Adopt(std::unique_ptr<Component> component) {
    Component& added = *component;
    components.push_back(std::move(component));
    scene->RegisterComponent(added);
    // In an inactive node, the component waits for RefreshActive to create it.
    if (!activeInScene) return;
    Create(added);
    RefreshComponent(added);
}

void Node::Remove(Component& component) {
    const auto here =
        std::find_if(components.begin(), components.end(), [&](const auto& one) { return one.get() == &component; });
    if (here == components.end()) return;
    component.SetEnabled(false);
    // Needed in addition to disabling, because RefreshComponent stops routines only if the node is
    // inactive.
    component.StopRoutines();
    scene->doomedComponents.push_back(std::move(*here));
    components.erase(here);
}

void Node::Create(Component& component) {
    if (component.state.Created) return;
    // Set before the call, so that a refresh triggered inside Created can't call it again.
    component.state.Created = true;
    CallGuarded("Created", [&] { component.Created(); });
}

void Node::RefreshComponent(Component& component) {
    const bool now = component.enabled && activeInScene && component.state.Created;
    if (now != component.state.Active) {
        component.state.Active = now;
        if (now) {
            CallGuarded("Enabled", [&] { component.Enabled(); });
            // Enabled may have switched the component off again; then Start isn't queued.
            if (component.state.Active) scene->QueueStart(component);
        } else {
            CallGuarded("Disabled", [&] { component.Disabled(); });
        }
    }
    // Disabling just the component leaves its routines running; hiding its node ends them.
    if (!activeInScene) component.StopRoutines();
}

void Node::SetActive(bool next) {
    if (active == next) return;
    active = next;
    RefreshActive();
}

// Changes only flags and calls no component, so the branch is consistent before any callback runs.
// The parent's flag must already be right.
void Node::UpdateActiveInScene() {
    activeInScene = active && !destroyed && !building && (parent ? parent->activeInScene : scene->active);
    for (const auto& child : children) child->UpdateActiveInScene();
}

void Node::RefreshActive() {
    const bool before = activeInScene;
    UpdateActiveInScene();
    if (activeInScene == before) return;
    // All components are created before any of them is enabled. The list is a copy, since the components' methods may
    // change the tree.
    const std::vector<Component*> all = GetAllBelow<Component>();
    for (Component* component : all) {
        // Checked again for each component, since an earlier Created may have hidden its node.
        if (component->node->activeInScene) Create(*component);
    }
    for (Component* component : all) component->node->RefreshComponent(*component);
}

// --- Place

void Node::MarkMoved() const {
    // This holds because Place asks the parent first. Only a screen canvas can be placed below an
    // outdated parent, and it doesn't depend on that parent.
    if (!placed) return;  // the positions of this node and its children are already outdated
    placed = false;
    for (const auto& child : children) child->MarkMoved();
}

void Node::Place() const {
    if (placed) return;
    placed = true;
    static const Rect nowhere;
    const bool starts = space == Space::Screen;  // a canvas on the screen is relative to the window, not to its parent
    const Rect& outer = parent && !starts ? parent->GetRect() : nowhere;
    const Vec2 low = outer.At(anchorMin), high = outer.At(anchorMax);
    // `size` is added to the span between the anchors. With low (-100, -50), high (100, 50), size
    // (-20, -10) and pivot (0.5, 0.5), `whole` is (180, 90), the rect starts at (-90, -45) and the
    // anchor is (0, 0). The rect is in the node's own coordinates, with the pivot at the origin.
    const Vec2 whole = high - low + size;
    rect = Rect::At(-(whole * pivot), whole);
    const Vec2 anchor = low + (high - low) * pivot;
    const Transform own = Transform::Of(anchor + position, angle, scale);
    onScreen = starts || (parent && parent->GetSpace() == Space::Screen);
    onCanvas = space.has_value() || (parent && parent->IsOnCanvas());
    transform = parent && !starts ? parent->GetTransform() * own : own;
}

const Rect& Node::GetRect() const {
    Place();
    return rect;
}

const Transform& Node::GetTransform() const {
    Place();
    return transform;
}

Space Node::GetSpace() const {
    Place();
    return onScreen ? Space::Screen : Space::World;
}

bool Node::IsOnCanvas() const {
    Place();
    return onCanvas;
}

PixelPoint Node::GetPixelPosition() const {
    const Vec2 origin = GetTransform().Origin;
    // Origins on the screen are already in pixels; world origins need the main camera, and without
    // one the result is a default point.
    if (GetSpace() == Space::Screen) return {origin.X, origin.Y};
    const Camera* camera = scene->GetMainCamera();
    return camera ? camera->ToPixels(origin) : PixelPoint{};
}

Vec2 Node::GetWorldPosition() const {
    const Vec2 origin = GetTransform().Origin;
    if (GetSpace() == Space::World) return origin;
    const Camera* camera = scene->GetMainCamera();
    return camera ? camera->ToWorld({origin.X, origin.Y}) : Vec2{};
}

void Node::SetWorldPosition(Vec2 value) {
    Vec2 target = value;
    if (GetSpace() == Space::Screen) {
        const Camera* camera = scene->GetMainCamera();
        if (!camera) return;
        const PixelPoint pixels = camera->ToPixels(value);
        target = {pixels.X, pixels.Y};
    }
    // A screen canvas ignores its parent's transform, so its position needs no conversion.
    const Transform inverse = parent && space != Space::Screen ? parent->GetTransform().Inverse() : Transform{};
    // Subtracting the current origin cancels the anchor's share: at position 3 with origin 13, a
    // target of 20 gives position 10.
    SetPosition(position + inverse * target - inverse * GetTransform().Origin);
}

Vec2 Node::FromPixels(PixelPoint point) const {
    Vec2 root{point.X, point.Y};
    if (GetSpace() == Space::World) {
        const Camera* camera = scene->GetMainCamera();
        if (!camera) return {};
        root = camera->ToWorld(point);
    }
    return GetTransform().Inverse() * root;
}

void Node::SetLayer(std::string_view sortingLayer) { layer = scene->GetApp().GetSortingLayer(sortingLayer); }

void Node::Arrange() {
    if (!activeInScene) return;
    // Children go first, so a parent's Layout sees their finished arrangement. Both loops use
    // indices because Layout may add nodes or components, which would invalidate iterators.
    for (size_t i = 0; i < children.size(); ++i) children[i]->Arrange();
    for (size_t i = 0; i < components.size(); ++i) {
        Component& component = *components[i];
        if (component.state.HasLayout && component.IsActive()) CallGuarded("Layout", [&] { component.Layout(); });
    }
}

}  // namespace Engine
