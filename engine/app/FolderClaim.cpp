#include "engine/app/FolderClaim.hpp"

#include <fcntl.h>
#include <fmt/format.h>
#include <poll.h>
#include <sys/file.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

#include <array>
#include <cerrno>
#include <chrono>
#include <cstring>
#include <thread>
#include <utility>

#include "base/Log.hpp"
#include "engine/app/App.hpp"
#include "engine/app/Guard.hpp"
#include "engine/app/Window.hpp"

namespace Engine {
namespace {

constexpr const char *LockName = "open.lock", *DoorName = "open.door";
constexpr float LongestTry = 1;  // seconds until the window should have come to the front
constexpr int LongestWaitInMs = 3000;
constexpr std::chrono::milliseconds LongestEnd(6000), Pause(50);
constexpr char IsShown = 'y', IsHidden = 'n';
constexpr size_t MostTold = 16 << 10;  // fits into the socket: nobody waits to be heard

// By the folder's number: a socket's whole path may be too long for its address.
sockaddr_un GetDoor(int folder) {
    sockaddr_un address{};
    address.sun_family = AF_UNIX;
    const std::string path = fmt::format("/proc/self/fd/{}/{}", folder, DoorName);
    std::memcpy(address.sun_path, path.c_str(), path.size() + 1);
    return address;
}

void Close(int& file) {
    if (file >= 0) ::close(std::exchange(file, -1));
}

}  // namespace

FolderClaim::FolderClaim(const std::filesystem::path& path) {
    std::error_code ignored;
    std::filesystem::create_directories(path, ignored);
    folder = ::open(path.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    lock = ::openat(folder, LockName, O_RDWR | O_CREAT | O_CLOEXEC, 0600);
    if (TakeLock()) return;
    isHeld = lock < 0 || errno != EWOULDBLOCK;
    if (isHeld) Base::Log("FolderClaim").Warn("{} can't be locked: {}", path.string(), std::strerror(errno));
}

FolderClaim::~FolderClaim() {
    StopFollowing();
    for (int* file : {&lock, &folder}) Close(*file);
}

void FolderClaim::StopFollowing() {
    following = {};
    if (door >= 0) ::unlinkat(folder, DoorName, 0);
    for (int* file : {&guest, &door}) Close(*file);
}

bool FolderClaim::TakeLock() { return lock >= 0 && ::flock(lock, LOCK_EX | LOCK_NB) == 0; }

std::optional<bool> FolderClaim::AskOther(const std::string& words) const {
    int caller = ::socket(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0);
    const sockaddr_un address = GetDoor(folder);
    char answer = 0;
    if (::connect(caller, reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0) {
        ::send(caller, words.data(), words.size(), MSG_NOSIGNAL);
        ::shutdown(caller, SHUT_WR);
        pollfd waiting{caller, POLLIN, 0};
        if (::poll(&waiting, 1, LongestWaitInMs) == 1 && ::read(caller, &answer, 1) != 1) answer = 0;
    }
    Close(caller);
    return answer ? std::optional(answer == IsShown) : std::nullopt;
}

bool FolderClaim::ShowOther(const std::vector<std::string>& words) {
    std::string all;
    for (const std::string& word : words) all.append(word).push_back('\0');
    if (all.size() > MostTold) return false;
    const auto end = std::chrono::steady_clock::now() + LongestEnd;
    while (std::chrono::steady_clock::now() < end) {
        if (const auto isShown = AskOther(all)) return *isShown;
        if (isHeld = TakeLock(); isHeld) return false;
        std::this_thread::sleep_for(Pause);
    }
    return false;
}

void FolderClaim::Follow(App& app, Hearer hearer) {
    hears = std::move(hearer);
    door = ::socket(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0);
    const sockaddr_un address = GetDoor(folder);
    ::unlinkat(folder, DoorName, 0);  // of a game that was killed
    if (::bind(door, reinterpret_cast<const sockaddr*>(&address), sizeof address) != 0 || ::listen(door, 4) != 0) {
        Close(door);  // then another start says that the game is open
        return;
    }
    following = app.FrameBegan.Subscribe([this](App& running, float seconds) { Answer(running, seconds); });
}

bool FolderClaim::Hear() {
    if (hasHeard) return true;
    std::array<char, 4096> part{};
    ssize_t size = 0;
    while ((size = ::recv(guest, part.data(), part.size(), 0)) > 0 && told.size() <= MostTold) {
        told.append(part.data(), static_cast<size_t>(size));
    }
    if (size < 0 && errno == EAGAIN) return false;
    hasHeard = true;
    std::vector<std::string> words;
    for (size_t begin = 0, end = 0; (end = told.find('\0', begin)) != std::string::npos; begin = end + 1) {
        words.push_back(told.substr(begin, end - begin));
    }
    if (hears && !words.empty()) Guarded("doing what another start was told", [&] { hears(std::move(words)); });
    return true;
}

void FolderClaim::Answer(App& app, float seconds) {
    if (guest < 0) {
        guest = ::accept4(door, nullptr, nullptr, SOCK_CLOEXEC | SOCK_NONBLOCK);
        if (guest < 0) return;
        waited = 0;
        hasHeard = false;
        told.clear();
        if (app.Window) app.Window->Raise();
    }
    waited += seconds;
    constexpr float LeastTry = 0.1f;  // the system may take the focus from it again
    const bool isShown = app.Window && app.Screen.HasFocus && waited > LeastTry;
    if ((!Hear() || !isShown) && waited <= LongestTry) return;
    ::send(guest, isShown ? &IsShown : &IsHidden, 1, MSG_NOSIGNAL);
    Close(guest);
}

}  // namespace Engine
