#include "server/serve/Reserve.hpp"

#include <fcntl.h>
#include <unistd.h>

#include <filesystem>

#include "base/Log.hpp"
#include "server/serve/Backup.hpp"

namespace Gushmere::Server {
namespace {

namespace fs = std::filesystem;

constexpr uintmax_t Whole = 16 << 20, Least = 1 << 20, NeededToOpen = 4 << 20;

uintmax_t FindRoom(const fs::path& file) {
    std::error_code error;
    const fs::space_info room = fs::space(fs::absolute(file).parent_path(), error);
    return error ? Whole : room.available;
}

}  // namespace

Reserve::Reserve(const std::string& database) : file(GetDatabaseFile(database)) {
    if (file.empty()) return;
    file += ".reserve";
    if (FindRoom(file) >= NeededToOpen) return;
    Base::Log("Server").Warn(
        "The disk of {} is full. What is played now may be refused: make room there, or delete players.",
        GetDatabaseFile(database));
    FreeSpace();
}

void Reserve::FreeSpace() const {
    std::error_code ignored;
    if (!file.empty()) fs::remove(file, ignored);
}

// Creates the reserve file. Leaves some disk space free, because otherwise the next write to the database would fail.
void Reserve::Keep() const {
    if (file.empty()) return;
    std::error_code none;
    if (fs::file_size(file, none) >= Whole && !none) return;
    const int room = open(file.c_str(), O_CREAT | O_WRONLY | O_CLOEXEC, S_IRUSR | S_IWUSR);
    if (room < 0) return;
    bool isKept = false;
    for (uintmax_t size = Whole; size >= Least && !isKept; size /= 2) {
        isKept = FindRoom(file) >= size + NeededToOpen / 4 && posix_fallocate(room, 0, static_cast<off_t>(size)) == 0;
    }
    close(room);
    if (!isKept) FreeSpace();
}

}  // namespace Gushmere::Server
