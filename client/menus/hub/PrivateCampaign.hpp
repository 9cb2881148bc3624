#pragma once
#include <array>
#include <string>
#include <vector>

#include "core/multiplayer/MatchMessages.hpp"

namespace Gushmere::Client {

// The campaign that a player chooses for himself and his friends.
struct PrivateCampaign {
    struct Kind {
        const char *Name, *Province;  // whose picture it bears
    };
    static constexpr std::array<Kind, 3> Kinds{
        {{"gushmere_mpmap", "plains"}, {"gushmere", "fertile"}, {"vantrel", "volcano"}}};
    static constexpr std::array<int, 3> Difficulties{10, 20, 30};  // how well the game itself plays

    size_t Chosen = 0;
    int Difficulty = 20;
    bool EnableAI = true;  // rivals of the game take the free seats
    int StartingMoney = 20000;
    int TurnHours = 48;  // 0: everybody takes his time

    std::string GetName() const { return Kinds[Chosen].Name; }
    Multiplayer::Models::MakePrivateRoom ToRequest(std::vector<int32_t> userIDs) const {
        return {std::move(userIDs), GetName(), Difficulty, StartingMoney, TurnHours * 60, EnableAI};
    }
};

}  // namespace Gushmere::Client
