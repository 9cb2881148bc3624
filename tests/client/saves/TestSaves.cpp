#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <fstream>
#include <random>
#include <set>

#include "base/Files.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/saves/AchievementManager.hpp"
#include "client/saves/BackedUpFile.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "client/saves/UnsavedSign.hpp"
#include "core/level/BinaryRecords.hpp"
#include "core/level/Level.hpp"
#include "engine/text/Label.hpp"
#include "tests/FullDisk.hpp"
#include "tests/client/ClientGame.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;
namespace fs = std::filesystem;

namespace {

void DamageFile(const fs::path& file) { std::ofstream(file, std::ios::trunc) << "not a save"; }

SingleGameSave SomeLevel(int ticks) {
    SingleGameSave save;
    LevelProgressData& level = save.LevelProgressData.emplace();
    level.SingleGameLevelInput = LevelGenInput::SampleInput(7);
    level.TenantLevelInput = TenantLevelInput{3};
    level.ReplayVersion = Level::LATEST_REPLAY_VERSION;
    level.LastTick = ticks;
    level.Commands = {{5, CommandIDs::BUYRIG, -1, {Fix32(2)}}};
    level.Origin = PackOrigin({});
    return save;
}

}  // namespace

TEST_CASE("progress of version 1 is read, with default values for missing fields") {
    // Writes a file in the format of version 1.
    Base::BinaryWriter writer;
    writer.String("gpsav");
    writer.Int32(1);
    writer.Int64(77);
    for (const bool won : {true, false, true, false}) writer.Bool(won);
    Write(writer, std::vector<std::string>{"ach_bird_shot"});
    Write(writer, std::vector<std::string>{"drill"});
    for (const int area : {2, 1, -1}) writer.Int32(area);
    Write(writer, std::vector<int32_t>{12});
    Base::BinaryReader reader(writer.Data());
    const GlobalProgress progress = ReadSave<GlobalProgress>(reader);
    CHECK(reader.AtEnd());
    CHECK(progress.HasWonVantrel);
    CHECK(progress.HighestVantrelArea == 1);
    CHECK(progress.HighestUndergroundArea == -1);
    CHECK(progress.HiddenGameInvites == std::set<int32_t>{12});
    CHECK_FALSE(progress.SeenMultiplayerIntro);
}

TEST_CASE("campaigns and scores of the first versions are read, and don't belong to Drillfest") {
    CampaignSave save;
    save.higherLowerIndex = 3;
    save.LastOccasionDebt = 70;
    const Base::Bytes newest = BytesOf(save);
    // Files of older versions lack the last fields: version 2 ends after the card game, version 1 before it.
    for (const auto& [version, missing] : {std::pair(2, 18), {1, 26}}) {
        CAPTURE(version);
        Base::Bytes bytes(newest.begin(), newest.end() - missing);
        REQUIRE(bytes[6] == 3);  // the version follows the file's identifier
        bytes[6] = static_cast<uint8_t>(version);
        Base::BinaryReader reader(bytes);
        const CampaignSave read = ReadSave<CampaignSave>(reader);
        CHECK(reader.AtEnd());
        CHECK(read.higherLowerIndex == (version == 2 ? 3 : -1));
        CHECK(read.LastOccasionDebt == 0);
        CHECK_FALSE(read.DrillfestChallenge);
    }
    Base::BinaryWriter first;
    first.String("kdsav");
    for (const int number : {1, 1, 1}) first.Int32(number);  // the version, one score, and the score's version
    first.Int64(2175);
    for (const int number : {4000, 0}) first.Int32(number);
    Base::BinaryReader reader(first.Data());
    const DrillfestSaveData scores = ReadSave<DrillfestSaveData>(reader);
    CHECK(reader.AtEnd());
    CHECK(*scores.FindSeedScore(2175) == 4000);
    CHECK(scores.ResetTime == DateTime{});
}

TEST_CASE("a level of version 4 is read but can't be resumed, because its rules are unknown") {
    SingleGameSave left = SomeLevel(900);
    left.LevelProgressData->Origin.clear();
    Base::Bytes bytes = BytesOf(left);
    const auto version = bytes.begin() + 6 + 4 + 4 + 8 + 1;  // skips the file's identifier, version, type and time
    REQUIRE(*version == 5);
    *version = 4;
    bytes[6] = 1;
    bytes.resize(bytes.size() - 9);                 // version 1 didn't store where the level was played
    bytes.erase(bytes.end() - 8, bytes.end() - 4);  // removes the field Origin, which old versions didn't store
    Base::BinaryReader reader(bytes);
    const SingleGameSave read = ReadSave<SingleGameSave>(reader);
    CHECK(reader.AtEnd());
    CHECK(read.LevelProgressData->SingleGameLevelInput->Seed == 7);
    CHECK(read.LevelProgressData->TenantLevelInput->OwnedDynamites == 3);
    CHECK(read.LevelProgressData->LastTick == 900);

    ClientGame game;
    BackedUpFile file(game.UserFolder / "userdata/0/LevelProgress/singleGameProgress.bin");
    file.Write(bytes);
    CHECK_FALSE(SavefileHelper::Instance()->LoadSingleGameSave(SingleGameSaveType::SingleGame));
    CHECK(file.Exists());
    CHECK(game.TakeLines("lacks the data from which its level was generated") == 1);
    left.LevelProgressData->ReplayVersion = Level::LATEST_REPLAY_VERSION - 1;
    file.Write(BytesOf(left));
    CHECK_FALSE(SavefileHelper::Instance()->LoadSingleGameSave(SingleGameSaveType::SingleGame));
    CHECK(game.TakeLines("does not match client replay version") == 1);
}

