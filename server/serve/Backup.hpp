#pragma once
#include <string>

#include "server/GameServer.hpp"

namespace Gushmere::Server {

// Writes the database and the server's key to a file, also while the server is running, and explains how to restore
// them. Throws with a readable message if that fails.
void WriteBackup(const Options& options, const std::string& file);

// Returns the file of an SQLite database; empty for other databases.
std::string GetDatabaseFile(const std::string& database);
// Throws if the database doesn't exist. Opening it would create an empty one, as if everything had been lost.
void RequireDatabaseFile(const std::string& database);

}  // namespace Gushmere::Server
