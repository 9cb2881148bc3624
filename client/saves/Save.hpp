#pragma once
#include <atomic>
#include <filesystem>
#include <memory>
#include <optional>

#include "base/Binary.hpp"
#include "client/saves/BackedUpFile.hpp"
#include "client/saves/SaveHistory.hpp"
#include "core/level/DateTime.hpp"
#include "engine/storage/FileWriter.hpp"
#include "engine/storage/Preferences.hpp"

namespace Gushmere::Client {

// Returns the thread that writes all saves and settings.
Engine::FileWriter& GetFileWriter();

// Identifies the running game in the histories of the saves that it writes.
struct GameRun {
    uint64_t ID = MakeID();
    int32_t Saves = 0;  // the number of saves that it has written
    static uint64_t MakeID();
    // The latest run in each save that this device has written. It isn't stored beside the saves, so that it remains
    // when the player replaces them by a backup.
    Engine::Preferences LastWritten;
};

// A save, and everything that the running game knows about it. Each file has only one of these objects, and everybody
// reads and writes it through this object. Files are written in the background; until then, they are read from memory.
class AnySave {
public:
    // `label` names the save in the log. `lostText` is the key of the message that the save was damaged.
    AnySave(BackedUpFile file, const char* label, const char* lostText, GameRun& run);
    virtual ~AnySave() = default;
    const std::filesystem::path& GetPath() const { return file.Path(); }
    std::string GetName() const { return GetPath().stem().string(); }
    const char* GetLabel() const { return label; }
    bool Exists() const;
    void Delete();
    // Doesn't replace the file until this archived version of it is on the disk. A crash could otherwise lose it if the
    // disk only has space for the new save.
    void WaitFor(const AnySave& save) { archived = save.written.GetUnwritten(); }
    void CopyAsCorrupted();                                               // archives a copy with the ending "corrupted"
    bool IsWriting() const { return written.GetUnwritten() != nullptr; }  // whether it isn't on the disk yet
    bool HasFailed() const { return written.HasFailed(); }                // whether it couldn't be written yet
    // Returns whether the file isn't changed, because it contains data that this run can't read.
    bool IsProtected() const { return isProtected; }
    // Returns whether another device that shares the disk has changed the file.
    bool IsModifiedElsewhere() const { return !IsWriting() && file.IsModifiedElsewhere(); }
    const SaveHistory& GetHistory() const { return history; }
    // Returns whether the player has replaced the save by an older one: it lacks progress that this device had written.
    bool IsFromBackup() const;
    // Returns true once after the save was written to a separate file, because another device has changed the original.
    bool TakeConflictNotice() { return hasNewConflict.exchange(false); }

protected:
    void HandleTrouble(SaveTrouble trouble);

    BackedUpFile file;
    const char *const label, *const lostText;
    const std::string key;  // the save's name in GameRun::LastWritten
    GameRun& run;
    SaveHistory history;   // the history of the last save that was read or written
    bool isKnown = false;  // whether this run has already read or replaced the file
    bool isProtected = false;
    std::atomic<bool> hasNewConflict = false;
    std::weak_ptr<const Base::Bytes> archived;  // see WaitFor; expires when it is on the disk
    Engine::WrittenFile written;                // declared last, because its thread uses the other members
};

// A save that contains a record of type T.
template <class T>
class Save : public AnySave {
public:
    using AnySave::AnySave;

    // Tells the player if the save can't be read. If it `hasCopy`, this will replace a lost save.
    std::optional<T> Load(bool hasCopy = false);
    std::optional<T> Peek() const;  // changes nothing, and throws if the save can't be read
    // Writes the save in the background. Returns false if the file is protected. A game's history records that this run
    // has changed the game, unless the player only looked at it. Progress is first merged with that of another device
    // that shares the disk.
    bool Write(T& record);
    bool WriteUnchanged(const T& record);

    // Returns whether there is a game that isn't over. Unreadable saves count, so that the player sees an error message
    // when opening them.
    bool CanBePlayed() const;
    void MakeRoom();                // allows a new game to replace this one, which is archived if it can't be read
    std::optional<T> LoadBackup();  // archives a save that can't be continued, and returns the one before it

private:
    void Remember(const T& record);
    bool Put(const T& record, bool isNew = true);

    DateTime timestamp;
    Base::Bytes content;  // the last save without its history and time stamp
};

}  // namespace Gushmere::Client
