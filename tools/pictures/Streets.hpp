#pragma once
#include <string>

#include "engine/scene/Node.hpp"

namespace Gushmere::Campaign {
struct Campaign;
}

namespace Pictures {

// The main street of a campaign at an occasion, with what stands, is being built and lies empty by then.
void ShowStreet(Engine::Node& canvas, const Gushmere::Campaign::Campaign& campaign, int occasion);

}  // namespace Pictures
