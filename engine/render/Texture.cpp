#include "engine/render/Texture.hpp"

#include <algorithm>

#include "engine/render/GraphicsDevice.hpp"

namespace Engine {

void Texture::Release() {
    if (device) device->Forget(*this);
}

void Texture::Changed(int x, int y, int width, int height) {
    const bool none = dirtyRight <= dirtyLeft;
    dirtyLeft = none ? x : std::min(dirtyLeft, x);
    dirtyTop = none ? y : std::min(dirtyTop, y);
    dirtyRight = std::min(Width, std::max(dirtyRight, x + width));
    dirtyBottom = std::min(Height, std::max(dirtyBottom, y + height));
    revision = NextRevision();
}

RenderTarget::RenderTarget(int width, int height, int samples)
    : Texture(std::max(1, width), std::max(1, height), {}), Samples(samples) {
    whole.Size = {static_cast<float>(Width), static_cast<float>(Height)};
    whole.Parts.push_back({this, {{0, 0}, {1, 1}}, {{0, 0}, {1, 1}}});
}

RenderTarget::~RenderTarget() { Release(); }

}  // namespace Engine
