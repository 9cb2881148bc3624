#pragma once
#include <utility>
#include <vector>

#include "engine/maths/Geometry.hpp"

namespace Engine {

class Node;
class Scene;

// Changes how a node and everything below it are drawn, for short animations. The node isn't moved: touches, layouts
// and other code only know its real place.
struct Pose {
    Vec2 Shift, Scale{1, 1};
    float Opacity = 1;
    Vec2 Fixed;  // the point that Scale doesn't move; like Shift, it is in the node's own space
};

// The poses of a scene's nodes. Most of the time, there are none.
class Poses {
public:
    static Poses& Of(Scene& scene);

    void Set(const Node& node, const Pose& pose);
    void Clear(const Node& node);  // must be called before the node is destroyed

    struct Change {
        Transform Place;  // applied after the node's own transform
        float Opacity = 1;
    };
    // Combines the poses of this node and its parents.
    Change Find(const Node& node) const;
    bool IsEmpty() const { return poses.empty(); }

private:
    std::vector<std::pair<const Node*, Pose>> poses;
};

}  // namespace Engine
