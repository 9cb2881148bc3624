#include "base/Files.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/saves/CopyPacking.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "core/level/Replay.hpp"
#include "tests/client/ClientGame.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;
namespace fs = std::filesystem;

namespace {

// Continues a level, and returns the player's money.
int Continue(const std::optional<LevelProgressData>& left) {
    REQUIRE(left);
    return static_cast<int>(
        Replay::FromData(left->ToRecording(), left->EstateCost)->ResumeInterrupted()->Data().Money.Double());
}

}  // namespace

// Each folder contains one file of each kind, written by that commit's version of the game. See client/saves/README.md.
TEST_CASE("files of released versions are read completely") {
    for (const auto& [version, challenge] : {std::pair("56551f7f", -1), {"1d50f415", 31}}) {
        CAPTURE(version);
        const fs::path released = fs::path(SourceFolder) / "tests/client/saves/released" / version;
        ClientGame game;
        SavefileHelper& saves = *SavefileHelper::Instance();
        fs::copy(released, game.UserFolder, fs::copy_options::recursive | fs::copy_options::overwrite_existing);
        saves.ConnectionString = "http://attic:8080";
        saves.LoadProgress();
        CHECK(saves.Progress().HasWonGushmere);
        CHECK(saves.Progress().MpGameResults == GameResults{{4, {{1, 2}, {3, 1}}}});
        CHECK(*saves.DrillfestScores().FindSeedScore(2175) == 4000);

        CampaignManager& campaigns = *CampaignManager::Instance();
        REQUIRE(campaigns.LoadCampaign("gushmere"));
        CHECK(campaigns.CampaignData()->ActivePlayer().HasEstate());
        CHECK(campaigns.CampaignSave->LastLevelStats);
        CHECK(Continue(campaigns.CampaignSave->LevelProgressData) == 994);
        for (const auto type : {SingleGameSaveType::SingleGame, SingleGameSaveType::WeeklyChallenge}) {
            const auto level = saves.LoadSingleGameSave(type);
            REQUIRE(level);
            CHECK(Continue(level->LevelProgressData) == 384);
            CHECK(level->ChallengeID == (type == SingleGameSaveType::SingleGame ? -1 : challenge));
        }
        CHECK(saves.LoadChallengeSubmission()->Profit == 4100);
        CHECK(saves.LoadMultiplayerCampaign(12).MultiplayerData->OccasionRecaps.size() == 1);
        CHECK(saves.LoadLoginSession()->FriendCode == "ABCD");

        // Merging the server's copy with these files finds the same games, and loses no score.
        const auto copy = UnpackCopy(Base::ReadText(released / "copy.txt"), "the key of the player");
        REQUIRE(copy);
        REQUIRE(copy->SingleGameSaves.size() == 2);
        CHECK(copy->SingleGameSaves[1].ChallengeID == challenge);
        CHECK(HasAllProgress(GetSaveHistories(saves.GetCloudSaveData({})), GetSaveHistories(*copy)));
        CHECK(saves.StoreCloudSaveData({.Progress = copy->Progress, .DrillfestSaveData = copy->DrillfestSaveData})
                  .empty());
        CHECK(*saves.DrillfestScores().FindSeedScore(2175) == 4000);
        CHECK(*saves.DrillfestScores().FindCampaignScore("vantrel_drillfest", {2, 3}) == 60000);
        CHECK_MESSAGE(game.Lines.empty(), game.GetLines());
    }
}
