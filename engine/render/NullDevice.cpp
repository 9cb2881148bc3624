#include "engine/render/GraphicsDevice.hpp"

namespace Engine {

class NullDevice final : public GraphicsDevice {
public:
    void Draw(const FrameData& frame) override {
        if (!frame.Target) ++DrawnFrames;
        DrawCalls = frame.Commands.size();
    }
    Picture Read(const RenderTarget*, int width, int height) override { return Picture(width, height); }
    void Forget(const Texture&) override {}
    void Forget(const Mesh&) override {}
    void ForgetAll() override {}
    void SetSamples(int) override {}
};

std::unique_ptr<GraphicsDevice> MakeNullDevice() { return std::make_unique<NullDevice>(); }

}  // namespace Engine
