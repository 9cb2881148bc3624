#pragma once
#include <string>

#include "server/GameServer.hpp"

namespace Gushmere::Server {

// Writes the database and the server's key to a file, and explains how to restore them. Can be called while the server
// is running. Throws with a readable message if the backup fails.
void WriteBackup(const Options& options, const std::string& file);

// Returns the file of an SQLite database, or an empty text for other databases.
std::string GetDatabaseFile(const std::string& database);
// Throws if the database doesn't exist. Otherwise, opening it would create an empty database, as if everything had been
// lost.
void RequireDatabaseFile(const std::string& database);

}  // namespace Gushmere::Server