TEST_CASE("all saves can be written and read") {
    CloudSaveData cloud;
    cloud.Progress.MpGameResults = {{4, {{1, 2}, {3, 1}}}};
    cloud.Progress.DisplayedWarnings = {"mp"};
    cloud.SingleGameSaves = {SomeLevel(900)};
    CampaignSave& campaign = cloud.CampaignSaves.emplace_back();
    campaign.OpenedMayorsTips[19] = true;
    campaign.LastLevelStats.emplace();
    LevelProgressData& deep = campaign.LevelProgressData.emplace();
    deep.IsDeepMode = true;
    deep.DeepModeLevelGenInput = DeepModeLevelGenInput{.Seed = 9, .Province = "deepmode"};
    deep.TenantLevelInput = TenantLevelInput{};
    campaign.LandBidding = LandBidding{.Occasion = 4, .Estates = {12, 3}};
    cloud.DrillfestSaveData.emplace().RecordSeedScore(5, 100);
    cloud.DrillfestSaveData->CampaignChallengeScores = {{"vantrel", DrillfestCampaignValues{2, 3}, 50}};

    const Base::Bytes bytes = BytesOf(cloud);
    Base::BinaryReader reader(bytes);
    const CloudSaveData read = ReadSave<CloudSaveData>(reader);
    CHECK(reader.AtEnd());
    CHECK(BytesOf(read) == bytes);
    CHECK(read.Progress.MpGameResults == cloud.Progress.MpGameResults);
    CHECK(read.CampaignSaves[0].LevelProgressData->DeepModeLevelGenInput->Seed == 9);
    for (size_t length = 0; length < bytes.size(); length += 7) {
        Base::BinaryReader cut(std::span<const uint8_t>(bytes).first(length));
        CHECK_THROWS_AS(ReadSave<CloudSaveData>(cut), Base::BinaryError);
    }
}

TEST_CASE("a damaged save is read or refused, without a crash") {
    CloudSaveData cloud;
    cloud.Progress.MpGameResults = {{4, {{1, 2}}}};
    cloud.SingleGameSaves = {SomeLevel(900)};
    cloud.CampaignSaves.emplace_back().LastLevelStats.emplace();
    const Base::Bytes sound = BytesOf(cloud);
    std::mt19937 random(1);
    int refused = 0;
    for (int i = 0; i < 20000; ++i) {
        Base::Bytes bytes = sound;
        for (uint32_t changes = 1 + random() % 4; changes > 0; --changes) {
            bytes[random() % bytes.size()] = static_cast<uint8_t>(random() % 3 ? random() : 0xFF);
        }
        try {
            Base::BinaryReader reader(bytes);
            BytesOf(ReadSave<CloudSaveData>(reader));  // data that can be read must also be writable
        } catch (const Base::BinaryError&) {
            ++refused;
        }
    }
    CHECK(refused > 1000);
}

TEST_CASE("merged progress contains the best of both sides") {
    GlobalProgress here, there;
    here.UnlockedUpgrades = {"a", "b"};
    there.UnlockedUpgrades = {"b", "c"};
    here.HighestMPArea = 3;
    there.HasWonVantrelExpert = true;
    here.MpGameResults = {{1, {{1, 1}}}};
    there.MpGameResults = {{1, {{2, 2}}}, {2, {}}};
    here.MergeIntoThis(there);
    CHECK(here.UnlockedUpgrades == std::vector<std::string>{"a", "b", "c"});
    CHECK(here.HighestMPArea == 3);
    CHECK(here.HasWonVantrelExpert);
    CHECK(here.MpGameResults == GameResults{{1, {{1, 1}}}, {2, {}}});
}

TEST_CASE("a damaged save is archived and replaced by the one before it") {
    ClientGame game;
    SavefileHelper& saves = *SavefileHelper::Instance();
    const fs::path folder = game.UserFolder / "userdata/0/LevelProgress";
    const auto type = SingleGameSaveType::SingleGame;
    const auto save = [&](int ticks) {
        REQUIRE(saves.SaveSingleGameSave(SomeLevel(ticks)));
        REQUIRE(saves.FinishWriting());
    };
    CHECK_FALSE(saves.LoadSingleGameSave(type));
    save(100);
    save(200);
    CHECK(saves.LoadSingleGameSave(type)->LevelProgressData->LastTick == 200);

    DamageFile(folder / "singleGameProgress.bin");
    CHECK(saves.LoadSingleGameSave(type)->LevelProgressData->LastTick == 100);
    CHECK(fs::exists(folder / "singleGameProgress.corrupted"));
    CHECK(saves.LoadSingleGameSave(type)->LevelProgressData->LastTick == 100);

    save(300);
    DamageFile(folder / "singleGameProgress.bin");
    DamageFile(folder / "singleGameProgress_backup.bin");
    CHECK_FALSE(saves.LoadSingleGameSave(type));
    CHECK(fs::exists(folder / "singleGameProgress_backup.corrupted"));

    save(400);
    save(500);
    saves.DeleteSingleGameSave(type);
    CHECK_FALSE(saves.SingleGameSaveExists(type));  // deleting a save must also delete its backup
    game.Lines.clear();
}

