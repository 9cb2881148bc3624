#pragma once
#include <span>

#include "core/level/LevelCommand.hpp"

namespace Gushmere {

class Level;

// The list in LevelData that a command's object index refers to.
enum class CommandObject { None, Rig, Silo, Elbow, Pipe, Refinery };

// Where the game has a button for a command. Lessons and developers' tools can give all commands everywhere.
enum class CommandButton { Everywhere, OnLand, Nowhere };

// Describes one of the actions that a recording can contain.
struct CommandRow {
    CommandIDs ID;
    const char* Name;
    CommandObject Object;
    int Arguments;        // the number of required arguments; further ones are ignored
    const char* Refusal;  // the replay's error message if the level refuses the command; null if it never does
    // Performs the command and returns false if the level refuses it. The caller has checked the object and the
    // arguments.
    bool (*Issue)(Level& level, const LevelCommand& command);
    // Returns whether the rules offer this command. Null if the command is always offered. Don't call this function
    // directly: use IsOffered.
    bool (*IsOfferedBy)(const LevelConfig& rules) = nullptr;
    CommandButton Button = CommandButton::Everywhere;
};

std::span<const CommandRow> CommandTable();
const CommandRow* FindCommand(CommandIDs id);  // null for an unknown id
// Returns whether players can give the command themselves. Servers refuse levels that contain any other command.
bool HasButton(const LevelConfig& config, CommandIDs command);

// Performs a recorded command. Throws if the command is unknown, lacks its object or arguments, or is refused.
void IssueCommand(Level& level, const LevelCommand& command);

}  // namespace Gushmere
