#include "client/saves/SaveFile.hpp"

#include <cerrno>
#include <system_error>

#include "base/Files.hpp"
#include "base/Log.hpp"
#include "engine/storage/Preferences.hpp"

namespace Gushmere::Client {
namespace {

namespace fs = std::filesystem;

void MoveAside(const fs::path& file) {
    fs::path aside = file;
    aside.replace_extension("corrupted");
    std::error_code error;
    if (fs::exists(file, error)) fs::rename(file, aside, error);
    if (error) Base::Log("SavefileHelper").Error("Can't set {} aside: {}", file.string(), error.message());
}

// False on damage, which is logged. A file that isn't damaged but can't be used throws.
bool TryRead(const fs::path& path, const SaveFile::Reader& read) {
    const Base::Bytes bytes = Base::ReadBytes(path);
    try {
        Base::BinaryReader reader(bytes);
        read(reader);
        return true;
    } catch (const Base::NewerVersionError&) {
        throw;
    } catch (const std::exception& error) {
        Base::Log("SavefileHelper").Error("Exception while reading {}: {}", path.filename().string(), error.what());
        return false;
    }
}

}  // namespace

fs::path SaveFile::BackupPath() const {
    fs::path backup = path;
    backup.replace_filename(path.stem().string() + "_backup" + path.extension().string());
    return backup;
}

bool SaveFile::Exists() const { return fs::exists(path) || fs::exists(BackupPath()); }

bool SaveFile::Read(const Reader& read, SaveTrouble& trouble) const {
    trouble = SaveTrouble::None;
    try {
        if (fs::exists(path)) {
            if (TryRead(path, read)) return true;
            trouble = SaveTrouble::Restored;
        }
        return LoadBackup(read, trouble);
    } catch (const Base::NewerVersionError& error) {
        Base::Log("SavefileHelper").Warn("{} is left alone: {}", path.filename().string(), error.what());
        trouble = SaveTrouble::Newer;
    } catch (const std::exception& error) {
        Base::Log("SavefileHelper").Error("{} is left alone: {}", path.filename().string(), error.what());
        trouble = SaveTrouble::Unreadable;
    }
    return false;
}

void SaveFile::Peek(const Reader& read) const {
    const auto readAt = [&](const fs::path& file) {
        const Base::Bytes bytes = Base::ReadBytes(file);
        Base::BinaryReader reader(bytes);
        read(reader);
    };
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

bool SaveFile::IsNewer(const Reader& read) const {
    try {
        Peek(read);
        return false;
    } catch (const Base::NewerVersionError&) {
        return true;
    } catch (const std::exception&) {  // missing or damaged
        return false;
    }
}

bool SaveFile::LoadBackup(const Reader& read, SaveTrouble& trouble) const {
    MoveAside(path);
    const fs::path backup = BackupPath();
    if (!fs::exists(backup)) {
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

void SaveFile::Write(std::span<const uint8_t> bytes) const {
    Engine::WriteFileSafely(path, {reinterpret_cast<const char*>(bytes.data()), bytes.size()}, BackupPath());
}

void SaveFile::SetAside() const { MoveAside(path); }

void SaveFile::Delete() const {
    fs::remove(BackupPath());  // first: alone, it would come back
    fs::remove(path);
}

}  // namespace Gushmere::Client
