#pragma once
#include <filesystem>
#include <functional>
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

// When a save has to be on the disk. Soon: within a moment, and the game goes on meanwhile; a failure is only logged.
enum class SaveTime { Now, Soon };

// One save and the copy before it. Whatever moment the power fails at, the old or the new one is whole. Nothing that
// can't be read is deleted: it is kept beside, under the ending "corrupted".
class SaveFile {
public:
    explicit SaveFile(std::filesystem::path path) : path(std::move(path)) {}

    using Reader = std::function<void(Base::BinaryReader&)>;  // throws on what it can't read
    // False where no save could be read, or none is there (then the trouble is None).
    bool Read(const Reader& read, SaveTrouble& trouble) const;
    void Peek(const Reader& read) const;     // at itself or the copy before it; throws, and changes nothing
    bool IsNewer(const Reader& read) const;  // than this game
    // Throws when the disk refuses; the save before it is then still there.
    void Write(std::span<const uint8_t> bytes) const;
    bool Exists() const;    // itself or the copy before it
    void Delete() const;    // with its copy, which would else come back
    void SetAside() const;  // under the ending "corrupted"; its copy stays
    std::filesystem::path BackupPath() const;
    const std::filesystem::path& Path() const { return path; }

private:
    bool LoadBackup(const Reader& read, SaveTrouble& trouble) const;
    std::filesystem::path path;
};

}  // namespace Gushmere::Client