TEST_CASE("after losing the notes about an online campaign, the player is told that the game itself is safe") {
    ClientGame game;
    SavefileHelper& saves = *SavefileHelper::Instance();
    CampaignSave kept;
    REQUIRE((saves.SaveMultiplayerCampaign(kept, 12, false) && saves.FinishWriting()));
    for (const auto& file : fs::recursive_directory_iterator(game.UserFolder)) {
        if (file.path().filename().string().starts_with("save_mp_12")) DamageFile(file.path());
    }
    saves.LoadMultiplayerCampaign(12);
    game.Hand.Step(2);
    const auto labels = game.App.GetOverlay().GetRoot().GetAllBelow<Engine::Label>();
    const std::string expected = Localization::GetString("save_lost_online");
    CHECK(std::ranges::any_of(labels, [&](const auto* one) { return one->Text.find(expected) != std::string::npos; }));
}

TEST_CASE("a save that can't be read at the moment isn't overwritten, and saving fails") {
    ClientGame game;
    const fs::path file = game.UserFolder / "userdata/0/campaignsaves/gushmere.bytes";
    fs::create_directories(file);  // a folder with the file's name makes reading fail
    CampaignSave save;
    bool isSaved = true;
    CHECK_NOTHROW(isSaved = SavefileHelper::Instance()->SaveCampaign(save, "gushmere"));
    CHECK_FALSE(isSaved);
    CHECK(fs::is_directory(file));

    // Once it can be read again, the game continues and is saved as usual.
    SavefileHelper& saves = *SavefileHelper::Instance();
    const auto type = SingleGameSaveType::SingleGame;
    const fs::path level = game.UserFolder / "userdata/0/LevelProgress/singleGameProgress.bin";
    REQUIRE((saves.SaveSingleGameSave(SomeLevel(100)) && saves.FinishWriting()));
    fs::rename(level, level.string() + ".away");
    fs::create_directories(level);
    CHECK_FALSE(saves.LoadSingleGameSave(type));
    fs::remove(level);
    fs::rename(level.string() + ".away", level);
    CHECK(saves.LoadSingleGameSave(type)->LevelProgressData->LastTick == 100);
    CHECK(saves.SaveSingleGameSave(SomeLevel(200)));
    game.Lines.clear();
}

TEST_CASE("saves of newer versions are neither read nor overwritten") {
    ClientGame game;
    SavefileHelper& saves = *SavefileHelper::Instance();
    const fs::path file = game.UserFolder / "userdata/0/progress.bytes";
    Base::BinaryWriter writer;
    writer.String("gpsav");
    writer.Int32(GlobalProgress::Newest + 1);
    BackedUpFile(file).Write(writer.Data());
    const std::string before = Base::ReadText(file);
    CHECK_FALSE(saves.Progress().HasWonGushmere);
    CHECK_FALSE(saves.SaveProgress());
    CHECK(Base::ReadText(file) == before);
    game.Lines.clear();
}

TEST_CASE("a level with newer rules isn't changed by saving or ending another level") {
    ClientGame game;
    SavefileHelper& saves = *SavefileHelper::Instance();
    const auto type = SingleGameSaveType::SingleGame;
    SingleGameSave newer = SomeLevel(100);
    newer.LevelProgressData->ReplayVersion = Level::LATEST_REPLAY_VERSION + 1;
    BackedUpFile file(game.UserFolder / "userdata/0/LevelProgress/singleGameProgress.bin");
    file.Write(BytesOf(newer));
    const std::string before = Base::ReadText(file.Path());
    CHECK_FALSE(saves.SaveSingleGameSave(SomeLevel(200)));  // refused, so that the newer, unreadable file isn't lost
    CHECK_FALSE(saves.LoadSingleGameSave(type));
    saves.DeleteSingleGameSave(type);
    CHECK(Base::ReadText(file.Path()) == before);

    // A new game doesn't destroy the unreadable save: the file is archived before the new save is written.
    saves.MakeRoomForLevel(type);
    CHECK(saves.SaveSingleGameSave(SomeLevel(300)));
    CHECK(saves.LoadSingleGameSave(type)->LevelProgressData->LastTick == 300);
    for (const auto& kept : fs::directory_iterator(game.UserFolder / "userdata/0/kept")) {
        CHECK(Base::ReadText(kept.path()) == before);
    }
    game.Lines.clear();
}

