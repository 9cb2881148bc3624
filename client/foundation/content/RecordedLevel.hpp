#pragma once
#include <memory>
#include <string>

#include "client/foundation/content/Tip.hpp"
#include "core/level/LevelCommand.hpp"

namespace Gushmere::Client {

// A recorded level for clips, from data/content/tutorialReplays. The file contains the level's input and commands,
// "Rules" (the name of a rule text), "Changes" to these rules, "Shapes" (changes to LevelGenConfig or
// DeepModeLevelGenConfig) and "Price" (of the land). tools/clips creates these files.
struct RecordedLevel {
    std::shared_ptr<Gushmere::ReplayData> Data;
    int Price = 0;

    static RecordedLevel Load(const std::string& name);  // throws if the file is missing or invalid
    static RecordedLevel Read(const std::string& text);
};

}  // namespace Gushmere::Client
