#pragma once
#include <string>
#include <string_view>

#include "engine/scene/Component.hpp"
#include "engine/scene/Fields.hpp"

namespace Engine {

class ClipPlayer;
class Image;

// A person, animal or machine of the art that is cut into parts: a node with an Image for each, drawn back to front and
// standing on this node's pivot. A ClipPlayer beside it moves them. To turn it round, give its node a negative x scale.
class Figure : public Component {
public:
    GUSHMERE_MEMBERS((std::string, Name),  // "people/mayor": see data/art/README.md
                     (Color, Tint))        // of all parts, when they are made

    // Another look: parts of the same name stay the same nodes, hidden or not, and move to their new places.
    void SetName(std::string name);
    // Null if it has none of this name, as a lip without a moustache.
    Node* GetPart(std::string_view id) const;

    ClipPlayer& GetPlayer() const;  // the one beside it, that it needs to move

    void Created() override { Build(); }

private:
    void Build();
    Handle<Node> parts;
};

// How many pixels of the art fill a unit of this node's space: see Texture.hpp.
float GetPicturePixelsPerUnit(const Node& node);
// How long a motion went on in this frame. What is in the world stands still while its scene is paused.
float GetMotionTime(const Component& motion, bool realTime);

}  // namespace Engine