TEST_CASE("one changed byte anywhere in a save restores the one before it") {
    ClientGame game;
    SavefileHelper& saves = *SavefileHelper::Instance();
    const fs::path folder = game.UserFolder / "userdata/0/campaignsaves", file = folder / "vantrel.bytes";
    CampaignManager& campaigns = *CampaignManager::Instance();
    campaigns.StartCampaign(campaigns.FindCampaign("vantrel"), 7, "");
    CampaignSave& save = *campaigns.CampaignSave;
    save.LevelProgressData = SomeLevel(900).LevelProgressData;
    std::mt19937 random(3);
    for (int i = 0; i < 60; ++i) {
        CAPTURE(i);
        for (const int occasion : {3, 4}) {
            save.CampaignData->Occasion = occasion;
            REQUIRE((saves.SaveCampaign(save, "vantrel") && saves.FinishWriting()));
        }
        Base::Bytes bytes = Base::ReadBytes(file);
        const size_t at = random() % bytes.size();
        bytes[at] = static_cast<uint8_t>(bytes[at] ^ (1 << random() % 8));
        std::ofstream(file, std::ios::binary)
            .write(reinterpret_cast<const char*>(bytes.data()), static_cast<std::streamsize>(bytes.size()));
        const auto read = saves.LoadCampaign("vantrel");
        REQUIRE(read);
        const bool isOnlyMark = at >= bytes.size() - 4;  // a damaged end mark doesn't matter if the checksum is correct
        CHECK(read->CampaignData->Occasion == (isOnlyMark ? 4 : 3));
        if (!isOnlyMark) CHECK(game.TakeLines("Exception while reading vantrel.bytes") == 1);
    }
    const auto aside = std::ranges::count_if(
        fs::directory_iterator(folder), [](const auto& entry) { return entry.path().extension() == ".corrupted"; });
    CHECK(aside > 50);  // each damaged file was archived under a different name
}

TEST_CASE("if the disk is full, saves wait in memory, a sign is shown, and they are written later") {
    ClientGame game;
    const auto& note = game.App.GetOverlay().GetRoot().AddTemplate<UnsavedSign>("widgets/unsaved_note");
    SavefileHelper& saves = *SavefileHelper::Instance();
    const auto type = SingleGameSaveType::SingleGame;
    const auto isTold = [&] {
        game.Hand.Step(2);
        return note.rect->IsActiveInScene();
    };
    REQUIRE(saves.SaveSingleGameSave(SomeLevel(100)));
    CHECK_FALSE(isTold());
    bool hasLeft = false;
    const auto leave = [&] { UnsavedSign::Leave([&] { hasLeft = true; }); };
    {
        const FullDisk full;
        saves.SaveSingleGameSave(SomeLevel(200));
        CHECK_FALSE(saves.FinishWriting());
        saves.SaveSingleGameSave(SomeLevel(300));
        CHECK(saves.LoadSingleGameSave(type)->LevelProgressData->LastTick == 300);
        CHECK(isTold());
        leave();
        game.Hand.Step(2);
        CHECK_FALSE(hasLeft);
        game.Hand.Click("cancelButton");
        game.Hand.Step(2);
        CHECK_FALSE(hasLeft);
    }
    leave();
    CHECK(hasLeft);
    CHECK_FALSE(isTold());
    // Reads the save from the disk, since a new SavefileHelper has nothing in memory.
    CHECK(SavefileHelper().LoadSingleGameSave(type)->LevelProgressData->LastTick == 300);
    game.Lines.clear();
}

TEST_CASE("saves that wait in memory are visible to synchronisation and to the player's choices") {
    ClientGame game;
    SavefileHelper& saves = *SavefileHelper::Instance();
    const auto type = SingleGameSaveType::SingleGame;
    const auto play = [&](int year) {
        CampaignSave campaign;
        campaign.higherLowerOccasion = year;
        return saves.SaveCampaign(campaign, "gushmere") && saves.SaveSingleGameSave(SomeLevel(year)) &&
               saves.FinishWriting();
    };
    const auto year = [&] { return saves.PeekCampaign("gushmere").value_or(CampaignSave{}).higherLowerOccasion; };
    for (const bool isFirst : {true, false}) {
        CAPTURE(isFirst);
        if (!isFirst) REQUIRE(play(3));
        CloudSaveData copy;
        {
            const FullDisk full;
            CHECK_FALSE(play(4));
            copy = saves.GetCloudSaveData({});
            REQUIRE((copy.CampaignSaves.size() == 1 && copy.SingleGameSaves.size() == 1));
            CHECK(copy.CampaignSaves[0].higherLowerOccasion == 4);
            CHECK(copy.SingleGameSaves[0].LevelProgressData->LastTick == 4);
        }
        // Simulates another device, which has uploaded newer saves in the meantime.
        copy.CampaignSaves[0].higherLowerOccasion = copy.SingleGameSaves[0].LevelProgressData->LastTick = 9;
        copy.CampaignSaves[0].SaveHistory.Add(7, isFirst ? 1 : 2);
        copy.SingleGameSaves[0].SaveHistory.Add(7, isFirst ? 1 : 2);
        CHECK(saves.StoreCloudSaveData(copy).empty());
        CHECK(saves.FinishWriting());
        CHECK(year() == 9);
        CHECK(saves.LoadSingleGameSave(type)->LevelProgressData->LastTick == 9);
    }
    saves.Keep("level_0", SomeLevel(1));
    {
        const FullDisk full;
        saves.SaveSingleGameSave(SomeLevel(10));
        CHECK_FALSE(saves.FinishWriting());
    }
    REQUIRE(saves.RestoreSave(saves.ListArchivedSaves().at(0)));
    CHECK(saves.ListArchivedSaves().at(0).Level->LevelProgressData->LastTick == 10);
    game.Lines.clear();
}

