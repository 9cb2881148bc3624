#include "engine/render/DrawList.hpp"

#include <algorithm>

#include "engine/input/Touchable.hpp"
#include "engine/render/Graphic.hpp"
#include "engine/scene/Scene.hpp"

namespace Engine {

void DrawList::Add(Scene& scene) {
    if (!scene.IsActive()) return;
    DrawItem start;
    start.From = &scene;
    start.SceneRank = scenes++;
    Walk(scene.GetRoot(), start);
}

void DrawList::Walk(Node& node, DrawItem inherited) {
    if (!node.activeInScene) return;
    if (node.layer != Node::Inherited) inherited.Layer = node.layer;
    if (node.order != Node::Inherited) inherited.Order = node.order;
    if (node.renderLayer != Node::Inherited) inherited.RenderLayer = node.renderLayer;
    inherited.Z += node.z;
    inherited.Opacity *= node.opacity;
    inherited.TakesTouch &= node.touchable;
    inherited.OnScreen = node.GetSpace() == Space::Screen;
    if (node.space == Space::Screen) inherited.Clipped = false;
    inherited.At = &node;
    DrawItem item = inherited;
    for (const auto& component : node.components) {
        if (!component->IsActive()) continue;
        if (component->state.IsTouchable) item.Touched = static_cast<Touchable*>(component.get());
        if (!component->state.IsGraphic) continue;
        if (item.Drawn) {  // several graphics on the same node are drawn in order of creation
            item.Index = static_cast<uint32_t>(Items.size());
            Items.push_back(item);
        }
        item.Drawn = static_cast<Graphic*>(component.get());
    }
    if (item.Drawn || item.Touched) {
        item.Index = static_cast<uint32_t>(Items.size());
        Items.push_back(item);
    }
    if (node.clips) {
        const Rect own = node.GetTransform().Around(node.GetRect());
        inherited.Clip = inherited.Clipped ? inherited.Clip.Intersection(own) : own;
        inherited.Clipped = true;
    }
    for (const auto& child : node.children) Walk(*child, inherited);
}

void DrawList::Sort() {
    std::sort(Items.begin(), Items.end(), [](const DrawItem& a, const DrawItem& b) {
        if (a.OnScreen != b.OnScreen) return b.OnScreen;
        if (a.SceneRank != b.SceneRank) return a.SceneRank < b.SceneRank;
        if (a.Layer != b.Layer) return a.Layer < b.Layer;
        if (a.Order != b.Order) return a.Order < b.Order;
        if (a.Z != b.Z) return a.Z > b.Z;
        return a.Index < b.Index;
    });
}

}  // namespace Engine
