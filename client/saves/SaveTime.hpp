#pragma once

namespace Gushmere::Client {

// Determines when a save must be on the disk. Soon means after a short time, without interrupting the game.
enum class SaveTime { Now, Soon };

}  // namespace Gushmere::Client
