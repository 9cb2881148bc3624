#include "engine/scene/Poses.hpp"

#include <algorithm>

#include "engine/scene/Scene.hpp"

namespace Engine {

Poses& Poses::Of(Scene& scene) { return scene.Members.GetOrAdd<Poses>(); }

void Poses::Set(const Node& node, const Pose& pose) {
    Clear(node);
    poses.emplace_back(&node, pose);
}

void Poses::Clear(const Node& node) {
    std::erase_if(poses, [&](const auto& one) { return one.first == &node; });
}

Poses::Change Poses::Find(const Node& node) const {
    Change all;
    for (const Node* at = &node; at; at = at->GetParent()) {
        const auto found = std::ranges::find(poses, at, &std::pair<const Node*, Pose>::first);
        if (found != poses.end()) {
            const Pose& pose = found->second;
            const Transform own{
                {pose.Scale.X, 0}, {0, pose.Scale.Y}, pose.Fixed - pose.Fixed * pose.Scale + pose.Shift};
            const Transform& place = at->GetTransform();
            all = {place * own * place.Inverse() * all.Place, all.Opacity * pose.Opacity};
        }
        // A canvas on the screen doesn't follow a node in the world.
        if (at->GetSpace() == Space::Screen && at->GetParent() && at->GetParent()->GetSpace() == Space::World) break;
    }
    return all;
}

}  // namespace Engine
