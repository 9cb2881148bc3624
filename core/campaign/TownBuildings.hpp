#pragma once
#include <algorithm>
#include <array>
#include <string_view>
#include <vector>

// All buildings that a town can have. A new shop needs a row in this table and its keeper's speeches in
// client/tutorials/town/messages; client/README.md lists the other files.
namespace Gushmere::Campaign {

enum class BuildingKind { Bank, TownHall, Shop, WaterShop, Saloon, Balloon, Market };

// Columns: the type; the name in definitions, layouts and texts; what the building offers; and the text with which its
// keeper thanks the player for buying an upgrade, if any. If a town has several saloons, each one replaces the previous
// one when it opens. Add new rows at the end.
#define GUSHMERE_BUILDINGS(B)                                  \
    B(STABLE, "stable", Shop, "upgrade_purchased_haldor")      \
    B(WORKSHOP, "workshop", Shop, "upgrade_purchased_brimley") \
    B(SALOON, "saloon", Saloon, "")                            \
    B(TOWNHALL, "townhall", TownHall, "")                      \
    B(FACTORY, "factory", Shop, "upgrade_purchased_corvel")    \
    B(BANK, "bank", Bank, "")                                  \
    B(SHED, "shed", Shop, "upgrade_purchased_tolvek")          \
    B(UNDERGROUND, "underground", Market, "")                  \
    B(SALOON2, "saloon2", Saloon, "")                          \
    B(BALLOON, "balloon", Balloon, "")                         \
    B(WATER, "water", WaterShop, "")                           \
    B(SALOON3, "saloon3", Saloon, "")

enum class BuildingType {
    NONE,
#define GUSHMERE_BUILDING(TYPE, NAME, KIND, THANKS) TYPE,
    GUSHMERE_BUILDINGS(GUSHMERE_BUILDING)
#undef GUSHMERE_BUILDING
};

struct TownBuilding {
    BuildingType Type;
    const char* Name;
    BuildingKind Kind;
    const char* Thanks;

    constexpr bool SellsUpgrades() const { return Kind == BuildingKind::Shop || Kind == BuildingKind::WaterShop; }
};

inline constexpr auto TownBuildings = std::to_array<TownBuilding>({
#define GUSHMERE_BUILDING(TYPE, NAME, KIND, THANKS) {BuildingType::TYPE, NAME, BuildingKind::KIND, THANKS},
    GUSHMERE_BUILDINGS(GUSHMERE_BUILDING)
#undef GUSHMERE_BUILDING
});

// Returns the building with this name, or null.
constexpr const TownBuilding* FindTownBuilding(std::string_view name) {
    const auto found = std::ranges::find_if(TownBuildings, [&](const auto& one) { return one.Name == name; });
    return found == TownBuildings.end() ? nullptr : &*found;
}

// Returns the names used in layouts, ordered by enum value, with "none" first.
inline std::vector<std::string_view> NamesOf(BuildingType) {
    std::vector<std::string_view> names{"none"};
    for (const TownBuilding& one : TownBuildings) names.emplace_back(one.Name);
    return names;
}

}  // namespace Gushmere::Campaign
