/*
 * Renders the caster into a sharp temporary picture, blurs that into a cached one, and then draws
 * only the cached picture, tinted with the shadow colour. A changed `Cast` takes effect at the
 * next `Redraw`.
 */
#include "client/level/ground/SoftShadow.hpp"

#include <cmath>

#include "client/foundation/looks/Palettes.hpp"
#include "engine/app/App.hpp"

namespace Gushmere::Client {

using namespace Engine;

void SoftShadow::Created() {
    Tint = Palettes::Instance()->Get("level", "Shadow");
    Listen(GetApp().Renderer.PicturesLost, &SoftShadow::Redraw);
    Redraw();
}

void SoftShadow::Redraw() {
    // Allows the component to be created before its caster and area are set; nothing is drawn
    // until a later `Redraw`.
    if (!Cast || Area.IsEmpty()) return;
    // Rounded up so the picture is not too small: 3.1 units at 8 pixels per unit give 25 pixels.
    const int width = static_cast<int>(std::ceil(Area.Width() * PixelsPerUnit));
    const int height = static_cast<int>(std::ceil(Area.Height() * PixelsPerUnit));
    if (!shadow || shadow->Width != width || shadow->Height != height) {
        shadow = std::make_unique<RenderTarget>(width, height);
    }
    RenderTarget sharp(width, height);
    Renderer& renderer = GetApp().Renderer;
    renderer.Bake(sharp, Area, Cast);
    renderer.Bake(*shadow, Area, [&](Painter& painter) {
        painter.SetEffect(Effect::Blur(Softness * PixelsPerUnit));
        painter.DrawSprite(sharp.GetSprite(), Area, {});
    });
}

void SoftShadow::Draw(Painter& painter) {
    if (!shadow) return;
    painter.DrawSprite(shadow->GetSprite(), Area, Tint);
}

}  // namespace Gushmere::Client
