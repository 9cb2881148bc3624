#pragma once
#include <nlohmann/json_fwd.hpp>

#include <string_view>

#include "engine/scene/Fields.hpp"

// Layout files, data/layouts/<path>.json: one node with its components and children.
//
//   { "id": "buyRig", "template": "widgets/price_button",
//     "anchorMin": [0, 1], "anchorMax": [0, 1], "pivot": [0, 1], "position": [40, -20], "size": [110, 110],
//     "components": { "BuyRigButton": { "ghostSprite": "hud/rig" } },
//     "parts": { "price": { "components": { "Label": { "fontSize": 32 } } } },
//     "children": [ { "id": "hint", "components": { "Label": { "text": "..." } } } ] }
//
// More of a node: "anchor" (both at once), "angle", "scale" (one number or two), "z", "layer", "order", "opacity",
// "renderLayer", "clips", "touchable", "active". With "template" the node starts as a copy of another file, what is
// written beside it comes on top, and "parts" changes nodes inside the copy by their ids.
namespace Engine {

class Node;

// Builds the file onto an empty node. Throws if the file is missing or no JSON; smaller faults are logged and skipped.
void BuildTemplate(Node& node, std::string_view path);
// The same, handing out the faults: for the content check.
void BuildTemplate(Node& node, std::string_view path, LayoutProblems& problems);

}  // namespace Engine
