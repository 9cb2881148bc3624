#pragma once
#include "core/multiplayer/Endpoints.hpp"

// What developers ask the server inside their own game. All others answer that there is nothing there.
namespace Gushmere::Multiplayer {

// clang-format off
#define GUSHMERE_CHEAT_ENDPOINTS(E) \
    E(CheatMoney,                    GetOnce, "/campaign/{game}/cheatmoney?who",            User,   Nothing, Nothing)
// clang-format on

namespace Endpoints {
#define GUSHMERE_DECLARE_ENDPOINT(Name, Method, Path, May, Request, Answer) \
    inline constexpr Endpoint<Request, Answer> Name{#Name, Verb::Method, Path, Who::May};
GUSHMERE_CHEAT_ENDPOINTS(GUSHMERE_DECLARE_ENDPOINT)
#undef GUSHMERE_DECLARE_ENDPOINT
}  // namespace Endpoints

}  // namespace Gushmere::Multiplayer
