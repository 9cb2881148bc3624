#pragma once
#include <sys/types.h>

#include <string>

namespace Gushmere::Testing {

int FindFreePort();

// Runs the server as a separate program, which can be killed.
class ServerProcess {
public:
    ServerProcess(std::string folder, std::string database, int port);
    ~ServerProcess() { Kill(); }
    ServerProcess(const ServerProcess&) = delete;

    void Start();  // starts the server and waits until it is ready
    void Kill();   // kills the server without warning
    std::string Address() const { return "https://127.0.0.1:" + std::to_string(port); }
    int Process() const { return process; }
    const std::string Folder, Database;

private:
    int port;
    pid_t process = 0;
};

}  // namespace Gushmere::Testing
