#pragma once
#include <array>
#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "client/foundation/content/AreaDefinition.hpp"
#include "core/multiplayer/MatchMessages.hpp"

namespace Gushmere::Client {

// The land that a player chooses for himself and his friends. Ten digits say all of it: first those of the ground, then
// how much lava and gas (in Vantrel gas and lava), rock and oil there is, then which land. Friends can tell them to
// each other. Where there is no such thing, its digit is the ground's.
// The first of them was the ground's everywhere once: 5 to 9 count from 0 again, so that known lands keep their number.
struct PrivateLevel {
    enum Resource { Oil, Rock, Gas, Lava, ResourceCount };
    static constexpr size_t SeedLength = 10, AreaCount = 5;
    static constexpr int MostAmount = 4;

    std::string Seed;
    size_t Area = 0;
    std::array<int, ResourceCount> Amounts{2, 2, 2, 2};  // 0 to 4 within what the land may hold

    const AreaDefinition& GetArea() const { return AreaDefinitions::Get()[Area]; }
    const MinMaxIntValue& GetRange(Resource resource) const;
    int GetSupply(Resource resource) const;  // what the chosen amount comes to
    bool IsSeedValid() const;
    void Draw(const std::function<int(int)>& random);  // another ground, with other amounts; the land stays
    void MakeRich();                                   // a good evening for those who have chosen nothing
    void Choose(size_t area);
    void WriteSeed();                        // after changes of area or amounts
    void SetSeed(const std::string& typed);  // a whole one brings its land and amounts along

    Multiplayer::Models::MakePrivateSingleGame ToRequest(std::vector<int32_t> userIDs) const;

private:
    char& DigitOf(Resource resource);
    int ReadAmount(Resource resource);
};

}  // namespace Gushmere::Client
