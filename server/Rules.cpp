/*
 * Answers questions about the game's rules from the JSON files in the data folder. The constructor
 * reads the lists and the game version once, whereas rule texts are read from disk at each call.
 * Campaigns are parsed at their first use and then kept. Only this cache changes later, so only
 * GetCampaign takes the mutex; it calls Text while holding it, which works because Text takes no
 * lock.
 */
#include "server/Rules.hpp"

#include <filesystem>

#include "base/Files.hpp"
#include "core/campaign/CampaignDefinition.hpp"
#include "core/campaign/ConfigEdits.hpp"
#include "core/records/Json.hpp"
#include "core/records/JsonFields.hpp"

namespace Gushmere::Server {
namespace {

struct AreaList {
    GUSHMERE_MEMBERS((std::vector<Area>, areas))
};
struct CosmeticList {
    GUSHMERE_MEMBERS((std::vector<CosmeticDefinition>, definitions))
};
struct BadgeList {
    GUSHMERE_MEMBERS((std::vector<BadgeRule>, badges))
};
struct Versions {
    GUSHMERE_MEMBERS((int32_t, GameVersion))
};

}  // namespace

Rules::Rules(std::string folder) : dataFolder(std::move(folder)) {
    const auto read = [this]<class Record>(Record, const char* path) {
        // The first argument is an empty record that only tells the compiler which type to parse.
        return JsonFields::Parse<Record>(Base::ReadText(dataFolder + path), false);
    };
    areas = read(AreaList(), "/content/areas.json").areas;
    cosmetics = read(CosmeticList(), "/content/cosmetics.json").definitions;
    badges = read(BadgeList(), "/content/badges.json").badges;
    gameVersion = read(Versions(), "/CurrentGameVersions.json").GameVersion;
}

std::string Rules::Text(const std::string& path) const {
    return Base::ReadText(dataFolder + "/rules/" + path + ".json");
}

bool Rules::HasText(const std::string& path) const {
    return std::filesystem::exists(dataFolder + "/rules/" + path + ".json");
}

std::string Rules::GetOnlineLevelRules(const std::string& levelConfigName) const {
    auto level = FromJson<LevelConfig>(Text("Configs/level/" + levelConfigName));
    level.EarlyWithdrawalBonus = level.NoSpillageBonus = Fix32::Zero();
    return ToJson(level);
}

std::vector<std::string> Rules::CampaignNames() const {
    std::vector<std::string> names;
    for (const auto& file : std::filesystem::directory_iterator(dataFolder + "/rules/Configs/campaign")) {
        // "classic.json" becomes "classic", because Text and HasText add the extension themselves.
        // The order of the names is unspecified.
        if (file.path().extension() == ".json") names.push_back(file.path().stem());
    }
    return names;
}

std::shared_ptr<const Campaign::Campaign> Rules::GetCampaign(const std::string& name) const {
    const std::lock_guard lock(mutex);
    // The lock is held while loading, so threads that ask for the same campaign at once load it
    // only once. If loading throws, the entry stays null and the next call tries again.
    auto& campaign = campaigns[name];
    if (!campaign) {
        campaign = std::make_shared<const Campaign::Campaign>(
            Campaign::LoadCampaign(name, [this](const std::string& path) { return Text(path); }));
    }
    return campaign;
}

LevelConfig Rules::GetLevelRules(const std::string& rulesText, const std::string& upgrades,
                                 const std::string& campaign) const {
    auto rules = FromJson<LevelConfig>(rulesText);
    // Without upgrades, the campaign's name isn't used and no campaign is loaded.
    if (!upgrades.empty()) Campaign::ApplyUpgrades(rules, upgrades, GetCampaign(campaign)->Upgrades);
    return rules;
}

}  // namespace Gushmere::Server
