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

// What became of a file that didn't read as it should.
enum class SaveTrouble {
    None,
    Restored,    // damaged: set aside, and the copy before it took its place
    Lost,        // damaged, and no copy before it can be read
    Newer,       // a newer version of the game wrote it: left alone
    Unreadable,  // the disk refuses it: left alone
};

// When a save has to be on the disk. Soon: within a moment, and the game goes on meanwhile.
enum class SaveTime { Now, Soon };

// Each writing of a save counts one more, whoever writes it.
struct SaveRevision {
    int64_t Number = 0;  // 0: it has no seal
    uint32_t Sum = 0;
    friend bool operator==(const SaveRevision&, const SaveRevision&) = default;
};

// What this run of the game has read and written. On a disk that several devices share, a save may have gone on since:
// it is never replaced by who doesn't know it.
class KnownSaves {
public:
    std::optional<SaveRevision> Find(const std::filesystem::path& save) const;
    void Set(const std::filesystem::path& save, SaveRevision revision);
    void Forget(const std::filesystem::path& save);
    // Where this run writes instead of a save that has gone on.
    std::filesystem::path GetPlaceBeside(const std::filesystem::path& save);

private:
    mutable std::mutex mutex;
    std::map<std::filesystem::path, SaveRevision> revisions;
    std::map<std::filesystem::path, std::filesystem::path> beside;
};

// One save and the copy before it. Whatever moment the power fails at, the old or the new one is whole. A file ends
// with a sum over all of it: it is taken as a whole or not at all. Nothing that can't be read is deleted: it is kept
// beside, under the ending "corrupted".
class SaveFile {
public:
    explicit SaveFile(std::filesystem::path path, std::shared_ptr<KnownSaves> known = {})
        : path(std::move(path)), known(std::move(known)) {}

    using Reader = std::function<void(Base::BinaryReader&)>;  // throws on what it can't read
    // False where no save could be read, or none is there (then the trouble is None).
    bool Read(const Reader& read, SaveTrouble& trouble) const;
    void Peek(const Reader& read) const;     // at itself or the copy before it; throws, and changes nothing
    bool IsNewer(const Reader& read) const;  // than this game
    // Throws when the disk refuses; the save before it is then still there. False: another device has gone on with that
    // one, so this one was written beside it.
    bool Write(std::span<const uint8_t> bytes) const;
    // What is there now may be replaced, though nobody has read it.
    void Claim() const;
    bool HasGoneOn() const;  // since it was read or written here
    bool Exists() const;     // itself or the copy before it
    void Delete() const;     // with its copy, which would else come back; not one that has gone on
    void SetAside() const;   // under the ending "corrupted"; its copy stays
    void Keep() const;       // beside, whole and with its copy, for a game that can read it. Throws
    std::filesystem::path BackupPath() const;
    const std::filesystem::path& Path() const { return path; }
    const std::shared_ptr<KnownSaves>& Known() const { return known; }

private:
    bool LoadBackup(const Reader& read, SaveTrouble& trouble) const;
    bool TryRead(const std::filesystem::path& file, const Reader& read) const;
    void Replace(std::span<const uint8_t> bytes) const;
    std::filesystem::path path;
    std::shared_ptr<KnownSaves> known;  // null: whatever is there is replaced
};

}  // namespace Gushmere::Client
