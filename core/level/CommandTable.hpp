#pragma once
#include <span>

#include "core/level/LevelCommand.hpp"

namespace Gushmere {

class Level;

// The list of the level that a command's object index points into.
enum class CommandObject { None, Rig, Silo, Elbow, Pipe, Refinery };

// A row for every action that a recording may hold.
struct CommandRow {
    CommandIDs ID;
    const char* Name;
    CommandObject Object;
    int Arguments;        // that it needs; more do no harm
    const char* Refusal;  // what a replay says when the level refuses it; null where it never does
    // Gives the command to the level; false where the level refuses. Object and arguments have been checked.
    bool (*Issue)(Level& level, const LevelCommand& command);
    // Whether the rules have it at all; null where all do. Ask IsOffered.
    bool (*OfferedBy)(const LevelConfig& rules) = nullptr;
    bool IsCheat = false;
};

std::span<const CommandRow> CommandTable();
const CommandRow* FindCommand(CommandIDs id);  // null for an unknown id

// Gives a recorded command to the level. Throws where it is unknown, misses its object or arguments, or is refused.
void IssueCommand(Level& level, const LevelCommand& command);

}  // namespace Gushmere
