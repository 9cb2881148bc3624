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

// A land that the player configures, for themselves or for a private game. Its seed has ten digits. The whole number
// determines the ground, and the last digit also selects the area. Some of the digits before it set the amounts of
// resources; GetDigit shows which digit belongs to which resource.
struct PrivateLevel {
    enum Resource { Oil, Rock, Gas, Lava, Water, HardRock, Dynamite, ResourceCount };
    static constexpr size_t SeedLength = 10, AreaCount = 5;  // private games offer the first five areas

    bool IsSinglePlayer = false;
    std::string Seed;
    size_t Area = 0;

    size_t GetLandCount() const { return IsSinglePlayer ? AreaDefinitions::Get().size() : AreaCount; }
    const AreaDefinition& GetArea() const { return AreaDefinitions::Get()[Area]; }
    const MinMaxIntValue& GetRange(Resource resource) const;
    // Returns the resources whose amount can be chosen. If two resources use the same digit of the seed, only the first
    // one is included.
    std::vector<Resource> GetResources() const;
    bool AreShared(Resource one, Resource other) const;
    int GetMaxAmount() const { return IsSinglePlayer ? 8 : 4; }
    int GetAmount(Resource resource) const;  // returns the chosen amount as a step from 0 to GetMaxAmount()
    void SetAmount(Resource resource, int amount);
    int GetSupply(Resource resource) const;  // converts the step returned by GetAmount to the real amount in the land
    bool IsSeedValid() const;
    // Chooses a random landscape and random resources in the same area.
    void Draw(const std::function<int(int)>& random);
    void ChooseGenerousAmounts();            // selects amounts that make the land rich
    void Choose(size_t area);                // selects an area by changing only the last digit of the seed
    void SetSeed(const std::string& typed);  // sets the seed; a complete seed also determines the area and the amounts

    Multiplayer::Models::MakePrivateSingleGame ToRequest(std::vector<int32_t> userIDs) const;
    // Returns the level generator's input for a single-player level.
    std::variant<LevelGenInput, DeepModeLevelGenInput> ToInput() const;
    TenantLevelInput GetTenantInput() const;

private:
    size_t GetDigit(Resource resource) const;  // returns the resource's position in the seed; SeedLength if it has none
    // The last complete seed. It determines the amounts of the resources while the player is typing a new one.
    std::string whole = "0000000000";
};

}  // namespace Gushmere::Client
