#pragma once
#include <string>

namespace Gushmere::Server {

// A file beside an SQLite database that only takes room. Where the disk is full, even opening a database fails: then it
// makes way, so that its host can start the server and delete what he doesn't need.
class Reserve {
public:
    explicit Reserve(const std::string& database);  // makes way where it must, and says so
    void Keep() const;                              // the room again, or what is left of it
    void MakeWay() const;

private:
    std::string file;  // empty: the database has a disk of its own
};

}  // namespace Gushmere::Server
