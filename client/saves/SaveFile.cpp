/*
 * Stores a save as a file with a backup, and tells whose version lies on the disk. A written file
 * is the record followed by a trailer with a revision number and a checksum. KnownSaves holds the
 * revision that this run last read, wrote or claimed; Write compares it with the disk and replaces
 * the file or, if another intact version has appeared, writes to an archive path. Read falls back
 * from the file to the backup and moves damaged files aside, while Peek leaves the disk as it is.
 */
#include "client/saves/SaveFile.hpp"

#include <algorithm>
#include <system_error>

#include "base/Files.hpp"
#include "base/Log.hpp"
#include "client/saves/SaveRecords.hpp"
#include "core/level/DateTime.hpp"
#include "engine/storage/Preferences.hpp"

namespace Gushmere::Client {
namespace {

namespace fs = std::filesystem;

// A failed move is logged and not thrown, so that loading can go on to the backup.
void MoveAside(const fs::path& file) {
    if (!fs::exists(file)) return;
    try {
        Base::SetAside(file);
    } catch (const std::exception& error) {
        Base::Log("SavefileHelper").Error("Can't set {} aside: {}", file.string(), error.what());
    }
}

// Returns the name for an archived save: the save's name for campaigns, the type's name for other levels.
std::string GetArchiveName(const fs::path& save) {
    constexpr std::string_view Levels[]{"singleGameProgress", "challengeProgress", "singleGameDrillfestProgress"};
    const std::string name = save.stem().string();
    // For example, "challengeProgress.bytes" gives "level_1", while a campaign's "abc.bytes" gives
    // "abc".
    const auto level = std::ranges::find(Levels, name);
    return level == std::end(Levels) ? name : "level_" + std::to_string(level - std::begin(Levels));
}

// ---- The trailer of a file: its revision, a checksum of everything before, and four letters.

constexpr std::string_view SealMark = "seal";
constexpr size_t SealBytes = 8 + 4 + 4;

Base::Bytes Seal(std::span<const uint8_t> record, int64_t revision) {
    Base::BinaryWriter sealed;
    sealed.Raw(record);
    sealed.Int64(revision);
    // Data() holds the record and the revision by now, so both are covered: a record of 100 bytes
    // gets a checksum over 108 and makes a file of 116.
    sealed.Int32(static_cast<int32_t>(Base::Checksum(sealed.Data())));
    for (const char letter : SealMark) sealed.Byte(static_cast<uint8_t>(letter));
    return sealed.Take();
}

// Reads the revision from the trailer without verifying the checksum.
SaveRevision ReadRevision(std::span<const uint8_t> bytes) {
    // Needs at least SealBytes bytes. The callers make sure of that through IsSealed, which checks
    // the size first.
    Base::BinaryReader seal(bytes.last(SealBytes));
    const auto number = static_cast<int64_t>(seal.UInt64());
    return {number, static_cast<uint32_t>(seal.Int32())};
}

bool HasValidChecksum(std::span<const uint8_t> bytes) {
    // The 8 bytes left out are the checksum itself and the four letters.
    return Base::Checksum(bytes.first(bytes.size() - 8)) == ReadRevision(bytes).Sum;
}

// Returns whether the file has a trailer, even if the letters that mark the trailer are damaged. A file without a
// trailer consists only of the record.
bool IsSealed(std::span<const uint8_t> bytes) {
    return bytes.size() >= SealBytes &&
           (std::ranges::equal(bytes.last(SealMark.size()), SealMark) || HasValidChecksum(bytes));
}

SaveRevision GetRevision(std::span<const uint8_t> bytes) {
    // Without a trailer the number is 0, and the checksum of the whole file still tells different
    // contents apart.
    return IsSealed(bytes) ? ReadRevision(bytes) : SaveRevision{0, Base::Checksum(bytes)};
}

std::span<const uint8_t> Unseal(std::span<const uint8_t> bytes) {
    if (!IsSealed(bytes)) return bytes;
    if (!HasValidChecksum(bytes)) throw Base::BinaryError("The file's checksum is wrong.");
    return bytes.first(bytes.size() - SealBytes);
}

void ReadAll(std::span<const uint8_t> bytes, const SaveFile::Reader& read) {
    Base::BinaryReader reader(Unseal(bytes));
    read(reader);
    if (!reader.AtEnd()) throw Base::BinaryError("The file contains unknown data at its end.");
}

std::optional<SaveRevision> FindRevision(const fs::path& file) {
    if (!fs::exists(file)) return std::nullopt;
    return GetRevision(Base::ReadBytes(file));
}

bool IsWhole(const fs::path& file) {
    const Base::Bytes bytes = Base::ReadBytes(file);
    // A file without a trailer doesn't count as whole, because it has no checksum to confirm its
    // content.
    return IsSealed(bytes) && HasValidChecksum(bytes);
}

}  // namespace

// ---- Revisions known to this run

std::optional<SaveRevision> KnownSaves::Find(const fs::path& save) const {
    // The writer's thread uses this map too, hence the lock and the returned copy.
    const std::lock_guard lock(mutex);
    const auto found = revisions.find(save);
    return found == revisions.end() ? std::nullopt : std::optional(found->second);
}

void KnownSaves::Set(const fs::path& save, SaveRevision revision) {
    const std::lock_guard lock(mutex);
    revisions.insert_or_assign(save, revision);
}

void KnownSaves::Forget(const fs::path& save) {
    const std::lock_guard lock(mutex);
    revisions.erase(save);
}

fs::path KnownSaves::GetArchivePath(const fs::path& save) {
    const std::lock_guard lock(mutex);
    // A new entry starts empty and is filled once, so that repeated conflicts of a save go to the
    // same archive file. For example, "x/campaigns/abc.bytes" gives "x/kept/abc_" with the current
    // ticks and ".bytes".
    fs::path& place = beside[save];
    if (place.empty()) {
        const std::string name = GetArchiveName(save) + "_" + std::to_string(DateTime::Now().Ticks) + ".bytes";
        place = save.parent_path().parent_path() / "kept" / name;
    }
    return place;
}

// ---- The file

fs::path SaveFile::BackupPath() const {
    // Turns "abc.bytes" into "abc_backup.bytes" in the same folder.
    fs::path backup = path;
    backup.replace_filename(path.stem().string() + "_backup" + path.extension().string());
    return backup;
}

bool SaveFile::Exists() const { return fs::exists(path) || fs::exists(BackupPath()); }

// Reads a file. Returns false if the file is damaged, which is logged. Throws if the file is intact but can't be used.
bool SaveFile::TryRead(const fs::path& file, const Reader& read) const {
    const Base::Bytes bytes = Base::ReadBytes(file);
    try {
        ReadAll(bytes, read);
        // Set under `path` even if `file` is the backup, because LoadBackup then renames the
        // backup to that.
        if (known) known->Set(path, GetRevision(bytes));
        return true;
    } catch (const Base::NewerVersionError&) {
        // Passed on rather than taken as damage; Read would otherwise move an intact file aside
        // and restore the backup.
        throw;
    } catch (const std::exception& error) {
        Base::Log("SavefileHelper").Error("Exception while reading {}: {}", file.filename().string(), error.what());
        return false;
    }
}

bool SaveFile::Read(const Reader& read, SaveTrouble& trouble) const {
    trouble = SaveTrouble::None;
    try {
        if (fs::exists(path)) {
            if (TryRead(path, read)) return true;
            // Provisional: LoadBackup changes it to Lost if no backup can be used.
            trouble = SaveTrouble::Restored;
        }
        return LoadBackup(read, trouble);
    } catch (const Base::NewerVersionError& error) {
        Base::Log("SavefileHelper")
            .Warn("{} isn't changed, because it can't be read: {}", path.filename().string(), error.what());
        trouble = SaveTrouble::Newer;
    } catch (const std::exception& error) {
        Base::Log("SavefileHelper")
            .Error("{} isn't changed, because it can't be read: {}", path.filename().string(), error.what());
        trouble = SaveTrouble::Unreadable;
    }
    return false;
}

void SaveFile::Peek(const Reader& read) const {
    const auto readAt = [&](const fs::path& file) { ReadAll(Base::ReadBytes(file), read); };
    if (!fs::exists(path)) return readAt(BackupPath());
    try {
        readAt(path);
    } catch (const Base::NewerVersionError&) {
        throw;
    } catch (const std::exception&) {
        // Without a backup, the error from the file itself is the one to report.
        if (!fs::exists(BackupPath())) throw;
        readAt(BackupPath());
    }
}

bool SaveFile::IsNewer(const Reader& read) const {
    try {
        Peek(read);
        return false;
    } catch (const Base::NewerVersionError&) {
        return true;
    } catch (const std::exception&) {  // the file is missing or damaged
        return false;
    }
}

bool SaveFile::LoadBackup(const Reader& read, SaveTrouble& trouble) const {
    MoveAside(path);
    const fs::path backup = BackupPath();
    if (!fs::exists(backup)) {
        // None means that there was no file either, and a save that doesn't exist is no trouble.
        if (trouble != SaveTrouble::None) trouble = SaveTrouble::Lost;
        return false;
    }
    const bool isGood = TryRead(backup, read);
    if (isGood) {
        fs::rename(backup, path);
    } else {
        MoveAside(backup);
        trouble = SaveTrouble::Lost;
    }
    return isGood;
}

bool SaveFile::IsModifiedElsewhere() const {
    // The result is false if this run hasn't seen the file, or if it is missing or not whole. A
    // foreign version that has only partly arrived thus doesn't count as a change.
    const auto seen = known ? known->Find(path) : std::nullopt;
    const auto there = seen ? FindRevision(path) : std::nullopt;
    return there && *there != *seen && IsWhole(path);
}

void SaveFile::Claim() const {
    const auto there = known ? FindRevision(path) : std::nullopt;
    // From now on the version on the disk counts as seen, so the next Write replaces it instead of
    // writing beside it.
    if (there) known->Set(path, *there);
}

bool SaveFile::Write(std::span<const uint8_t> bytes) const {
    if (!IsModifiedElsewhere()) {
        Replace(bytes);
        return true;
    }
    // `known` can't be null here, since IsModifiedElsewhere returns false without it.
    SaveFile(known->GetArchivePath(path)).Replace(bytes);
    return false;
}

// Writes the file. The previous file becomes the backup, unless it is damaged; then the existing backup is kept.
void SaveFile::Replace(std::span<const uint8_t> bytes) const {
    const auto seen = known ? known->Find(path) : std::nullopt;
    const auto there = FindRevision(path);
    const bool isCopy = there && IsWhole(path);
    // Counts on from the higher number: 7 on the disk and 9 seen give revision 10. A file that
    // isn't whole counts as 0, because its number can't be relied on.
    const int64_t last = std::max(isCopy ? there->Number : 0, seen ? seen->Number : 0);
    const Base::Bytes sealed = Seal(bytes, last + 1);
    Engine::WriteFileSafely(path, {reinterpret_cast<const char*>(sealed.data()), sealed.size()},
                            isCopy ? BackupPath() : fs::path());
    if (known) known->Set(path, GetRevision(sealed));
}

void SaveFile::Keep() const {
    // A new KnownSaves remembers no names, so the path is made with the current time instead of
    // reusing that of an earlier conflict.
    const SaveFile kept(KnownSaves().GetArchivePath(path));
    fs::create_directories(kept.path.parent_path());
    if (fs::exists(path)) fs::rename(path, kept.path);
    // If the backup were left behind, the next Read would restore it as the save.
    if (fs::exists(BackupPath())) fs::rename(BackupPath(), kept.BackupPath());
    if (known) known->Forget(path);
}

void SaveFile::SetAside() const { MoveAside(path); }

void SaveFile::Delete() const {
    // Another device's version stays, and the backup with it.
    if (IsModifiedElsewhere()) return;
    fs::remove(BackupPath());  // the backup is deleted first, because it would otherwise be restored
    fs::remove(path);
    if (known) known->Forget(path);
}

}  // namespace Gushmere::Client
