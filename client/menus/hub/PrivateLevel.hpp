#pragma once
#include <cstdint>
#include <functional>
#include <string>
#include <variant>
#include <vector>

#include "client/foundation/content/AreaDefinition.hpp"
#include "core/level/LevelGenInput.hpp"
#include "core/multiplayer/MatchMessages.hpp"

namespace Gushmere::Client {

// The land that a player chooses for himself, or for his friends, too. Ten digits say all of it, and stay as he has
// typed them: the whole number is its ground's, the last digit says which land, and those before it say how much lies
// there. From right to left they are oil, water, rock with granite, and gas with lava; in the Valley the fourth is
// granite, and in the deep they are water, rock and dynamite. Friends have oil, rock, gas and lava.
struct PrivateLevel {
    enum Resource { Oil, Rock, Gas, Lava, Water, HardRock, Dynamite, ResourceCount };
    static constexpr size_t SeedLength = 10, AreaCount = 5;  // friends know the first five lands

    bool IsAlone = false;
    std::string Seed;
    size_t Area = 0;

    size_t GetLandCount() const { return IsAlone ? AreaDefinitions::Get().size() : AreaCount; }
    const AreaDefinition& GetArea() const { return AreaDefinitions::Get()[Area]; }
    const MinMaxIntValue& GetRange(Resource resource) const;
    // What there is to choose of. Two that share a digit are the first one's.
    std::vector<Resource> GetResources() const;
    bool AreShared(Resource one, Resource other) const;
    int GetMost() const { return IsAlone ? 8 : 4; }
    int GetAmount(Resource resource) const;  // 0 to that, within what the land may hold
    void SetAmount(Resource resource, int amount);
    int GetSupply(Resource resource) const;  // what it comes to
    bool IsSeedValid() const;
    void Draw(const std::function<int(int)>& random);  // another ground, with other amounts; the land stays
    void MakeRich();                                   // a good evening for those who have chosen nothing
    void Choose(size_t area);                          // the other digits stay
    void SetSeed(const std::string& typed);            // a whole one brings its land and amounts along

    Multiplayer::Models::MakePrivateSingleGame ToRequest(std::vector<int32_t> userIDs) const;
    // To be played alone.
    std::variant<LevelGenInput, DeepModeLevelGenInput> ToInput() const;
    TenantLevelInput GetTenantInput() const;

private:
    size_t GetDigit(Resource resource) const;  // its place in the seed; SeedLength: it has none
    std::string whole = "0000000000";          // the last one that was: amounts are read there while he types
};

}  // namespace Gushmere::Client
