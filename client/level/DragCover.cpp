/*
 * Compares the nodes under the pointer with the list from Begin; before Begin that list is empty
 * and nothing matches.
 */
#include "client/level/DragCover.hpp"

#include <algorithm>

#include "engine/input/Pointers.hpp"

namespace Gushmere::Client {

using namespace Engine;

bool DragCover::IsOver(Pointers& pointers, PixelPoint point) const {
    return std::ranges::any_of(pointers.GetNodesUnder(point), [this](const Node* node) {
        return std::ranges::find(known, node->Life()) != known.end();
    });
}

}  // namespace Gushmere::Client
