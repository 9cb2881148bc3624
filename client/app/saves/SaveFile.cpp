#include "client/app/saves/SaveFile.hpp"

#include <fstream>
#include <iterator>

#include "base/Log.hpp"
#include "engine/storage/Preferences.hpp"

namespace Gushmere::Client::SaveFile {
namespace {

namespace Files = std::filesystem;

spdlog::logger& Log() {
    static const auto log = Base::GetLog("SavefileHelper");
    return *log;
}

void ReadOne(const Files::path& path, const Reader& read) {
    std::ifstream file(path, std::ios::binary);
    if (!file) throw std::runtime_error("can't open " + path.filename().string());
    const std::string text{std::istreambuf_iterator<char>(file), {}};
    Base::BinaryReader reader({reinterpret_cast<const uint8_t*>(text.data()), text.size()});
    read(reader);
}

}  // namespace

Files::path GetBackupPath(const Files::path& path) {
    return path.parent_path() / (path.stem().string() + "_backup" + path.extension().string());
}

void SetAside(const Files::path& path) {
    std::error_code missing;
    Files::rename(path, Files::path(path).replace_extension("corrupted"), missing);
}

bool Write(const Files::path& path, const Base::Bytes& bytes) {
    const Files::path next = Files::path(path).concat(".next");
    try {
        Engine::WriteFileSafely(next, {reinterpret_cast<const char*>(bytes.data()), bytes.size()});
        if (Files::exists(path)) Files::rename(path, GetBackupPath(path));
        Files::rename(next, path);
        return true;
    } catch (const std::exception& error) {
        Log().error("{} isn't saved: {}", path.filename().string(), error.what());
        return false;
    }
}

bool Read(const Files::path& path, const Reader& read) {
    const Files::path backup = GetBackupPath(path);
    for (const Files::path& one : {path, backup}) {
        if (!Files::exists(one)) continue;
        try {
            ReadOne(one, read);
            if (one == backup) Files::rename(backup, path);
            return true;
        } catch (const NewerVersion&) {
            throw;
        } catch (const std::exception& error) {
            Log().error("{} can't be read and is set aside: {}", one.filename().string(), error.what());
            SetAside(one);
        }
    }
    return false;
}

void Delete(const Files::path& path) {
    std::error_code missing;
    // The backup first: alone it would come back.
    Files::remove(GetBackupPath(path), missing);
    Files::remove(path, missing);
}

}  // namespace Gushmere::Client::SaveFile
