#pragma once
#include "core/level/BinaryRecords.hpp"
#include "core/level/Level.hpp"
#include "core/level/Replay.hpp"
#include "core/multiplayer/LevelCheck.hpp"
#include "tests/Test.hpp"

// Returns the amount that the player has earned in a finished level, as the game shows it.
inline int GetShownProfit(const Gushmere::Level& level) {
    return level.IsDeepMode() ? static_cast<int>(level.Data().Money.Double()) : level.Stats->CalcMoneyEarned();
}

// Replays a finished level like the server that receives it, which must accept it. Returns the profit.
inline int CheckAsServer(const Gushmere::Level& level) {
    using Gushmere::Multiplayer::LevelCheck;
    const Gushmere::ReplayData& played = *level.Replay;
    const auto check = [&](const auto& input) {
        LevelCheck result = LevelCheck::ForSingleLevel(played.Configuration, input, *played.TenantLevelInput,
                                                       ToBase64(played.Commands), played.ReplayVersion);
        result.Run("");
        return result;
    };
    const LevelCheck result = played.IsDeepMode() ? check(*played.DeepModeGenInput) : check(*played.GenInput);
    CHECK(result.Accepted());
    return result.Profit();
}
