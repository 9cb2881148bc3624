#pragma once
#include <nlohmann/json_fwd.hpp>

#include <string_view>

#include "engine/scene/Fields.hpp"

// Builds nodes from layout files, data/layouts/<path>.json. A file has one node with its components and children:
//
//   { "id": "buyRig", "template": "widgets/price_button",
//     "anchorMin": [0, 1], "anchorMax": [0, 1], "pivot": [0, 1], "position": [40, -20], "size": [110, 110],
//     "components": { "BuyRigButton": { "ghostSprite": "hud/rig" } },
//     "parts": { "price": { "components": { "Label": { "fontSize": 32 } } } },
//     "children": [ { "id": "hint", "components": { "Label": { "text": "..." } } } ] }
//
// A node can also have "anchor" (sets both anchors), "angle", "scale" (one number or two), "z", "layer", "order",
// "opacity", "renderLayer", "clips", "touchable" and "active". With "template" the node starts as a copy of another
// file. All its other entries change the copy, and "parts" changes nodes inside the copy by their ids.
namespace Engine {

class Node;

// Fills an empty node with the contents of a layout file. Throws if the file is missing or isn't JSON. Other mistakes
// are logged and skipped.
void BuildTemplate(Node& node, std::string_view path);
// Builds a template, and collects the mistakes in it instead of logging them. For tests.
void BuildTemplate(Node& node, std::string_view path, LayoutProblems& problems);

}  // namespace Engine
