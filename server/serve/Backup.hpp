#pragma once
#include <string>

#include "server/GameServer.hpp"

namespace Gushmere::Server {

// Writes all that is played to a file, and by which key players know the server, also while it runs. Tells how to go
// back to it. Throws, and says in words why not.
void WriteBackup(const Options& options, const std::string& file);

// The file of an SQLite database; empty for others.
std::string GetDatabaseFile(const std::string& database);
// Throws where there is none: to open it would make an empty one, and all seems to be lost.
void ExpectDatabase(const std::string& database);

}  // namespace Gushmere::Server
