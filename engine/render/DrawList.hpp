#pragma once
#include <cstdint>
#include <vector>

#include "engine/maths/Geometry.hpp"
#include "engine/scene/Node.hpp"

namespace Engine {

class Graphic;
class Scene;
class Touchable;

// All that is visible in some scenes, farthest first. One walk through the trees serves drawing and hit tests.
struct DrawItem {
    Node* At = nullptr;
    Graphic* Drawn = nullptr;  // may be null for a bare Touchable
    Touchable* Touched = nullptr;
    Scene* From = nullptr;
    int SceneRank = 0;  // later ones lie over earlier ones, whatever their orders
    int Layer = 0, Order = 0;
    float Z = 0, Opacity = 1;
    int RenderLayer = 0;
    uint32_t Index = 0;  // place in the tree
    bool OnScreen = false, TakesTouch = true, Clipped = false;
    Rect Clip;  // in the root's units: pixels on the screen, else world units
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
