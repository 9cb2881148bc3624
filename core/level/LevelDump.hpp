#pragma once
#include <filesystem>
#include <string>
#include <vector>

#include "core/level/LevelCommand.hpp"
#include "core/level/LevelData.hpp"

namespace Gushmere {

class Replay;

// Replays recordings and writes the level's state at regular intervals as indented JSON, to compare two builds.
namespace ReplayDumper {

struct Steps {
    int Start = -1;                 // the tick after which states are written; -1 for the beginning
    int End = -1;                   // the last tick to write; -1 for the end of the level
    int Size = 1000;                // the interval in ticks; -1 writes every tick, 0 only the last one
    bool Includes(int tick) const;  // returns whether to write this tick's state; the last one is always written
};

// Returns a level's state as readable text. Zeros, and values that only the rules need, are left out.
std::string StateText(const LevelData& data);

// Writes one file for each recording. The file's name consists of `sourceName`, `fileFlavor`, the player and the year.
// If a replay fails, its file contains the error.
void RunAndStore(const std::vector<TestData>& datas, const std::string& sourceName,
                 const std::filesystem::path& resultPath, const std::string& fileFlavor, Steps steps);
// Writes a file for an existing replay, with its rules, input and commands.
void RunAndStore(Replay& replay, const std::filesystem::path& resultPath, const std::string& fileName, Steps steps);
// Replays the commands on a new level and writes a file in the same form.
void RunAndStore(int replayVersion, const LevelConfig& levelConfig, const LevelGenConfig& genConfig,
                 const LevelGenInput& input, const std::vector<LevelCommand>& commands,
                 const std::optional<TenantLevelInput>& tenantLevelInput, int estateCost,
                 const std::filesystem::path& resultPath, const std::string& fileName, Steps steps);

}  // namespace ReplayDumper

}  // namespace Gushmere
