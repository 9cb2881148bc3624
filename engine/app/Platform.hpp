#pragma once

namespace Engine {

// Whether the game runs on a phone or tablet: no window of its own size there, no mouse, and a battery.
bool IsPhone();

}  // namespace Engine
