#pragma once
#include <chrono>
#include <list>
#include <mutex>
#include <optional>

#include "server/Limits.hpp"

namespace Gushmere::Server {

// The time limit for sending a request, and for reading its answer. Even slow connections can transfer a whole save
// within this time.
constexpr std::chrono::seconds LongestSending{60};

// All open connections. If there are too many, closes those that have been idle longest, but never one whose request is
// still being processed. Also closes the connections of clients that read their answer too slowly.
class Connections {
public:
    using Clock = std::chrono::steady_clock;
    struct Line {
        explicit Line(int socket) : Socket(socket) {}
        const int Socket;
        Owner Home{};  // the client whose limits apply; behind a proxy, set for each request
        std::optional<Limits::Taken> Place{};
        bool AwaitsAnswer = false, IsCut = false;
        std::optional<Clock::time_point> ReadUntil{};
        std::list<Line>::iterator Self{};
    };

    Line* Open(int socket, size_t most);
    // Assigns a connection to an owner. Returns false if the owner has too many connections.
    bool Give(Line& line, Limits& limits, const Owner& owner);
    void TakeBack(Line& line);
    void Ask(Line& line);
    void Answer(Line& line);  // starts the time limit for the client to read the answer
    void End(Line& line);
    void Refuse(Line& line);
    void Close(Line& line);  // must be called before the socket's number can be reused

private:
    bool CutNeighbour(const Line& line);
    void CutSlowest();
    void CloseSlowConnections();
    static void Cut(Line& line);

    std::mutex mutex;
    Clock::time_point looked;
    std::list<Line> lines;
};

}  // namespace Gushmere::Server
