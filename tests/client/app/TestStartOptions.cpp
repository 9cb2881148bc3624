#include "client/app/CampaignOptions.hpp"
#include "client/app/LevelOptions.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "tests/client/LevelGame.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

namespace {

struct Starter : LevelGame {
    void Start(std::vector<std::string> words) {
        Scenes.LoadMenu(MenuState::START);  // closes the previous game
        Hand.Step(3);
        Scenes.Reset();
        const CampaignOptions campaign = ReadCampaignOptions(words);
        const bool isLevel = ReadLevelOptions(words);
        REQUIRE(words.empty());
        isLevel ? PlayLevel(campaign.StartsNew) : PlayCampaign(campaign);
        REQUIRE(Reaches(isLevel ? "level" : "town"));
    }
    size_t CountArchived() { return SavefileHelper::Instance()->ListArchivedSaves().size(); }
};

}  // namespace

TEST_CASE("Start options continue a campaign; only --anew begins it again, and archives the former one") {
    Starter game;
    CampaignManager& campaigns = *CampaignManager::Instance();
    const std::vector<std::string> words{"--campaign", "vantrel", "--character", "otto"};
    for (const int debt : {0, 1, 2}) {
        game.Start(words);
        CHECK(campaigns.CampaignSave->LastOccasionDebt == debt);
        ++campaigns.CampaignSave->LastOccasionDebt;
        REQUIRE(campaigns.SaveCurrentCampaign(false));
    }
    CHECK(game.CountArchived() == 0);
    game.Start({"--campaign", "vantrel", "--anew"});
    CHECK(campaigns.CampaignSave->LastOccasionDebt == 0);
    REQUIRE(game.CountArchived() == 1);
    CHECK(SavefileHelper::Instance()->ListArchivedSaves()[0].Campaign->LastOccasionDebt == 3);
}

TEST_CASE("Start options don't open an ordinary campaign in place of an unknown or an expert one") {
    Starter game;
    game.Start({"--campaign", "vantrel"});
    REQUIRE(CampaignManager::Instance()->SaveCurrentCampaign(false));
    CHECK_THROWS_WITH(game.Start({"--campaign", "my_vantrel"}), doctest::Contains("gushmere, vantrel, underground"));
    CHECK_THROWS_WITH(game.Start({"--campaign", "vantrel_expert"}), doctest::Contains("--anew"));
    game.Start({"--campaign", "vantrel_expert", "--anew"});
    REQUIRE(CampaignManager::Instance()->SaveCurrentCampaign(false));
    game.Start({"--campaign", "vantrel_expert"});
    CHECK(CampaignManager::Instance()->IsExpert());
    CHECK(game.CountArchived() == 1);
}

TEST_CASE("Start options continue a level on the same land, and archive another unfinished one") {
    Starter game;
    struct {
        std::vector<std::string> Words;
        int Rigs;  // the number of rigs that are already there
        size_t Archived;
    } const starts[] = {{{"--seed", "7"}, 0, 0},
                        {{"--seed", "7"}, 1, 0},
                        {{"--seed", "8", "--province", "fertile"}, 0, 1},
                        {{"--seed", "8", "--province", "fertile"}, 1, 1},
                        {{"--seed", "8", "--province", "fertile", "--anew"}, 0, 2}};
    for (const auto& [words, rigs, archived] : starts) {
        CAPTURE(archived);
        CAPTURE(rigs);
        game.Start(words);
        game.Hand.Step(3);
        CHECK(game.Data().Rigs.Count() == rigs);
        CHECK(game.CountArchived() == archived);
        if (rigs == 0) CHECK(game.TheLevel().BuyRig(Fix32(0)));
        game.Hand.Step(3);
        REQUIRE(game.Script().SaveLevelProgress());
    }
}
