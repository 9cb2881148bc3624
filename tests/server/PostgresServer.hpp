#pragma once
#include <string>

namespace Gushmere::Testing {

bool WantsPostgres();  // by the environment

// A new, empty database of a PostgreSQL server that runs for this test program only. Throws where none is installed.
std::string MakePostgresDatabase();
std::string MakePostgresDatabaseAtHost();  // its address is as people write it: postgresql://USER@HOST/NAME
void RestartPostgres();                    // as after a failure: all connections break
double PostgresSeconds();                  // of processors, that it has used so far; 0 where it doesn't run

}  // namespace Gushmere::Testing
