#include "engine/ui/Button.hpp"

#include "engine/scene/ComponentTypes.hpp"

namespace Engine {

ENGINE_COMPONENT(Button);

}  // namespace Engine