TEST_CASE("the copy for other devices stays small, however many online campaigns were played") {
    ClientGame game;
    SavefileHelper& saves = *SavefileHelper::Instance();
    DateTime now = DateTime::Now();
    saves.Clock = [&now] { return now; };
    CampaignSave played;
    played.LastLevelStats.emplace();
    for (const int campaign : {1, 2}) {
        now.Ticks += 60 * 24 * 3600 * DateTime::TicksPerSecond;
        REQUIRE(saves.SaveMultiplayerCampaign(played, campaign, false));
    }
    const CloudSaveData copy = saves.GetCloudSaveData(now);
    REQUIRE(copy.MultiplayerSaveIDs == std::vector<int32_t>{1, 2});
    CHECK_FALSE(copy.MultiplayerSaves[0].LastLevelStats);
    CHECK(copy.MultiplayerSaves[1].LastLevelStats);
    // What the copy leaves out stays on this device, and doesn't count as a difference.
    CHECK(saves.StoreCloudSaveData(copy).empty());
    const CampaignSave kept = saves.LoadMultiplayerCampaign(1);
    CHECK(kept.LastLevelStats);
    CHECK(kept.SaveHistory == copy.MultiplayerSaves[0].SaveHistory);
}

TEST_CASE(
    "a campaign that another instance has changed isn't overwritten; this instance's version is saved beside it") {
    ClientGame game;
    SavefileHelper &here = *SavefileHelper::Instance(), there;
    CampaignSave campaign;
    const auto save = [&](SavefileHelper& saves, int tip) {
        campaign.LastOccasionDebt = tip;
        return saves.SaveCampaign(campaign, "vantrel") && saves.FinishWriting();
    };
    const auto keptBeside = [&] {
        std::vector<int> debts;
        std::error_code none;
        for (const auto& file : fs::directory_iterator(game.UserFolder / "userdata/0/kept", none)) {
            if (file.path().stem().string().ends_with("_backup")) continue;
            SaveTrouble trouble{};
            BackedUpFile(file.path())
                .Read([&](auto& reader) { debts.push_back(ReadSave<CampaignSave>(reader).LastOccasionDebt); }, trouble);
        }
        return debts;
    };
    REQUIRE(save(here, 1));
    there.PeekCampaign("vantrel");
    CHECK(save(there, 2));
    CHECK(keptBeside().empty());
    CHECK(save(here, 3));
    CHECK(save(here, 4));
    const auto isAnnounced = [&] {
        here.AnnounceConflicts();
        const std::string notice = here.FindNotice();
        here.RemoveNotice(notice);
        return notice == "save_set_aside";
    };
    CHECK(isAnnounced());
    CHECK(save(here, 5));
    CHECK_FALSE(isAnnounced());  // the player isn't told again at each autosave
    CHECK(there.PeekCampaign("vantrel")->LastOccasionDebt == 2);
    CHECK(keptBeside() == std::vector{5});
    // The player can go on with this instance's version; the other one is then archived.
    REQUIRE((here.RestoreSave(here.ListArchivedSaves().at(0)) && here.FinishWriting()));
    CHECK(there.PeekCampaign("vantrel")->LastOccasionDebt == 5);
    CHECK(keptBeside() == std::vector{2});
    // Two running games have each won a different campaign. Saving must keep both results.
    here.Progress().HasWonVantrel = there.Progress().HasWonGushmere = true;
    for (SavefileHelper* saves : {&here, &there, &here}) CHECK((saves->SaveProgress() && saves->FinishWriting()));
    CHECK((here.Progress().HasWonGushmere && SavefileHelper().Progress().HasWonVantrel));
}

TEST_CASE("saves that arrive in a shared folder after the game has started aren't overwritten") {
    ClientGame game;
    SavefileHelper &here = *SavefileHelper::Instance(), there;
    CampaignSave campaign;
    here.LoadProgress();
    CHECK_FALSE(here.LoadCampaign("vantrel"));
    there.DrillfestScores().RecordSeedScore(7, 900);
    there.Progress().HasWonGushmere = true;
    REQUIRE((there.SaveScores() && there.SaveProgress() && there.SaveCampaign(campaign, "vantrel") &&
             there.FinishWriting()));
    here.DrillfestScores().RecordSeedScore(8, 100);
    campaign.LastOccasionDebt = 3;
    REQUIRE(
        (here.SaveScores() && here.SaveProgress() && here.SaveCampaign(campaign, "vantrel") && here.FinishWriting()));
    SavefileHelper next;
    CHECK((next.DrillfestScores().FindSeedScore(7) && next.DrillfestScores().FindSeedScore(8)));
    CHECK(next.Progress().HasWonGushmere);
    CHECK(next.PeekCampaign("vantrel")->LastOccasionDebt == 0);
    REQUIRE(next.ListArchivedSaves().size() == 1);
    CHECK(next.ListArchivedSaves()[0].Campaign->LastOccasionDebt == 3);
}

TEST_CASE("a level that was finished here, but continued on another device, can't be restored") {
    ClientGame game;
    SavefileHelper &here = *SavefileHelper::Instance(), there;
    REQUIRE((here.SaveSingleGameSave(SomeLevel(100)) && here.FinishWriting()));
    REQUIRE((there.SaveSingleGameSave(SomeLevel(200)) && there.FinishWriting()));
    here.DeleteSingleGameSave(SingleGameSaveType::SingleGame);
    REQUIRE(here.FinishWriting());
    CHECK(there.LoadSingleGameSave(SingleGameSaveType::SingleGame)->LevelProgressData->LastTick == 200);
    CHECK(here.ListArchivedSaves().empty());
}

