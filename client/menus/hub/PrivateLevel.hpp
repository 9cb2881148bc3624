#pragma once
#include <array>
#include <cstdint>
#include <functional>
#include <string>
#include <variant>
#include <vector>

#include "client/foundation/content/AreaDefinition.hpp"
#include "core/level/LevelGenInput.hpp"
#include "core/multiplayer/MatchMessages.hpp"

namespace Gushmere::Client {

// The land that a player chooses for himself, or for his friends, too. Ten digits say all of it: first those of the
// ground, then how much lava and gas (in Vantrel gas and lava), rock and oil there is, then which land. Friends can
// tell them to each other. Underground it is hard rock, rock, water and oil; in the deep dynamite, rock and water.
// Where there is no such thing, its digit is the ground's. The first of them was the ground's everywhere once: 5 to 9
// count from 0 again, so that known lands keep their number.
struct PrivateLevel {
    enum Resource { Oil, Rock, Gas, Lava, Water, HardRock, Dynamite, ResourceCount };
    static constexpr size_t SeedLength = 10, AreaCount = 5;  // private games know the first five lands
    static constexpr int MostAmount = 4;

    size_t LandCount = AreaCount;
    std::string Seed;
    size_t Area = 0;
    std::array<int, ResourceCount> Amounts{2, 2, 2, 2, 2, 2, 2};  // 0 to 4 within what the land may hold

    const AreaDefinition& GetArea() const { return AreaDefinitions::Get()[Area]; }
    const MinMaxIntValue& GetRange(Resource resource) const;
    std::vector<Resource> GetResources() const;  // what there is to choose of
    int GetSupply(Resource resource) const;      // what the chosen amount comes to
    bool IsSeedValid() const;
    void Draw(const std::function<int(int)>& random);  // another ground, with other amounts; the land stays
    void MakeRich();                                   // a good evening for those who have chosen nothing
    void Choose(size_t area);                          // whoever only looks, and comes back, finds the same number
    void WriteSeed();                                  // after changes of amounts
    void SetSeed(const std::string& typed);            // a whole one brings its land and amounts along

    Multiplayer::Models::MakePrivateSingleGame ToRequest(std::vector<int32_t> userIDs) const;
    // The same ground, to be played alone.
    std::variant<LevelGenInput, DeepModeLevelGenInput> ToInput() const;
    TenantLevelInput GetTenantInput() const;

private:
    size_t GetDigit(Resource resource) const;  // its place in the seed; SeedLength: it has none
    int ReadAmount(Resource resource);
    void FitSeed();

    // As the player gave it.
    std::string givenSeed;
    std::array<int, ResourceCount> givenAmounts{};
};

}  // namespace Gushmere::Client
