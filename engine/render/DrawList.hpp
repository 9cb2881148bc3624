#pragma once
#include <cstdint>
#include <vector>

#include "engine/maths/Geometry.hpp"
#include "engine/scene/Node.hpp"

namespace Engine {

class Graphic;
class Scene;
class Touchable;

// A visible node of an open scene. Lists of these items are ordered from back to front, and used both for drawing and
// for hit tests.
struct DrawItem {
    Node* At = nullptr;
    Graphic* Drawn = nullptr;  // null for a Touchable without a Graphic
    Touchable* Touched = nullptr;
    Scene* From = nullptr;
    int SceneRank = 0;  // later scenes are in front of earlier ones, whatever the order of their nodes
    int Layer = 0, Order = 0;
    float Z = 0, Opacity = 1;
    int RenderLayer = 0;
    uint32_t Index = 0;  // number of the item in tree order, where parents precede their children
    bool OnScreen = false, TakesTouch = true, Clipped = false;
    Rect Clip;  // in pixels for nodes on the screen, otherwise in world units
};

class DrawList {
public:
    void Clear() {
        Items.clear();
        scenes = 0;
    }
    void Add(Scene& scene);
    void Sort();
    std::vector<DrawItem> Items;

private:
    void Walk(Node& node, DrawItem inherited);
    int scenes = 0;
};

}  // namespace Engine
