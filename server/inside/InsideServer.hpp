#pragma once
#include <functional>
#include <memory>
#include <string>

#include "engine/net/Http.hpp"

namespace Gushmere::Server {

// The server that lives inside the game, for one player without network: app.Http.SetTransport(InsideAddress, ...). It
// begins with the first request, on threads of its own: the game never waits for it.
inline constexpr const char* InsideAddress = "local://server";

// Its files lie in `folder`; `dataFolder` is the game's. `tell` hears, by the key of a text for the player, what became
// of a damaged file. Developers may cheat there.
std::unique_ptr<Engine::HttpTransport> MakeInsideServer(std::string folder, std::string dataFolder,
                                                        std::function<void(const char* textKey)> tell = {},
                                                        bool mayCheat = false);

}  // namespace Gushmere::Server
