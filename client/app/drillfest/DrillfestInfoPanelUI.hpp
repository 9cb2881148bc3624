#pragma once
#include <string>

namespace Gushmere::Client {

class DrillfestChallengeDefinition;

// Returns a text such as "Yours: ¥9'600. More than ¥14'000 wins the next medal."
std::string DescribeDrillfestScore(const DrillfestChallengeDefinition& challenge);

}  // namespace Gushmere::Client
