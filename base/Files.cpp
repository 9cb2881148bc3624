#include "base/Files.hpp"

#include <fcntl.h>
#include <unistd.h>
#include <zlib.h>

#include <cerrno>
#include <fstream>
#include <system_error>

namespace Base {
namespace {

// Reads the whole file or throws. The disk may fail halfway, and half of a file would be useless.
template <class Content>
Content Read(const std::filesystem::path& path) {
    std::ifstream file(path, std::ios::binary);
    Content content(file ? std::filesystem::file_size(path) : 0, {});
    if (!file.read(reinterpret_cast<char*>(content.data()), static_cast<std::streamsize>(content.size()))) {
        throw std::system_error(errno, std::generic_category(), "can't read " + path.string());
    }
    return content;
}

class OpenFile {
public:
    explicit OpenFile(const std::filesystem::path& path)
        : number(::open(path.c_str(), O_WRONLY | O_CREAT | O_TRUNC, 0600)) {
        if (number < 0) Fail("can't create " + path.string());
    }
    ~OpenFile() {
        if (number >= 0) ::close(number);
    }
    void Write(std::string_view bytes) {
        while (!bytes.empty()) {
            const ssize_t written = ::write(number, bytes.data(), bytes.size());
            if (written < 0 && errno == EINTR) continue;
            if (written <= 0) Fail("can't write");
            bytes.remove_prefix(static_cast<size_t>(written));
        }
        if (::fsync(number) != 0) Fail("can't sync");
    }

private:
    [[noreturn]] static void Fail(const std::string& what) {
        throw std::system_error(errno, std::generic_category(), what);
    }
    int number;
};

// Makes sure that a renamed file survives a power cut. Errors are ignored, since some file systems can't sync folders.
void SyncFolder(const std::filesystem::path& folder) {
    const int number = ::open(folder.empty() ? "." : folder.c_str(), O_RDONLY | O_DIRECTORY);
    if (number < 0) return;
    ::fsync(number);
    ::close(number);
}

}  // namespace

std::string ReadText(const std::filesystem::path& file) { return Read<std::string>(file); }
Bytes ReadBytes(const std::filesystem::path& file) { return Read<Bytes>(file); }

void WriteFileSafely(const std::filesystem::path& file, std::string_view bytes, const std::filesystem::path& previous) {
    if (file.has_parent_path()) std::filesystem::create_directories(file.parent_path());
    std::filesystem::path temporary = file;
    temporary += ".new";
    try {
        OpenFile(temporary).Write(bytes);
        if (!previous.empty() && std::filesystem::exists(file)) std::filesystem::rename(file, previous);
        std::filesystem::rename(temporary, file);
        SyncFolder(file.parent_path());
    } catch (...) {
        std::error_code ignored;
        std::filesystem::remove(temporary, ignored);
        throw;
    }
}

std::filesystem::path GetAsideName(const std::filesystem::path& file) {
    std::filesystem::path aside = file;
    aside.replace_extension("corrupted");
    for (int i = 2; std::filesystem::exists(std::filesystem::symlink_status(aside)); ++i) {
        aside.replace_filename(file.stem().string() + "_" + std::to_string(i) + ".corrupted");
    }
    return aside;
}

std::filesystem::path SetAside(const std::filesystem::path& file) {
    const std::filesystem::path aside = GetAsideName(file);
    std::filesystem::rename(file, aside);
    return aside;
}

uint32_t Checksum(std::span<const uint8_t> bytes) {
    return static_cast<uint32_t>(::crc32_z(0, bytes.data(), bytes.size()));
}

}  // namespace Base
