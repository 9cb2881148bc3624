#pragma once
#include <filesystem>
#include <functional>
#include <optional>
#include <span>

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

// A save and its backup. Even after a power failure, at least one of them is complete. A file ends with a checksum, so
// damaged files are recognised. Unreadable files are never deleted, but archived with the ending "corrupted".
class BackedUpFile {
public:
    // `archive` is the path for archived versions of the save, to which the time is added. By default, they are beside
    // the save.
    explicit BackedUpFile(std::filesystem::path path, std::filesystem::path archive = {});

    using Reader = std::function<void(Base::BinaryReader&)>;  // throws if the data can't be read
    // Reads the save. Returns false if no save could be read, and sets `trouble` to the reason, or to None if there is
    // no save.
    bool Read(const Reader& read, SaveTrouble& trouble);
    // Reads the file or its backup without changing anything; throws if neither is readable.
    void Peek(const Reader& read) const;
    // Writes the save. Throws if writing fails, and keeps the previous save. If another device has changed the file,
    // saves the data in a separate one, and returns false when it creates it.
    bool Write(std::span<const uint8_t> bytes);
    void Claim();                      // allows this object to replace the current file without reading it first
    bool IsModifiedElsewhere() const;  // whether another device has changed the file since its last use here
    bool Exists() const;               // whether the file or its backup exists
    void Delete();                     // also deletes the backup; does nothing if IsModifiedElsewhere
    void SetAside() const;             // archives the file with the ending "corrupted", and keeps the backup
    void Keep();                       // archives the file and its backup unchanged; throws if writing fails
    std::filesystem::path BackupPath() const;
    const std::filesystem::path& Path() const { return path; }
    bool KeepsBackup = true;  // if false, the latest data also replaces another device's

private:
    bool TryRead(const std::filesystem::path& file, const Reader& read);
    void Replace(std::span<const uint8_t> bytes);
    std::filesystem::path GetArchivePath() const;  // returns a new path
    std::filesystem::path path, archive;
    // The checksum of the record that was last read or written here, or NoFile. On a shared disk, another device may
    // have replaced it since then. That file must be read before it can be overwritten.
    std::optional<uint32_t> seen;
    std::filesystem::path separate;  // the file for saves that mustn't replace another device's
};

}  // namespace Gushmere::Client
