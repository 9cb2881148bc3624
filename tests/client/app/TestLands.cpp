#include <array>
#include <functional>

#include "client/app/LevelOptions.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/foundation/content/Rules.hpp"
#include "core/level/Level.hpp"
#include "tests/Test.hpp"
#include "tests/client/ClientGame.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

TEST_CASE("Levels differ: their first wells are distributed over the whole ground") {
    ClientGame game;
    const CampaignManager& campaigns = *CampaignManager::Instance();
    const auto sell = [&](size_t estate) {
        const auto campaign = CampaignManager::CreateCampaign(campaigns.FindCampaign("gushmere"), DrawSeed(), "");
        return campaign.Estates.at(estate).ToLevelGenInput(*campaign.Campaign);
    };
    const std::pair<const char*, std::function<LevelGenInput()>> ways[]{
        {"free land", [] { return MakeLevelInput(DrawSeed(), "fertile"); }},
        {"a campaign's first land", [&] { return sell(0); }},
        {"a campaign's later land", [&] { return sell(20); }}};
    for (const auto& [name, make] : ways) {
        CAPTURE(name);
        constexpr int Lands = 400, Parts = 4;
        std::array<int, Parts> wells{};
        for (int i = 0; i < Lands; ++i) {
            const auto level = Level::Create(GetUsualRules(false), LevelGenConfig::Classic(), make(),
                                             TenantLevelInput{}, false, false, true, Level::LATEST_REPLAY_VERSION);
            const float half = level->Config().LevelHalfWidth.Float();
            const float at = (level->Data().Wells[0].Position.I.Float() + half) / (2 * half);
            ++wells.at(static_cast<size_t>(at * Parts));
        }
        for (const int count : wells) CHECK(count > Lands / Parts / 8);
    }
}