TEST_CASE("scores that were won after another device's reset remain") {
    constexpr DateTime Before{100}, Reset{200}, After{300};
    DrillfestSaveData here, there;
    here.RecordSeedScore(1, 900, Before);
    here.RecordSeedScore(2, 900, Before);
    here.RecordSeedScore(2, 500, After);  // lower than before the reset, but it is the highest one since then
    here.RecordCampaignScore("vantrel", {2, 3}, 50, After);
    there.Reset(Reset);
    there.RecordSeedScore(3, 100, Before);  // this device's clock is wrong, but it knows about the reset
    CHECK(*here.FindSeedScore(2) == 900);
    for (DrillfestSaveData* merged : {&here, &there}) {
        merged->MergeIntoThis(merged == &here ? there : here);
        CHECK(merged->FindSeedScore(1) == nullptr);
        CHECK(*merged->FindSeedScore(2) == 500);
        CHECK(*merged->FindSeedScore(3) == 100);
        CHECK(*merged->FindCampaignScore("vantrel", {2, 3}) == 50);
    }
}

TEST_CASE("each time that another instance has changed a save, this instance's version gets a file of its own") {
    const fs::path folder = fs::temp_directory_path() / ("gushmere-beside-" + std::to_string(::getpid()));
    BackedUpFile here(folder / "saves/save.bytes", folder / "kept/save"), there(here.Path());
    SaveTrouble trouble{};
    const auto read = [](Base::BinaryReader& reader) { reader.Int32(); };
    const auto save = [](BackedUpFile& file, int32_t value) {
        Base::BinaryWriter writer;
        writer.Int32(value);
        return file.Write(writer.Data());
    };
    CHECK(save(here, 1));
    for (const int value : {10, 20}) {
        CHECK(there.Read(read, trouble));
        CHECK(save(there, value));
        CHECK_FALSE(save(here, value + 1));
        CHECK(save(here, value + 2));
        CHECK(here.Read(read, trouble));
    }
    std::set<int32_t> kept;
    for (const auto& file : fs::directory_iterator(folder / "kept")) {
        if (file.path().stem().string().ends_with("_backup")) continue;
        BackedUpFile(file.path()).Peek([&](Base::BinaryReader& reader) { kept.insert(reader.Int32()); });
    }
    CHECK(kept == std::set<int32_t>{12, 22});
    fs::remove_all(folder);
}

TEST_CASE("an incompletely written save isn't mistaken for another instance's, and progress is merged") {
    ClientGame game;
    SavefileHelper& saves = *SavefileHelper::Instance();
    CampaignSave campaign;
    for (const int part : {0, 1, 5, 9}) {  // how much of the file was written before the crash, in tenths
        CAPTURE(part);
        saves.DrillfestScores().RecordSeedScore(7, 100 + part);
        REQUIRE((saves.SaveScores() && saves.SaveCampaign(campaign, "vantrel") && saves.FinishWriting()));
        for (const char* file : {"drillfest.bytes", "campaignsaves/vantrel.bytes"}) {
            const fs::path path = game.UserFolder / "userdata/0" / file;
            fs::resize_file(path, fs::file_size(path) * static_cast<size_t>(part) / 10);
        }
        saves.DrillfestScores().RecordSeedScore(8, 500 + part);
        campaign.LastOccasionDebt = part;
        REQUIRE((saves.SaveScores() && saves.SaveCampaign(campaign, "vantrel") && saves.FinishWriting()));
        saves.AnnounceConflicts();
        CHECK(saves.FindNotice().empty());
        CHECK(*SavefileHelper().DrillfestScores().FindSeedScore(8) == 500 + part);
        CHECK(SavefileHelper().PeekCampaign("vantrel")->LastOccasionDebt == part);
    }
    game.Lines.clear();
}

TEST_CASE("background saves are written in order, and are complete at the end") {
    const fs::path kept = fs::temp_directory_path() / ("gushmere-background-" + std::to_string(::getpid()));
    {
        ClientGame game;
        SavefileHelper& saves = *SavefileHelper::Instance();
        const auto type = SingleGameSaveType::SingleGame;
        for (int i = 1; i <= 200; ++i) {
            CAPTURE(i);
            for (int older = 0; older < i % 4; ++older) saves.SaveSingleGameSave(SomeLevel(0));
            if (i % 7 == 0) {
                saves.DeleteSingleGameSave(type);
                REQUIRE_FALSE(saves.SingleGameSaveExists(type));
            }
            REQUIRE(saves.SaveSingleGameSave(SomeLevel(i)));
            if (i % 3 == 0) REQUIRE(saves.FinishWriting());
            if (i % 5 == 0) REQUIRE(saves.LoadSingleGameSave(type)->LevelProgressData->LastTick == i);
        }
        saves.SaveSingleGameSave(SomeLevel(1000));
        game.App.Members.Clear();
        fs::copy_file(game.UserFolder / "userdata/0/LevelProgress/singleGameProgress.bin", kept);
    }
    SaveTrouble trouble{};
    int lastTick = 0;
    BackedUpFile(kept).Read(
        [&](auto& reader) { lastTick = ReadSave<SingleGameSave>(reader).LevelProgressData->LastTick; }, trouble);
    CHECK(lastTick == 1000);
    fs::remove(kept);
}

