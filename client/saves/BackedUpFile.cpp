#include "client/saves/BackedUpFile.hpp"

#include <algorithm>
#include <system_error>

#include "base/Files.hpp"
#include "base/Log.hpp"
#include "client/saves/SaveRecords.hpp"
#include "core/level/DateTime.hpp"

namespace Gushmere::Client {
namespace {

namespace fs = std::filesystem;

void MoveAside(const fs::path& file) {
    if (!fs::exists(file)) return;
    try {
        Base::SetAside(file);
    } catch (const std::exception& error) {
        Base::Log("SavefileHelper").Error("Can't set {} aside: {}", file.string(), error.what());
    }
}

// Moves a file that may exist, also to another disk.
void Move(const fs::path& file, const fs::path& target) {
    if (!fs::exists(file)) return;
    std::error_code isOtherDisk;
    fs::rename(file, target, isOtherDisk);
    if (!isOtherDisk) return;
    Base::WriteFileSafely(target, Base::ReadText(file));
    fs::remove(file);
}

// ---- The trailer of a file: a checksum and four letters

constexpr std::string_view SealMark = "seal";
constexpr size_t SealBytes = 4 + 4;

Base::Bytes Seal(std::span<const uint8_t> record) {
    Base::BinaryWriter sealed;
    sealed.Raw(record);
    sealed.Int32(static_cast<int32_t>(Base::Checksum(record)));
    for (const char letter : SealMark) sealed.Byte(static_cast<uint8_t>(letter));
    return sealed.Take();
}

bool HasValidChecksum(std::span<const uint8_t> bytes) {
    if (bytes.size() < SealBytes) return false;
    return static_cast<uint32_t>(Base::BinaryReader(bytes.last(SealBytes)).Int32()) ==
           Base::Checksum(bytes.first(bytes.size() - SealBytes));
}

// Returns the record in a file. A file without a trailer consists only of the record. Damage to the trailer's letters
// doesn't matter if the checksum is correct.
std::span<const uint8_t> Unseal(std::span<const uint8_t> bytes) {
    if (HasValidChecksum(bytes)) return bytes.first(bytes.size() - SealBytes);
    const bool isSealed = bytes.size() >= SealBytes && std::ranges::equal(bytes.last(SealMark.size()), SealMark);
    if (isSealed) throw Base::BinaryError("The file's checksum is wrong.");
    return bytes;
}

void ReadAll(std::span<const uint8_t> bytes, const BackedUpFile::Reader& read) {
    Base::BinaryReader reader(Unseal(bytes));
    read(reader);
    if (!reader.AtEnd()) throw Base::BinaryError("The file contains unknown data at its end.");
}

// Returns a checksum by which files are compared. It leaves out the trailer, because the checksum of a record together
// with its own is the same for all records.
uint32_t Identify(std::span<const uint8_t> bytes) {
    return Base::Checksum(bytes.first(bytes.size() - std::min(bytes.size(), SealBytes)));
}

constexpr uint32_t NoFile = 0;
uint32_t Identify(const fs::path& file) { return fs::exists(file) ? Identify(Base::ReadBytes(file)) : NoFile; }

bool IsWhole(const fs::path& file) { return fs::exists(file) && HasValidChecksum(Base::ReadBytes(file)); }

}  // namespace

// ---- The file

BackedUpFile::BackedUpFile(fs::path path, fs::path archive)
    : path(std::move(path)), archive(archive.empty() ? fs::path(this->path).replace_extension() : std::move(archive)) {}

fs::path BackedUpFile::GetArchivePath() const {
    return fs::path(archive).concat("_" + std::to_string(DateTime::Now().Ticks) + ".bytes");
}

fs::path BackedUpFile::BackupPath() const {
    fs::path backup = path;
    backup.replace_filename(path.stem().string() + "_backup" + path.extension().string());
    return backup;
}

bool BackedUpFile::Exists() const { return fs::exists(path) || fs::exists(BackupPath()); }

// Reads a file. Returns false if the file is missing, or if it is damaged; it is then archived. Throws if the file is
// intact but can't be used.
bool BackedUpFile::TryRead(const fs::path& file, const Reader& read) {
    if (!fs::exists(file)) return false;
    const Base::Bytes bytes = Base::ReadBytes(file);
    try {
        ReadAll(bytes, read);
        seen = Identify(bytes);
        separate.clear();
        return true;
    } catch (const Base::NewerVersionError&) {
        throw;
    } catch (const std::exception& error) {
        Base::Log("SavefileHelper").Error("Exception while reading {}: {}", file.filename().string(), error.what());
    }
    MoveAside(file);
    return false;
}

bool BackedUpFile::Read(const Reader& read, SaveTrouble& trouble) {
    trouble = SaveTrouble::None;
    try {
        const bool hasFile = fs::exists(path), hasBackup = fs::exists(BackupPath());
        if (TryRead(path, read)) return true;
        if (hasFile) trouble = SaveTrouble::Restored;
        if (TryRead(BackupPath(), read)) {
            fs::rename(BackupPath(), path);
            return true;
        }
        if (hasBackup)
            Base::Log("SavefileHelper").Error("Exception while reading/deserializing backup. Returning null");
        if (hasFile || hasBackup) trouble = SaveTrouble::Lost;
        seen = NoFile;
    } catch (const std::exception& error) {
        const bool isNewer = dynamic_cast<const Base::NewerVersionError*>(&error);
        trouble = isNewer ? SaveTrouble::Newer : SaveTrouble::Unreadable;
        Base::Log("SavefileHelper")
            .Warn("{} isn't changed, because it can't be read: {}", path.filename().string(), error.what());
    }
    return false;
}

void BackedUpFile::Peek(const Reader& read) const {
    const auto readAt = [&](const fs::path& file) { ReadAll(Base::ReadBytes(file), read); };
    if (!fs::exists(path)) return readAt(BackupPath());
    try {
        readAt(path);
    } catch (const Base::NewerVersionError&) {
        throw;
    } catch (const std::exception&) {
        if (!fs::exists(BackupPath())) throw;
        readAt(BackupPath());
    }
}

bool BackedUpFile::IsModifiedElsewhere() const {
    return KeepsBackup && seen && IsWhole(path) && Identify(path) != seen;
}

void BackedUpFile::Claim() {
    seen = Identify(path);
    separate.clear();
}

bool BackedUpFile::Write(std::span<const uint8_t> bytes) {
    if (!IsModifiedElsewhere()) {
        Replace(bytes);
        return true;
    }
    const bool isNew = separate.empty();
    if (isNew) separate = GetArchivePath();
    BackedUpFile(separate).Replace(bytes);
    return !isNew;
}

// Writes the file. The previous file becomes the backup, unless it is damaged; then the existing backup is kept.
void BackedUpFile::Replace(std::span<const uint8_t> bytes) {
    const Base::Bytes sealed = Seal(bytes);
    Base::WriteFileSafely(path, {reinterpret_cast<const char*>(sealed.data()), sealed.size()},
                          KeepsBackup && IsWhole(path) ? BackupPath() : fs::path());
    seen = Identify(sealed);
}

void BackedUpFile::Keep() {
    const BackedUpFile kept(GetArchivePath());
    fs::create_directories(kept.path.parent_path());
    Move(path, kept.path);
    Move(BackupPath(), kept.BackupPath());
    seen = NoFile;
}

void BackedUpFile::SetAside() const { MoveAside(path); }

void BackedUpFile::Delete() {
    if (IsModifiedElsewhere()) return;
    fs::remove(BackupPath());  // the backup is deleted first, because it would otherwise be restored
    fs::remove(path);
    seen = NoFile;
}

}  // namespace Gushmere::Client
