#pragma once
#include <string>
#include <string_view>

#include "engine/scene/Component.hpp"
#include "engine/scene/Fields.hpp"

namespace Engine {

class ClipPlayer;
class Image;

// Shows a person, animal or machine that consists of several parts, each with a node and an Image. The figure stands on
// its node's pivot. A ClipPlayer on the same node animates it. To mirror it, give the node a negative x scale.
class Figure : public Component {
public:
    GUSHMERE_MEMBERS((std::string, Name),  // name of the figure, such as "people/mayor": see data/art/README.md
                     (Color, Tint))        // initial tint of all parts

    // Shows another figure. If both figures have a part with the same name, its node is kept and moves to its new
    // place.
    void SetName(std::string name);
    // Returns the part with this name, or null if the figure has none.
    Node* GetPart(std::string_view id) const;

    ClipPlayer& GetPlayer() const;  // the ClipPlayer on the same node

    void Created() override { Build(); }

private:
    void Build();
    Handle<Node> parts;
};

// Returns how many pixels of a picture fill a unit in this node's space.
float GetPicturePixelsPerUnit(const Node& node);
// Returns by how many seconds an animation advances in this frame. In a paused scene, only canvases are animated.
float GetMotionTime(const Component& motion, bool realTime);

}  // namespace Engine
