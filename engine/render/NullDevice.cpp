#include "engine/render/GraphicsDevice.hpp"

namespace Engine {

void Texture::Release() {
    if (device) device->Forget(*this);
}

Mesh::~Mesh() {
    if (device) device->Forget(*this);
}

class NullDevice final : public GraphicsDevice {
public:
    void Draw(const FrameData& frame) override {
        ++DrawnFrames;
        DrawCalls = frame.Commands.size();
    }
    Picture Read(const RenderTarget*, int width, int height) override { return Picture(width, height); }
    void Forget(const Texture&) override {}
    void Forget(const Mesh&) override {}
    void LoseEverything() override {}
};

std::unique_ptr<GraphicsDevice> MakeNullDevice() { return std::make_unique<NullDevice>(); }

}  // namespace Engine
