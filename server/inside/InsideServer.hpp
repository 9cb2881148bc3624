#pragma once
#include <functional>
#include <memory>
#include <string>

#include "engine/net/Http.hpp"

namespace Gushmere::Server {

// The address of the server inside the game, for a single player without a network:
// app.Http.SetTransport(InsideAddress, ...). The server starts with the first request and uses its own threads, so the
// game never waits for it.
inline constexpr const char* InsideAddress = "local://server";

// Creates the server that runs inside the game. Its files are in `folder`, the game's data is in `dataFolder`. If a
// file was damaged, `tell` is called with the key of a text for the player. `mayCheat` allows developers to use cheats.
std::unique_ptr<Engine::HttpTransport> MakeInsideServer(std::string folder, std::string dataFolder,
                                                        std::function<void(const char* textKey)> tell = {},
                                                        bool mayCheat = false);

}  // namespace Gushmere::Server
