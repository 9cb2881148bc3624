#pragma once
#include <string>

namespace Gushmere::Server {

// A file that reserves disk space beside an SQLite database. If the disk is full, even opening a database fails. The
// reserve is then deleted, so that the host can start the server and free some space.
class Reserve {
public:
    explicit Reserve(const std::string& database);  // if the disk is full, deletes the reserve and logs a warning
    void Keep() const;  // creates the reserve file if it's missing, smaller if space is short
    void FreeSpace() const;

private:
    std::string file;  // the file's path; empty if the database isn't a local file
};

}  // namespace Gushmere::Server
