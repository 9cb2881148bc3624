#include "client/foundation/looks/PaperText.hpp"

#include <cmath>

namespace Gushmere::Client {

// Returns the brightness that people perceive, from 0 to 1, as the contrast formula of the web's guidelines uses it.
static float GetLuminance(const Engine::Color& color) {
    const auto linear = [](float part) {
        return part <= 0.03928f ? part / 12.92f : std::pow((part + 0.055f) / 1.055f, 2.4f);
    };
    return 0.2126f * linear(color.R) + 0.7152f * linear(color.G) + 0.0722f * linear(color.B);
}

Engine::Color DarkenForPaper(Engine::Color color) {
    constexpr float Paper = 0.8f, Contrast = 4.6f, Darkest = (Paper + 0.05f) / Contrast - 0.05f;
    constexpr float Step = 0.97f;
    while (GetLuminance(color) > Darkest) color = color * Engine::Color{Step, Step, Step, 1};
    return color;
}

}  // namespace Gushmere::Client
