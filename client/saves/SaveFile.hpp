#pragma once
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <string_view>

#include "base/Binary.hpp"

namespace Gushmere::Client {

// The reason why a file couldn't be read normally.
enum class SaveTrouble {
    None,
    Restored,    // damaged; it was archived and replaced by the backup
    Lost,        // damaged, and there is no readable backup
    Newer,       // written by a newer version of the game, so it isn't changed
    Unreadable,  // can't be opened at the moment; the file is left unchanged
};

// Determines when a save must be on the disk. Soon means after a short time, without interrupting the game.
enum class SaveTime { Now, Soon };

// A version of a save file. Its number increases whenever any run of the game writes the file.
struct SaveRevision {
    int64_t Number = 0;  // the number in the file's trailer, or 0 if there is no trailer
    uint32_t Sum = 0;
    friend bool operator==(const SaveRevision&, const SaveRevision&) = default;
};

// The revisions of saves that this run of the game has read and written. On a shared disk, another device may have
// written a newer revision, which must be read before it is replaced.
class KnownSaves {
public:
    std::optional<SaveRevision> Find(const std::filesystem::path& save) const;
    void Set(const std::filesystem::path& save, SaveRevision revision);
    void Forget(const std::filesystem::path& save);
    // Returns the path of a separate file for the save. The game uses it if another device has written a newer revision
    // of the save.
    std::filesystem::path GetArchivePath(const std::filesystem::path& save);

private:
    mutable std::mutex mutex;
    std::map<std::filesystem::path, SaveRevision> revisions;
    std::map<std::filesystem::path, std::filesystem::path> beside;
};

// A save and its backup. Even after a power failure, at least one of them is complete. A file ends with a checksum, so
// damaged files are recognised. Unreadable files are never deleted, but archived with the ending "corrupted".
class SaveFile {
public:
    explicit SaveFile(std::filesystem::path path, std::shared_ptr<KnownSaves> known = {})
        : path(std::move(path)), known(std::move(known)) {}

    using Reader = std::function<void(Base::BinaryReader&)>;  // throws if the data can't be read
    // Reads the save. Returns false if no save could be read, and sets `trouble` to the reason, or to None if there is
    // no save.
    bool Read(const Reader& read, SaveTrouble& trouble) const;
    // Reads the file or its backup without changing anything; throws if neither is readable.
    void Peek(const Reader& read) const;
    bool IsNewer(const Reader& read) const;  // whether the file was written by a newer version of the game
    // Writes the save. Throws if writing fails, and keeps the previous save. If another device has written a newer
    // revision, saves the data in a separate file and returns false.
    bool Write(std::span<const uint8_t> bytes) const;
    // Allows the running game to replace the current file without reading it first.
    void Claim() const;
    bool IsModifiedElsewhere() const;  // whether another device has changed the file since its last use here
    bool Exists() const;               // whether the file or its backup exists
    void Delete() const;               // also deletes the backup; does nothing if IsModifiedElsewhere
    void SetAside() const;             // archives the file with the ending "corrupted", and keeps the backup
    void Keep() const;                 // archives the file and its backup unchanged; throws if writing fails
    std::filesystem::path BackupPath() const;
    const std::filesystem::path& Path() const { return path; }
    const std::shared_ptr<KnownSaves>& Known() const { return known; }

private:
    bool LoadBackup(const Reader& read, SaveTrouble& trouble) const;
    bool TryRead(const std::filesystem::path& file, const Reader& read) const;
    void Replace(std::span<const uint8_t> bytes) const;
    std::filesystem::path path;
    std::shared_ptr<KnownSaves> known;  // null if files may be replaced without checking their revision
};

}  // namespace Gushmere::Client
