#pragma once
#include <vector>

#include "engine/maths/Geometry.hpp"
#include "engine/scene/Handle.hpp"
#include "engine/scene/Scene.hpp"

namespace Engine {
class Pointers;
}

namespace Gushmere::Client {

// Who lets go over a button or a sign has changed his mind. One that came under his finger only while it was on its way
// says nothing: he meant the land.
class DragCover {
public:
    void Begin(Engine::Scene& scene);  // the finger sets out
    bool IsOver(Engine::Pointers& pointers, Engine::PixelPoint point) const;

private:
    std::vector<Engine::Handle<Engine::Node>> seen;  // then
};

}  // namespace Gushmere::Client