TEST_CASE("if writing a save fails at any step, the previous one remains") {
    const fs::path folder = fs::temp_directory_path() / ("gushmere-refused-" + std::to_string(::getpid()));
    BackedUpFile file(folder / "save.bytes");
    int32_t number = 0;
    SaveTrouble trouble{};
    const auto read = [&](Base::BinaryReader& reader) { number = reader.Int32(); };
    const auto save = [&](int32_t value) {
        Base::BinaryWriter writer;
        writer.Int32(value);
        file.Write(writer.Data());
    };
    for (const char* inTheWay : {"save.bytes.new", "save_backup.bytes"}) {  // a folder can't be overwritten by a file
        CAPTURE(inTheWay);
        save(1);
        fs::remove(file.BackupPath());
        fs::create_directories(folder / inTheWay / "full");
        CHECK_THROWS(save(2));
        CHECK(file.Read(read, trouble));
        CHECK(number == 1);
        fs::remove_all(folder / inTheWay);
    }
    // Simulates a crash between the last two steps: the old file has been renamed, the new one hasn't.
    save(1);
    fs::rename(file.Path(), file.BackupPath());
    std::ofstream(folder / "save.bytes.new") << "half";
    CHECK(file.Read(read, trouble));
    CHECK((number == 1 && trouble == SaveTrouble::None));
    fs::remove_all(folder);
}

TEST_CASE("each user has separate progress") {
    ClientGame game;
    SavefileHelper& saves = *SavefileHelper::Instance();
    saves.Progress().HasWonGushmere = true;
    saves.SetUserID(12);
    CHECK_FALSE(saves.Progress().HasWonGushmere);
    saves.AddedUnlockedUpgrade("drill");
    saves.SetUserID(0);
    CHECK(saves.Progress().HasWonGushmere);
    CHECK(saves.Progress().UnlockedUpgrades.empty());
}

TEST_CASE("a login during an anonymous campaign doesn't replace the account's campaign of the same name") {
    ClientGame game;
    const auto play = [](SavefileHelper& saves, int year) {
        CampaignSave campaign;
        campaign.higherLowerOccasion = year;
        REQUIRE(saves.SaveCampaign(campaign, "vantrel"));
    };
    {
        SavefileHelper earlier;  // an earlier run of the game, whose settings were lost afterwards
        earlier.SetUserID(12);
        play(earlier, 9);
        earlier.SetUserID(0);
    }
    SavefileHelper& saves = *SavefileHelper::Instance();
    play(saves, 1);
    saves.IsPlayed = [](const std::string& name) { return name == "vantrel"; };
    saves.SetSaveOwner(12);
    play(saves, 2);
    saves.IsPlayed = {};
    saves.SetSaveOwner(12);
    CHECK(saves.GetUserID() == 12);
    CHECK(saves.PeekCampaign("vantrel")->higherLowerOccasion == 9);
    REQUIRE(saves.ListArchivedSaves().size() == 1);
    CHECK(saves.ListArchivedSaves()[0].Campaign->higherLowerOccasion == 2);
    CHECK(saves.FindNotice() == "save_set_aside");
}

TEST_CASE("deleted saves don't return from their backups, and new ones can be written") {
    ClientGame game;
    SavefileHelper& saves = *SavefileHelper::Instance();
    CampaignSave campaign;
    for (const char* upgrade : {"drill", "wagons"}) {  // the second time, each file also gets a backup
        saves.Progress().UnlockedUpgrades.emplace_back(upgrade);
        REQUIRE(saves.SaveProgress());
        saves.DrillfestScores().RecordSeedScore(7, 100);
        REQUIRE(saves.SaveScores());
        REQUIRE(saves.SaveCampaign(campaign, "gushmere"));
    }
    saves.ClearGlobalProgres();
    saves.ClearDrillfestScores();
    saves.ClearCampaignSaves();
    CHECK(saves.Progress().UnlockedUpgrades.empty());
    CHECK(saves.DrillfestScores().SeedScores.empty());
    CHECK_FALSE(saves.CampaignSaveExists("gushmere"));
    CHECK(saves.SaveCampaign(campaign, "gushmere"));
    CHECK(saves.CampaignSaveExists("gushmere"));
}

TEST_CASE("each server has separate challenges, matches and archived saves") {
    ClientGame game;
    SavefileHelper& saves = *SavefileHelper::Instance();
    constexpr auto Type = SingleGameSaveType::MultiplayerSingleGame;
    constexpr int Match = 7;
    saves.ConnectionString = "http://attic:8080";
    REQUIRE(saves.SaveSingleGameSave({Type, {}, SomeLevel(100).LevelProgressData}, Match));
    saves.Keep(GetOnlineName(Match), CampaignSave{});
    SingleGameSave challenge = SomeLevel(200);
    challenge.Type = SingleGameSaveType::WeeklyChallenge;
    saves.Keep(GetLevelName(challenge.Type), challenge);
    saves.ConnectionString = "local://server";
    CHECK_FALSE(saves.SingleGameSaveExists(Type, Match));
    CHECK(saves.ListArchivedSaves().empty());
    challenge.LevelProgressData->LastTick = 300;
    REQUIRE(saves.SaveSingleGameSave(challenge));
    saves.ConnectionString = "http://attic:8080";
    CHECK(saves.LoadSingleGameSave(Type, Match));
    REQUIRE(saves.ListArchivedSaves().size() == 2);
    for (const auto& kept : saves.ListArchivedSaves()) CHECK(saves.RestoreSave(kept));
    CHECK(saves.MultiplayerSaveExists(Match));
    CHECK(saves.LoadSingleGameSave(challenge.Type)->LevelProgressData->LastTick == 200);
    CHECK(saves.ListArchivedSaves().empty());
}

