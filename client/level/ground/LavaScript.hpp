#pragma once
#include <memory>
#include <vector>

#include "client/level/LevelView.hpp"
#include "engine/render/Image.hpp"
#include "engine/render/Texture.hpp"

namespace Gushmere::Client {

// Each pocket of lava: a picture baked from its triangles, which swims and glows.
class LavaScript : public LevelComponent {
public:
    void Created() override { CreateMesh(); }
    void Update() override;
    void CreateMesh();

private:
    struct Pocket {
        std::unique_ptr<Engine::RenderTarget> Baked;
        std::shared_ptr<Engine::Mesh> Mesh;
        Engine::Rect Area;
        Engine::Handle<Engine::Image> Shown;
    };
    void Bake(const Pocket& pocket);
    std::vector<Pocket> pockets;
};

}  // namespace Gushmere::Client
