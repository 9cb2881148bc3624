#pragma once
#include <string>

#include "core/level/Level.hpp"

// What the player gets and has to pay when giving back the land. The questions that ask for confirmation list it.
namespace Gushmere::Client {

// Returns whether the player can still return unused months of the lease. This isn't possible in the last month.
bool HasLeaseLeft(const Level& level);
// Returns the debt from loans that were taken in town. The bank collects it at the end of the year.
int GetDebtInTown();

// Returns the question, followed by the terms for returning the remaining months, one amount per line.
std::string AppendReturnTerms(const std::string& question, const Level& level);
// Returns the question, followed by the terms for ending the year now, including fines and loans.
std::string AppendYearEndTerms(const std::string& question, const Level& level);

}  // namespace Gushmere::Client
