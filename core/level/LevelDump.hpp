#pragma once
#include <filesystem>
#include <string>
#include <vector>

#include "core/level/LevelCommand.hpp"
#include "core/level/LevelData.hpp"

namespace Gushmere {

class Replay;

// Plays recordings and writes the level's state, every so many ticks, as indented JSON: two builds can be compared.
namespace ReplayDumper {

struct Steps {
    int Start = -1;   // states after this tick; -1 from the first one
    int End = -1;     // -1 to the level's end
    int Size = 1000;  // -1 every tick, 0 the last one only
    bool Includes(int tick) const;
};

// The state as a dump shows it: zeros and what only the rules need left out.
std::string StateText(const LevelData& data);

// A file an entry, named after source, flavour, player and occasion. A replay that fails says so in its file.
void RunAndStore(const std::vector<TestData>& datas, const std::string& sourceName,
                 const std::filesystem::path& resultPath, const std::string& fileFlavor, Steps steps);
// One file for a replay already built, with its rules, input and commands.
void RunAndStore(Replay& replay, const std::filesystem::path& resultPath, const std::string& fileName, Steps steps);

}  // namespace ReplayDumper

}  // namespace Gushmere
