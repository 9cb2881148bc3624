#include "engine/ui/ReachedLast.hpp"

#include "engine/scene/ComponentTypes.hpp"

namespace Engine {

ENGINE_COMPONENT(ReachedLast);

}  // namespace Engine
