/*
 * Starts and kills a real server program for tests, and finds ports for it. FindFreePort combines
 * a reservation among test programs with a check that the system can bind the port. Start returns
 * only after the server has printed a line, so that tests can connect at once, and Kill waits
 * until the process is gone, so that Start can be called again with the same port and database.
 */
#include "tests/server/ServerProcess.hpp"

#include <arpa/inet.h>
#include <fcntl.h>
#include <netinet/in.h>
#include <spawn.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <sys/wait.h>
#include <unistd.h>

#include <array>
#include <csignal>
#include <cstdio>
#include <stdexcept>

#include "tests/folders/Folders.hpp"

extern char** environ;

namespace Gushmere::Testing {

namespace {

// Reserves a port, so that no other test uses it. The reservation is a socket that is named after the port.
bool Claim(int port) {
    const int socket = ::socket(AF_UNIX, SOCK_DGRAM | SOCK_CLOEXEC, 0);
    sockaddr_un address{};
    address.sun_family = AF_UNIX;
    // The name starts after a zero byte, which on Linux means that no file is created. The system
    // drops the name when the socket is closed.
    std::snprintf(address.sun_path + 1, sizeof address.sun_path - 1, "gushmere-test-port-%d", port);
    const bool isOurs = bind(socket, reinterpret_cast<sockaddr*>(&address), sizeof address) == 0;
    // On success the socket stays open on purpose, because closing it would end the reservation.
    // It lasts until the test program ends.
    if (!isOurs) close(socket);
    return isOurs;
}

bool IsFree(int port) {
    const int socket = ::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_ANY);
    address.sin_port = htons(static_cast<uint16_t>(port));
    const bool isFree = bind(socket, reinterpret_cast<sockaddr*>(&address), sizeof address) == 0;
    close(socket);
    return isFree;
}

}  // namespace

// Chooses a port below the range that the system assigns to outgoing connections. Otherwise the port might be taken
// before the server starts or restarts.
int FindFreePort() {
    static int next = 10'000;
    for (; next < 32'000; ++next) {
        // If another program has claimed 10000 and 10001 is free, this returns 10001 and the next
        // search starts at 10002.
        if (Claim(next) && IsFree(next)) return next++;
    }
    throw std::runtime_error("no free port");
}

ServerProcess::ServerProcess(std::string folder, std::string database, int port)
    : Folder(std::move(folder)), Database(std::move(database)), port(port) {}

void ServerProcess::Start() {
    std::array<int, 2> pipe{};
    // The server inherits only the copy that becomes its standard output, since both original ends
    // are closed when it starts.
    if (pipe2(pipe.data(), O_CLOEXEC) != 0) throw std::runtime_error("no pipe");
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_adddup2(&actions, pipe[1], STDOUT_FILENO);
    std::array<std::string, 7> words{BuiltFolder + "/../server/gushmere-serve",
                                     "--port",
                                     std::to_string(port),
                                     "--data",
                                     Folder,
                                     "--database",
                                     Database};
    // Has one element more than the words, because the list must end with a null pointer.
    std::array<char*, 8> arguments{};
    for (size_t i = 0; i < words.size(); ++i) arguments[i] = words[i].data();
    const int failure = posix_spawn(&process, arguments[0], &actions, nullptr, arguments.data(), environ);
    posix_spawn_file_actions_destroy(&actions);
    // Without this, the loop below would wait forever if the server ended early, because the pipe
    // would still have a writer.
    close(pipe[1]);
    char letter = 0;
    while (failure == 0 && read(pipe[0], &letter, 1) == 1 && letter != '\n') continue;
    close(pipe[0]);
    if (letter != '\n') throw std::runtime_error("The server doesn't start.");
}

void ServerProcess::Kill() {
    // Makes a second call harmless. Signalling process 0 would kill the tests' own process group.
    if (process == 0) return;
    kill(process, SIGKILL);
    waitpid(process, nullptr, 0);
    process = 0;
}

}  // namespace Gushmere::Testing