TEST_CASE("secrets aren't stored in the login's file") {
    ClientGame game;
    SavefileHelper& saves = *SavefileHelper::Instance();
    LoginSession session;
    session.Username = "ada";
    session.Token = "open sesame";
    // The first version of the game stored the session in a plain file.
    const Base::Bytes bytes = BytesOf(session);
    const fs::path file = game.UserFolder / "userdata/loginsession.bytes";
    BackedUpFile(file).Write(bytes);
    CHECK(saves.LoadLoginSession()->Token == "open sesame");
    CHECK(saves.LoadLoginSession()->Token == "open sesame");  // the token now comes from the key store
    CHECK(saves.FinishWriting());
    for (const auto& entry : fs::directory_iterator(file.parent_path())) {
        CHECK(Base::ReadText(entry.path()).find("sesame") == std::string::npos);
    }
}

TEST_CASE("a game killed at any moment leaves the old save or the new one") {
    // Uses a folder in memory if possible, because writing to the disk a thousand times would be slow without testing
    // more.
    const fs::path memory = "/dev/shm";
    const fs::path folder = (::access(memory.c_str(), W_OK) == 0 ? memory : fs::temp_directory_path()) /
                            ("gushmere-killed-" + std::to_string(::getpid()));
    BackedUpFile file(folder / "save.bytes");
    const auto save = [&](int32_t number) {
        Base::BinaryWriter writer;  // makes the file so large that writing it can be interrupted halfway
        for (int i = 0; i < 5000; ++i) writer.Int32(number);
        file.Write(writer.Data());
    };
    const auto load = [&] {
        int32_t number = -1;
        SaveTrouble trouble{};
        REQUIRE(file.Read(
            [&](Base::BinaryReader& reader) {
                number = reader.Int32();
                for (int i = 1; i < 5000; ++i) {
                    if (reader.Int32() != number) throw Base::BinaryError("two saves in one");
                }
            },
            trouble));
        REQUIRE(trouble == SaveTrouble::None);
        return number;
    };
    save(0);
    const auto start = std::chrono::steady_clock::now();
    for (int i = 0; i < 10; ++i) save(0);
    const std::chrono::duration<double, std::micro> pace = (std::chrono::steady_clock::now() - start) / 10;
    std::mt19937 random(1);
    int32_t last = 0;
    for (int i = 0; i < 1000; ++i) {
        int pipes[2];
        REQUIRE(::pipe(pipes) == 0);
        const pid_t child = ::fork();
        if (child == 0) {
            for (int32_t number = last;; save(++number)) {
                if (::write(pipes[1], &number, sizeof number) < 0) ::_exit(1);
            }
        }
        ::close(pipes[1]);
        int32_t ready;
        REQUIRE(::read(pipes[0], &ready, sizeof ready) == sizeof ready);
        ::usleep(static_cast<useconds_t>(random() % 3000 * pace.count() / 1000));
        ::kill(child, SIGKILL);
        ::waitpid(child, nullptr, 0);
        int32_t done = last;  // the number of the last completed save
        for (int32_t number; ::read(pipes[0], &number, sizeof number) == sizeof number;) done = number;
        ::close(pipes[0]);
        last = load();
        REQUIRE((last == done || last == done + 1));
    }
    CHECK(last > 0);
    fs::remove_all(folder);
}

TEST_CASE("a campaign won with much money earns all its achievements once") {
    ClientGame game;
    AchievementManager& achievements = *AchievementManager::Instance();
    int earned = 0;
    const auto listener = achievements.AchievementUnlocked.Subscribe([&](auto&, const std::string&) { ++earned; });
    auto definition = std::make_shared<Campaign::Campaign>();
    definition->Name = definition->Story.Value = "gushmere";
    Campaign::CampaignData campaign(definition);
    campaign.LevelStocks = {5};
    for (const char* name : {"ada", "bert", "cora"}) campaign.Tenants.emplace_back(name);
    campaign.ActivePlayer().SetMoney(999'999);
    achievements.CheckCampaignAchievements(campaign, "ach_campaign_won_normal");
    CHECK(earned == 0);
    campaign.ActivePlayer().SetMoney(1'000'000);
    campaign.ActivePlayer().Stocks = 99;
    achievements.CheckCampaignAchievements(campaign, "ach_campaign_won_normal");
    achievements.CheckCampaignAchievements(campaign, "ach_campaign_won_normal");
    CHECK(earned == 5);
    CHECK(achievements.HasAchievement("ach_campaign_won_normal"));
    CHECK(SavefileHelper::Instance()->FinishWriting());  // waits until the achievements are on the disk
    CHECK(SavefileHelper().Progress().UnlockedAchievements.size() == 5);
}
