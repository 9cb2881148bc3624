#pragma once
#include <array>
#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "client/foundation/content/AreaDefinition.hpp"
#include "core/multiplayer/MatchMessages.hpp"

namespace Gushmere::Client {

// The land that a player chooses for himself and his friends. Ten digits say all of it: six for the ground, then how
// much gas (or lava), rock and oil there is, then which land. Friends can tell them to each other.
struct PrivateLevel {
    enum Resource { Oil, Rock, Gas, Lava, ResourceCount };
    static constexpr size_t SeedLength = 10, AreaCount = 5;
    static constexpr int MostAmount = 4;

    std::string Seed;
    size_t Area = 0;
    std::array<int, ResourceCount> Amounts{2, 2, 2, 2};  // 0 to 4 within what the land may hold

    const AreaDefinition& GetArea() const { return AreaDefinitions::Get()[Area]; }
    const MinMaxIntValue& GetRange(Resource resource) const;
    bool IsSeedValid() const;
    void Draw(const std::function<int(int)>& random);  // another ground, with other amounts; the land stays
    void MakeRich();                                   // a good evening for those who have chosen nothing
    void Choose(size_t area);
    void WriteSeed();                        // after changes of area or amounts
    void SetSeed(const std::string& typed);  // a whole one brings its land and amounts along

    Multiplayer::Models::MakePrivateSingleGame ToRequest(std::vector<int32_t> userIDs) const;
};

}  // namespace Gushmere::Client
