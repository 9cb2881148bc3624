/*
 * Keeps a list of open connections and cuts some when there are too many, when an owner's limit is
 * reached or when a client reads an answer too slowly. A line passes through Open and Give, then
 * Ask, Answer and End for its requests, and finally Close. Open and End put it last, so searches
 * from the front meet the longest unused line first. One mutex guards the list; CutNeighbour and
 * the helpers after it don't lock, so their callers must hold it.
 */
#include "server/web/Connections.hpp"

#include <sys/socket.h>

#include <algorithm>
#include <iterator>

namespace Gushmere::Server {

Connections::Line* Connections::Open(int socket, size_t most) {
    const std::lock_guard lock(mutex);
    Line& line = lines.emplace_back(socket);
    line.Self = std::prev(lines.end());
    if (lines.size() > most) CutSlowest();
    return &line;
}

bool Connections::Give(Line& line, Limits& limits, const Owner& owner) {
    const std::lock_guard lock(mutex);
    line.Home = owner;
    line.Place.emplace(limits, Limits::Use::Connections, owner);
    // CutNeighbour compares Home, so Home must be set before this. Only one neighbour is cut per
    // call.
    return line.Place->Take() || (CutNeighbour(line) && line.Place->Take());
}

void Connections::TakeBack(Line& line) {
    const std::lock_guard lock(mutex);
    line.Place.reset();
    line.Home = {};
}

void Connections::Ask(Line& line) {
    const std::lock_guard lock(mutex);
    line.AwaitsAnswer = true;
    CloseSlowConnections();
}

void Connections::Answer(Line& line) {
    const std::lock_guard lock(mutex);
    line.AwaitsAnswer = false;
    line.ReadUntil = Clock::now() + LongestSending;
}

void Connections::End(Line& line) {
    const std::lock_guard lock(mutex);
    line.AwaitsAnswer = false;
    line.ReadUntil.reset();
    // Splicing keeps Self and pointers to the line valid. From A, B, C, ending A gives B, C, A, so
    // B is considered first.
    lines.splice(lines.end(), lines, line.Self);
}

void Connections::Refuse(Line& line) {
    const std::lock_guard lock(mutex);
    Cut(line);
}

void Connections::Close(Line& line) {
    const std::lock_guard lock(mutex);
    lines.erase(line.Self);
}

// Closes an idle connection from the same address or network as `line` to make room, so that a user with many
// connections doesn't block others.
bool Connections::CutNeighbour(const Line& line) {
    for (const auto home : {&Owner::Household, &Owner::Premises, &Owner::Network}) {
        const auto isNear = [&](const Line& other) {
            return &other != &line && other.Place && other.Home.*home == line.Home.*home;
        };
        if (std::ranges::none_of(lines, isNear)) continue;
        const auto slowest = std::ranges::find_if(
            lines, [&](const Line& one) { return isNear(one) && !one.AwaitsAnswer && !one.IsCut; });
        // The nearest level with a neighbour decides: if all its lines are busy or cut, wider
        // levels aren't tried.
        if (slowest == lines.end()) return false;
        Cut(*slowest);
        return slowest->Place->Take(0);
    }
    return false;
}

void Connections::CutSlowest() {
    const auto slowest =
        std::ranges::find_if(lines, [](const Line& line) { return !line.AwaitsAnswer && !line.IsCut; });
    if (slowest != lines.end()) Cut(*slowest);
}

void Connections::CloseSlowConnections() {
    const auto now = Clock::now();
    // Ask is the trigger, not a timer. After a search at 10.0 s, a request at 10.4 s skips it and
    // one at 11.0 s searches again.
    if (now - looked < std::chrono::seconds(1)) return;
    looked = now;
    for (Line& line : lines) {
        if (line.ReadUntil && *line.ReadUntil < now && !line.IsCut) Cut(line);
    }
}

// Ends traffic in both directions but keeps the descriptor open and the entry listed until Close.
void Connections::Cut(Line& line) {
    line.IsCut = true;
    shutdown(line.Socket, SHUT_RDWR);
}

}  // namespace Gushmere::Server
