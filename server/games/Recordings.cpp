#include "server/games/Recordings.hpp"

#include "core/level/BinaryRecords.hpp"
#include "core/level/CommandTable.hpp"
#include "core/multiplayer/LevelCheck.hpp"
#include "server/games/StorageLimits.hpp"

namespace Gushmere::Server {
namespace {

constexpr const char* WhereSameLevel = "WHERE GameID = ? AND PlayerID = ? AND Occasion = ?";

}  // namespace

std::string PackRecording(const std::string& sent) {
    try {
        std::vector<LevelCommand> commands = Multiplayer::LevelCheck::Unpack(sent);
        for (LevelCommand& command : commands) {
            const CommandRow* row = FindCommand(command.CommandID);
            if (!row) continue;
            const auto read = static_cast<size_t>(row->Arguments);
            if (command.Arguments.size() > read) command.Arguments.resize(read);
            if (row->Object == CommandObject::None) command.ObjectIndex = -1;
        }
        return ToBase64(commands);
    } catch (const Base::BinaryError&) {
        return sent;
    }
}

// Stores the recording of a level. It replaces any earlier one, which may belong to another player who has left the
// seat.
void StoreRecording(Call& call, Recording recording) {
    call.Db.Do(std::string("DELETE FROM recordings ") + WhereSameLevel, recording.GameID, recording.PlayerID,
               recording.Occasion);
    recording.Stored = call.Now.Ticks;
    recording.Size = static_cast<int32_t>(recording.Commands.size());
    call.Db.Insert(recording);
    if (recording.UserID < 0) return;  // recordings of AIs don't count towards any user's storage limit
    call.Db.Do("UPDATE users SET HasPlayed = 1 WHERE ID = ? AND HasPlayed = 0", recording.UserID);
    RecordStoredBytes(call, recording.UserID, recording.Size);
}

bool IsStored(Call& call, const Recording& recording) {
    return call.Db.Number(std::string("SELECT COUNT(*) FROM recordings ") + WhereSameLevel + " AND Commands = ?",
                          recording.GameID, recording.PlayerID, recording.Occasion, recording.Commands) > 0;
}

std::string ReadRecording(Call& call, int32_t game, int32_t player, int32_t occasion) {
    const auto recording = call.Db.Find<Recording>(WhereSameLevel, game, player, occasion);
    if (!recording) throw Refusal("recording_gone");  // the recording may have been deleted to make room for newer ones
    return recording->Commands;
}

}  // namespace Gushmere::Server
