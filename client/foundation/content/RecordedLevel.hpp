#pragma once
#include <memory>
#include <string>

#include "client/foundation/content/Tip.hpp"
#include "core/level/LevelCommand.hpp"

namespace Gushmere::Client {

// A level that authors played for others to watch: a file of data/content/tutorialReplays with what it was made from, its
// commands, "Rules" (the name of a rule text), "Changes" of them, "Shapes" (changes of LevelGenConfig or
// DeepModeLevelGenConfig) and "Price" (of the land). tools/clips plays them.
struct RecordedLevel {
    std::shared_ptr<Gushmere::ReplayData> Data;
    int Price = 0;

    static RecordedLevel Load(const std::string& name);  // throws for what isn't there or no recording
    static RecordedLevel Read(const std::string& text);
};

}  // namespace Gushmere::Client
