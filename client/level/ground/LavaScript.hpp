#pragma once
#include <memory>
#include <utility>
#include <vector>

#include "client/level/LevelView.hpp"
#include "engine/render/Image.hpp"
#include "engine/render/Texture.hpp"

namespace Gushmere::Client {

// Each pocket of lava: a picture baked from its triangles, which swims and glows, in a rim and its shadow.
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
    Engine::Image& ShowBaked(Engine::Node& parent, std::shared_ptr<Engine::Mesh> mesh);
    void Bake(const Baked& baked);
    std::vector<Baked> pictures;
    std::vector<std::pair<Engine::Handle<Engine::Node>, Engine::Rect>> pockets;  // each hides while it is buried
    bool mayBeSeen = true;                                                       // by now
};

}  // namespace Gushmere::Client
