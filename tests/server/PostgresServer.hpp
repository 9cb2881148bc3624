#pragma once
#include <string>

namespace Gushmere::Testing {

bool WantsPostgres();  // whether the environment selects PostgreSQL for the tests

// Creates an empty database on a PostgreSQL server that runs only for this test program. Throws if PostgreSQL isn't
// installed.
std::string MakePostgresDatabase();
std::string MakePostgresDatabaseAtHost();  // returns the address in the usual form: postgresql://USER@HOST/NAME
void RestartPostgres();                    // breaks all connections, to simulate a failure
double PostgresSeconds();                  // the processor time used by PostgreSQL; 0 if it isn't running

}  // namespace Gushmere::Testing
