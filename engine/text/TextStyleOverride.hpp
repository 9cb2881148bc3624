#pragma once
#include <string>

namespace Engine {

// A member of the app that replaces the style of all texts, for players who find another font easier to read. If Style
// is empty, all labels keep their styles. A change takes effect in the next frame.
struct TextStyleOverride {
    std::string Style;
};

}  // namespace Engine
