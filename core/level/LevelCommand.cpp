/*
 * Turns commands into readable text, with names looked up through FindCommand.
 */
#include "core/level/LevelCommand.hpp"

#include "core/level/CommandTable.hpp"

namespace Gushmere {

std::string CommandName(CommandIDs id) {
    const CommandRow* row = FindCommand(id);
    return row ? row->Name : std::to_string(static_cast<int32_t>(id));
}

std::string LevelCommand::ToString() const {
    std::string arguments;
    for (const Fix32 argument : Arguments) {
        // Separators go only between arguments, so three arguments appear as (1;2;3) and an empty
        // list as ().
        if (!arguments.empty()) arguments += ";";
        arguments += argument.ToString();
    }
    return "[Age:" + std::to_string(Age) + ",CommandID:" + CommandName(CommandID) +
           ",ObjectIndex:" + std::to_string(ObjectIndex) + ",Arguments:(" + arguments + ")]";
}

}  // namespace Gushmere
