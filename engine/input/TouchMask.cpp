/*
 * Sets up TouchMask, which blocks touches outside its hole, as a component.
 */
#include "engine/input/TouchMask.hpp"

#include "engine/scene/ComponentTypes.hpp"

namespace Engine {

ENGINE_COMPONENT(TouchMask);

}  // namespace Engine
