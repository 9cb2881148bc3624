#pragma once

namespace Engine {

// Returns true on phones and tablets, where the game fills the screen, has no mouse and runs on a battery.
bool IsPhone();

}  // namespace Engine
