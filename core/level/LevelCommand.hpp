#pragma once
#include <cstdint>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "core/level/LevelConfig.hpp"
#include "core/level/LevelGenConfig.hpp"
#include "core/level/LevelGenInput.hpp"

namespace Gushmere {

// The player's commands. Recordings contain these numbers, so never change them.
enum class CommandIDs : int32_t {
    REVOKELEASE = 0,
    ENDLEVEL = 1,
    TAKELOAN = 2,
    BUYDOWSER = 50,
    BUYRIG = 100,
    UPGRADERIGDRILL = 101,
    UPGRADERIGSPEED = 102,
    BUYWAGON = 150,
    WAGONOPERATELEFTMORE = 151,
    WAGONOPERATELEFTLESS = 152,
    WAGONOPERATERIGHTMORE = 153,
    WAGONOPERATERIGHTLESS = 154,
    UPGRADEWAGONS = 155,
    BATCHASSIGNWAGONS = 156,
    BUYSILO = 200,
    UPGRADESILO = 201,
    BUYSUPERSILO = 202,
    BUYPIPE = 300,
    UPGRADEPIPE = 301,
    TOGGLEELBOW = 302,
    CREATESCANNERGHOST = 401,
    BUYSCANNER = 402,
    BUYMOLE = 500,
    USEDIAMOND = 600,
    COMPANYDEALLEFT = 610,
    COMPANYDEALRIGHT = 611,
    BUYDYNAMITE = 700,
    SILOTOREFINERY = 701,
    REFINERYACTIVETOGGLE = 702,
    REFINERYREPAIR = 703,
    REFINERYSETBOOSTED = 704,
    SWITCHCOMPANYLEFT = 705,
    SWITCHCOMPANYRIGHT = 706,
    TOGGLE_DEEP_MODE_USING_WATER = 707,
    CHEATMONEY = 900,
    CHEATLEFTOIL = 901,
    CHEATRIGHTOIL = 902,
    CHEATLEFTGAS = 903,
    CHEATRIGHTGAS = 904,
    CHEATGROUNDLEVEL = 905,
    HOLDTIME = 906,
    SETOILPRICE = 907,
    LENDMONEY = 908
};

// Returns the command's name, or its number if it has none.
std::string CommandName(CommandIDs id);

struct LevelCommand {
    int32_t Age = 0;  // the tick after which the command was given
    CommandIDs CommandID{};
    int32_t ObjectIndex = 0;  // -1 if the command has no object; recordings may leave out a 0
    std::vector<Fix32> Arguments;

    friend bool operator==(const LevelCommand&, const LevelCommand&) = default;
    std::string ToString() const;
    GUSHMERE_SHOW(Age, CommandID, ObjectIndex, Arguments)
};

// A recording: everything that is needed to replay a level.
struct ReplayData {
    GUSHMERE_MEMBERS((std::optional<LevelGenInput>, GenInput), (std::optional<LevelGenConfig>, GenConfig),
                     (LevelConfig, Configuration), (std::vector<LevelCommand>, Commands),
                     (std::optional<Gushmere::TenantLevelInput>, TenantLevelInput), (int32_t, LastTick),
                     (int32_t, ReplayVersion), (std::optional<DeepModeLevelGenConfig>, DeepModeGenConfig),
                     (std::optional<DeepModeLevelGenInput>, DeepModeGenInput))

    bool IsDeepMode() const { return DeepModeGenInput.has_value(); }
    void AddCommand(LevelCommand command) { Commands.push_back(std::move(command)); }
};

// A recording of a player's level, in the format in which servers store it.
struct TestData {
    GUSHMERE_MEMBERS((Gushmere::ReplayData, ReplayData), (int32_t, PlayerID), (int32_t, Occasion), (int32_t, DbProfit))
};

// Thrown only during a replay, if the recording isn't valid.
class CouldNotAffordException : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};
class InvalidReplayActionException : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};
// Thrown if a recording contains a command that doesn't exist.
class NotImplementedException : public InvalidReplayActionException {
public:
    using InvalidReplayActionException::InvalidReplayActionException;
};

}  // namespace Gushmere
