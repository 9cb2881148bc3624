#pragma once
#include <span>
#include <string>
#include <vector>

#include "engine/app/Window.hpp"

namespace Gushmere::Client {

struct Resolution {
    Engine::WindowSize Size;
    const char* Ratio;
    std::string GetLabel() const;  // returns the size and the aspect ratio as text
    // Returns the standard window sizes that fit on a display with these modes. Width and height are compared
    // separately.
    static std::vector<Resolution> FindAvailable(std::span<const Engine::WindowSize> displaySizes);
};

}  // namespace Gushmere::Client
