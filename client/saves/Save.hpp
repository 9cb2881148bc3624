#pragma once
#include <atomic>
#include <filesystem>
#include <optional>

#include "base/Binary.hpp"
#include "client/saves/SaveFile.hpp"
#include "client/saves/SaveHistory.hpp"
#include "core/level/DateTime.hpp"
#include "engine/storage/FileWriter.hpp"

namespace Gushmere::Client {

// Returns the thread that writes all saves and settings.
Engine::FileWriter& GetFileWriter();

// Identifies the running game in the histories of the saves that it writes.
struct GameRun {
    uint64_t ID = MakeID();
    int32_t Saves = 0;  // the number of saves that it has written
    static uint64_t MakeID();
};

// A save, and everything that the running game knows about it. Each file has only one of these objects, and everybody
// reads and writes it through this object. Files are written in the background; until then, they are read from memory.
class SaveObject {
public:
    virtual ~SaveObject() = default;
    const std::filesystem::path& GetPath() const { return file.Path(); }
    std::string GetName() const { return GetPath().stem().string(); }
    bool Exists() const;
    void Delete();
    void KeepNoBackup() { file.KeepsBackup = false; }
    void CopyAsCorrupted();                                               // archives a copy with the ending "corrupted"
    bool IsWriting() const { return written.GetUnwritten() != nullptr; }  // whether it isn't on the disk yet
    bool HasFailed() const { return written.HasFailed(); }                // whether it couldn't be written yet
    // Returns whether the file isn't changed, because it contains data that this run can't read.
    bool IsProtected() const { return isProtected; }
    // Returns whether another device that shares the disk has changed the file.
    bool IsModifiedElsewhere() const { return !IsWriting() && file.IsModifiedElsewhere(); }
    // Returns true once after the save was written to a separate file, because another device has changed the original.
    bool TakeConflictNotice() { return hasNewConflict.exchange(false); }

protected:
    SaveObject(std::filesystem::path path, const char* label, const char* lostText, GameRun& run);
    void HandleTrouble(SaveTrouble trouble);

    SaveFile file;
    const char *const label, *const lostText;
    GameRun& run;
    bool isKnown = false;  // whether this run has already read or replaced the file
    bool isProtected = false;
    std::atomic<bool> hasNewConflict = false;
    Engine::WrittenFile written;  // declared last, because its thread uses the other members
};

// A save that contains a record of type T.
template <class T>
class Save : public SaveObject {
public:
    using Reader = T (*)(Base::BinaryReader&);
    // `label` names the save in the log. `lostText` is the key of the message that the save was damaged.
    Save(std::filesystem::path path, const char* label, const char* lostText, GameRun& run, Reader read)
        : SaveObject(std::move(path), label, lostText, run), read(read) {}

    std::optional<T> Load();        // tells the player if the save can't be read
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
    const SaveHistory& GetHistory() const { return history; }

private:
    void Remember(const T& record);
    bool Put(const T& record);

    const Reader read;
    // The last save, with its contents except history and time stamp
    SaveHistory history;
    DateTime timestamp;
    Base::Bytes content;
};

}  // namespace Gushmere::Client
