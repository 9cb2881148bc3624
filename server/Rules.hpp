#pragma once
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "base/Fields.hpp"
#include "core/campaign/Campaign.hpp"
#include "core/level/LevelConfig.hpp"

namespace Gushmere::Server {

// The data that the server needs about an area for single levels.
struct Area {
    struct Range {
        GUSHMERE_MEMBERS((int32_t, minValue), (int32_t, maxValue))
    };
    GUSHMERE_MEMBERS((std::string, provinceName), (std::string, campaignConfig), (int32_t, seedIndex),
                     (int32_t, startingMoney), (int32_t, startingDynamite), (Range, oilSupplyValue),
                     (Range, rockSupplyValue), (Range, hardRockSupplyValue), (Range, gasSupplyValue),
                     (Range, waterSupplyValue), (Range, magmaSupplyValue), (std::vector<std::string>, startingUpgrades),
                     (bool, isBonusIsland), (bool, IsDeepMode))
};

// A portrait or a frame that players can choose. Its ID is its position in the list.
struct CosmeticDefinition {
    static constexpr int Portrait = 1, Frame = 2;
    GUSHMERE_MEMBERS((int32_t, id), (int32_t, type))
};

// An award for a remarkable level. Each Reading is the name of a value in MpCampaignStats.
struct BadgeRule {
    struct Bound {
        GUSHMERE_MEMBERS((std::string, Reading), (std::optional<double>, Least), (std::optional<double>, Most))
    };
    GUSHMERE_MEMBERS((std::string, ID),       // also the key for its picture and texts
                     (std::string, Reading),  // the player with the highest value of this statistic gets the award
                     // The conditions that a level must meet to win the badge.
                     (std::vector<Bound>, Remarkable))
};

// The game's rule texts and the data derived from them, loaded once.
class Rules {
public:
    explicit Rules(std::string dataFolder);

    int GameVersion() const { return gameVersion; }
    const std::vector<CosmeticDefinition>& Cosmetics() const { return cosmetics; }
    const std::vector<BadgeRule>& Badges() const { return badges; }
    std::string Text(const std::string& path) const;  // for example "Configs/level/classic"
    bool HasText(const std::string& path) const;
    // Returns a campaign's level rules for online games. They contain no bonuses for an early return of the lease or
    // for clean land.
    std::string GetOnlineLevelRules(const std::string& levelConfigName) const;
    std::vector<std::string> CampaignNames() const;
    std::shared_ptr<const Campaign::Campaign> GetCampaign(const std::string& name) const;
    const std::vector<Area>& Areas() const { return areas; }
    // Returns the lands that are available in private games: those that the form for a new game shows.
    std::span<const Area> PrivateAreas() const { return std::span(areas).first(5); }
    // Returns the rules with the given upgrades of a campaign (comma-separated names). Clients create the same rules
    // from the same message.
    LevelConfig GetLevelRules(const std::string& rulesText, const std::string& upgrades,
                              const std::string& campaign) const;

private:
    std::string dataFolder;
    std::vector<Area> areas;
    std::vector<BadgeRule> badges;
    std::vector<CosmeticDefinition> cosmetics;
    int gameVersion;
    mutable std::mutex mutex;
    mutable std::map<std::string, std::shared_ptr<const Campaign::Campaign>> campaigns;
};

}  // namespace Gushmere::Server
