#include "base/Files.hpp"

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

}  // namespace

std::string ReadText(const std::filesystem::path& file) { return Read<std::string>(file); }
Bytes ReadBytes(const std::filesystem::path& file) { return Read<Bytes>(file); }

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
