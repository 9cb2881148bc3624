#include "engine/render/MeshGraphic.hpp"

#include "engine/scene/ComponentTypes.hpp"

namespace Engine {

ENGINE_COMPONENT(MeshGraphic);

}  // namespace Engine
