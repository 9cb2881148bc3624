/*
 * Stores the rule texts of online campaigns in the database, and builds campaigns from the stored
 * rows again. The constructor writes one row of level rules per campaign and one definition per
 * difficulty, and notes the definitions' IDs in `today`. That map doesn't change afterwards, so
 * FindCurrentID reads it without the mutex. Get and Describe also accept IDs of earlier
 * definitions, since they read the database, and keep their results in two maps that the mutex
 * guards.
 */
#include "server/games/Definitions.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>

#include "core/campaign/CampaignDefinition.hpp"
#include "server/Rules.hpp"
#include "server/Secrets.hpp"
#include "server/store/Database.hpp"
#include "server/store/Tables.hpp"

namespace Gushmere::Server {
namespace {

int32_t MakeID(const std::string& text) {
    constexpr size_t Digits = 8;
    // Eight hexadecimal digits fill 32 bits, and the shift leaves 31, so the ID is never negative:
    // ffffffff becomes 2147483647. A result of 0 is raised to 1, because FindCurrentID returns 0
    // for a missing definition.
    return std::max(1, static_cast<int32_t>(std::stoul(HashSecret(text).substr(0, Digits), nullptr, 16) >> 1));
}

// Returns the rules with this id. Throws if they are missing, which can happen if a backup was restored into a database
// in use.
template <class Row>
Row FindRules(Database& db, int32_t id) {
    auto found = db.Find<Row>("WHERE ID = ?", id);
    if (!found)
        throw std::out_of_range(fmt::format("The game's rules are missing: row {} of the table {}.", id, Row::Table));
    return *std::move(found);
}

}  // namespace

Definitions::Definitions(const Rules& rules, Database& db) {
    Transaction transaction(db, Database::Access::Changes);
    for (const std::string& name : rules.CampaignNames()) {
        const auto campaign = rules.GetCampaign(name);
        const auto& estates = campaign->EstateGeneratorConfig;
        // Skips campaigns in which players don't start with an estate.
        if (!estates || estates->Type != "Multiplayer") continue;
        LevelRules level;
        level.Name = campaign->LevelConfigName;
        level.Rules = rules.GetOnlineLevelRules(campaign->LevelConfigName);
        if (!campaign->DeepModeLevelConfigName.empty()) {
            level.DeepRules = rules.Text("Configs/level/" + campaign->DeepModeLevelConfigName);
        }
        // The ID depends on all three texts. If one of them changes, a new row is added, and games
        // that began with the old rules still find theirs.
        level.ID = level.Version = MakeID(level.Name + level.Rules + level.DeepRules);
        // If the same texts were stored before, the row exists already and the insertion has no
        // effect.
        db.Insert(level);
        for (const int difficulty : {10, 20, 30}) {
            const std::string rivals = "Configs/ai/aiconfig_" + campaign->AIConfigName;
            const std::string own = rivals + "_" + std::to_string(difficulty);
            Definition definition;
            definition.Name = name;
            definition.Difficulty = difficulty;
            definition.Campaign = rules.Text("Configs/campaign/" + name);
            definition.LevelRulesID = level.ID;
            // A file for this difficulty, whose name ends in _30 for example, takes precedence
            // over the common one.
            definition.Rivals = rules.Text(rules.HasText(own) ? own : rivals);
            definition.RivalsID = MakeID(definition.Rivals);
            // Includes the ID of the level rules, so that a change in those also leads to a new
            // definition, although their text isn't part of this row.
            definition.ID = definition.Version = MakeID(name + std::to_string(difficulty) + definition.Campaign +
                                                        std::to_string(level.ID) + definition.Rivals);
            db.Insert(definition);
            today[{name, difficulty}] = definition.ID;
        }
    }
    transaction.Commit();
}

int32_t Definitions::FindCurrentID(const std::string& name, int difficulty) const {
    auto found = today.find({name, difficulty});
    if (found == today.end()) found = today.find({name + "_online", difficulty});
    return found == today.end() ? 0 : found->second;
}

Definition Definitions::Describe(Database& db, int32_t id) {
    {
        const std::lock_guard lock(mutex);
        if (const auto found = described.find(id); found != described.end()) return found->second;
    }
    auto definition = FindRules<Definition>(db, id);
    // The texts are dropped before the row is cached, so that the map stays small. Callers who
    // need the rules use Get.
    definition.Campaign.clear();
    definition.Rivals.clear();
    const std::lock_guard lock(mutex);
    return described[id] = definition;
}

Campaign::CampaignPtr Definitions::Get(Database& db, int32_t id) {
    {
        const std::lock_guard lock(mutex);
        if (const auto found = made.find(id); found != made.end()) return found->second;
    }
    // The mutex isn't held while the database is read and the campaign is built. Two threads may
    // therefore build the same campaign. The later one replaces the entry, and pointers that were
    // already handed out stay valid.
    const auto definition = FindRules<Definition>(db, id);
    const auto rules = FindRules<LevelRules>(db, definition.LevelRulesID);
    Campaign::Campaign campaign = Campaign::ReadCampaign(definition.Campaign);
    // Answers requests for files from the stored rows, so that a game keeps the rules it began
    // with even if the server's files have changed. A path that is neither for the AIs nor for the
    // normal level gets the deep rules.
    Campaign::LoadCampaignRules(campaign, [&](const std::string& path) {
        if (path.starts_with("Configs/ai/")) return definition.Rivals;
        return path.ends_with("/" + rules.Name) ? rules.Rules : rules.DeepRules;
    });
    const std::lock_guard lock(mutex);
    return made[id] = std::make_shared<const Campaign::Campaign>(std::move(campaign));
}

}  // namespace Gushmere::Server
