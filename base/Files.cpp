#include "base/Files.hpp"

#include <cerrno>
#include <fstream>
#include <system_error>

namespace Base {
namespace {

// Half a file is none: a disk may fail in the middle.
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

}  // namespace Base
