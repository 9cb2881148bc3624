#pragma once
#include <string>

namespace Engine {

// Among the app's members: one style in place of all others, for players who read it better. Empty: none. Labels follow
// it from the next frame on.
struct EveryText {
    std::string Style;
};

}  // namespace Engine
