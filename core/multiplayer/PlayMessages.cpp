#include "core/multiplayer/PlayMessages.hpp"

#include "core/level/LandOf.hpp"
#include "core/records/Json.hpp"

namespace Gushmere::Multiplayer::Models {

LevelInputConfig LevelInputConfig::FromLevelGenInput(const LevelGenInput& input) {
    auto config = LandOf<LevelInputConfig>(input);
    config.Artifact = input.Artifact;
    return config;
}

LevelGenInput LevelInputConfig::ToLevelGenInput(const Gushmere::Campaign::Campaign& campaign) {
    if (Province.empty()) {
        const auto area = static_cast<size_t>(CampaignAreaIndex);
        if (area >= campaign.Areas.size()) throw JsonError("the land lies in no area of this campaign");
        Province = campaign.Areas[area].Province;
    }
    LevelGenInput input = ToLevelGenInput();
    input.StartingMoney = campaign.LevelStartingMoney;
    input.Artifact = Artifact;
    return input;
}

LevelGenInput LevelInputConfig::ToLevelGenInput() const { return LandOf(*this); }

}  // namespace Gushmere::Multiplayer::Models
