#include "engine/app/FolderLock.hpp"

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

constexpr const char *LockName = "open.lock", *SocketName = "open.listener";
constexpr float LongestRaise = 1;  // how long to wait until the window is in front, in seconds
constexpr int LongestWaitInMs = 3000;
constexpr std::chrono::milliseconds LongestShutdown(6000), Pause(50);
constexpr char IsShown = 'y', IsHidden = 'n';
constexpr size_t MostBytes = 16 << 10;  // small enough for the socket's buffer, so that sending never blocks

// Names the socket by the folder's file descriptor, since its full path may be too long for a socket address.
sockaddr_un GetSocketAddress(int folder) {
    sockaddr_un address{};
    address.sun_family = AF_UNIX;
    const std::string path = fmt::format("/proc/self/fd/{}/{}", folder, SocketName);
    std::memcpy(address.sun_path, path.c_str(), path.size() + 1);
    return address;
}

void Close(int& file) {
    if (file >= 0) ::close(std::exchange(file, -1));
}

}  // namespace

FolderLock::FolderLock(const std::filesystem::path& path) {
    std::error_code ignored;
    std::filesystem::create_directories(path, ignored);
    folder = ::open(path.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    lock = ::openat(folder, LockName, O_RDWR | O_CREAT | O_CLOEXEC, 0600);
    if (TakeLock()) return;
    isHeld = lock < 0 || errno != EWOULDBLOCK;
    if (isHeld) Base::Log("FolderLock").Warn("{} can't be locked: {}", path.string(), std::strerror(errno));
}

FolderLock::~FolderLock() {
    StopAnswering();
    for (int* file : {&lock, &folder}) Close(*file);
}

void FolderLock::StopAnswering() {
    answering = {};
    if (listener >= 0) ::unlinkat(folder, SocketName, 0);
    for (int* file : {&client, &listener}) Close(*file);
}

bool FolderLock::TakeLock() { return lock >= 0 && ::flock(lock, LOCK_EX | LOCK_NB) == 0; }

std::optional<bool> FolderLock::SendToOwner(const std::string& words) const {
    int connection = ::socket(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0);
    const sockaddr_un address = GetSocketAddress(folder);
    char answer = 0;
    if (::connect(connection, reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0) {
        ::send(connection, words.data(), words.size(), MSG_NOSIGNAL);
        ::shutdown(connection, SHUT_WR);
        pollfd waiting{connection, POLLIN, 0};
        if (::poll(&waiting, 1, LongestWaitInMs) == 1 && ::read(connection, &answer, 1) != 1) answer = 0;
    }
    Close(connection);
    return answer ? std::optional(answer == IsShown) : std::nullopt;
}

bool FolderLock::RaiseRunningGame(const std::vector<std::string>& words) {
    std::string all;
    for (const std::string& word : words) all.append(word).push_back('\0');
    if (all.size() > MostBytes) return false;
    const auto end = std::chrono::steady_clock::now() + LongestShutdown;
    while (std::chrono::steady_clock::now() < end) {
        if (const auto isShown = SendToOwner(all)) return *isShown;
        if (isHeld = TakeLock(); isHeld) return false;
        std::this_thread::sleep_for(Pause);
    }
    return false;
}

void FolderLock::AnswerOtherStarts(App& app, StartHandler handler) {
    onStart = std::move(handler);
    listener = ::socket(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0);
    const sockaddr_un address = GetSocketAddress(folder);
    ::unlinkat(folder, SocketName, 0);  // the socket may be left over from a game that was killed
    if (::bind(listener, reinterpret_cast<const sockaddr*>(&address), sizeof address) != 0 ||
        ::listen(listener, 4) != 0) {
        // The game also runs without this socket. It is only needed to raise the window when the game is started a
        // second time.
        Close(listener);
        return;
    }
    answering = app.FrameBegan.Subscribe([this](App& running, float seconds) { Answer(running, seconds); });
}

bool FolderLock::Receive() {
    if (hasReceived) return true;
    std::array<char, 4096> part{};
    ssize_t size = 0;
    while ((size = ::recv(client, part.data(), part.size(), 0)) > 0 && received.size() <= MostBytes) {
        received.append(part.data(), static_cast<size_t>(size));
    }
    if (size < 0 && errno == EAGAIN) return false;
    hasReceived = true;
    std::vector<std::string> words;
    for (size_t begin = 0, end = 0; (end = received.find('\0', begin)) != std::string::npos; begin = end + 1) {
        words.push_back(received.substr(begin, end - begin));
    }
    if (onStart && !words.empty())
        CallGuarded("handling the command line of another start", [&] { onStart(std::move(words)); });
    return true;
}

void FolderLock::Answer(App& app, float seconds) {
    if (client < 0) {
        client = ::accept4(listener, nullptr, nullptr, SOCK_CLOEXEC | SOCK_NONBLOCK);
        if (client < 0) return;
        waited = 0;
        hasReceived = false;
        received.clear();
        if (app.Window) app.Window->Raise();
    }
    waited += seconds;
    constexpr float ShortestRaise = 0.1f;  // seconds until the focus is checked; a raised window may lose it again
    const bool isShown = app.Window && app.Screen.HasFocus && waited > ShortestRaise;
    if ((!Receive() || !isShown) && waited <= LongestRaise) return;
    ::send(client, isShown ? &IsShown : &IsHidden, 1, MSG_NOSIGNAL);
    Close(client);
}

}  // namespace Engine
