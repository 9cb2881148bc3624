#pragma once
#include <memory>
#include <utility>
#include <vector>

#include "client/level/LevelView.hpp"
#include "engine/render/Image.hpp"
#include "engine/render/Texture.hpp"

namespace Gushmere::Client {

// Draws each pool of lava as a glowing, moving picture with a rim and a shadow. The picture is created from the pool's
// triangles.
class LavaScript : public LevelComponent {
public:
    void Created() override { CreateMesh(); }
    void CreateMesh();
    void Update() override;

private:
    struct Baked {
        std::unique_ptr<Engine::RenderTarget> Picture;
        std::shared_ptr<Engine::Mesh> Mesh;
        Engine::Rect Area;
    };
    void AddPocket(const LavaWell& well);
    Engine::Image& ShowBakedMesh(Engine::Node& parent, std::shared_ptr<Engine::Mesh> mesh);
    void Bake(const Baked& baked);
    std::vector<Baked> pictures;
    // Nodes that are hidden while earth covers their areas.
    std::vector<std::pair<Engine::Handle<Engine::Node>, Engine::Rect>> pockets;
    bool canBeVisible = true;  // whether any of the lava can be visible at the moment
};

}  // namespace Gushmere::Client
