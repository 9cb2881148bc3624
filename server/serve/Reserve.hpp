#pragma once
#include <string>

namespace Gushmere::Server {

// A file that reserves disk space beside an SQLite database. On a full disk even opening a database fails. The file is
// then deleted, so that the host can start the server and free some space.
class Reserve {
public:
    explicit Reserve(const std::string& database);  // deletes the file if necessary, and logs it
    void Keep() const;                              // creates the file again, as large as possible
    void MakeWay() const;

private:
    std::string file;  // empty if the database isn't a local file
};

}  // namespace Gushmere::Server
