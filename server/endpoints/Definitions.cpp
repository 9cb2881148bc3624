#include "server/endpoints/Endpoints.hpp"

// Answers requests for the rules of games. A request without a version gets the current rules.
namespace Gushmere::Server {
namespace {

Models::GetCampaignDefinition Show(const Definition& found) {
    return {found.ID, found.Name, found.Version, found.Difficulty, found.Campaign, found.LevelRulesID, found.RivalsID};
}

Models::GetLevelConfig Show(const LevelRules& found) {
    return {found.ID, found.Name, found.Version, found.Rules, found.DeepRules};
}

}  // namespace

Models::GetCampaignDefinition GetCampaignDefinition(Call& call) {
    return Show(Require(call.Db.Find<Definition>("WHERE ID = ?", call.Number("id"))));
}

Models::GetCampaignDefinition GetCampaignDefinitionByName(Call& call) {
    const int32_t version = call.Number("version", call.Server.Definitions.FindCurrentID(call.Text("name")));
    return Show(Require(call.Db.Find<Definition>("WHERE Name = ? AND Version = ?", call.Text("name"), version)));
}

Models::GetLevelConfig GetLevelConfig(Call& call) {
    return Show(Require(call.Db.Find<LevelRules>("WHERE ID = ?", call.Number("id"))));
}

Models::GetLevelConfig GetLevelConfigByName(Call& call) {
    const int32_t version = call.Number("version");
    return Show(Require(call.Db.Find<LevelRules>("WHERE Name = ? AND Version = ?", call.Text("name"), version)));
}

}  // namespace Gushmere::Server
