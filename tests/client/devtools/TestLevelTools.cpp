#include <algorithm>
#include <filesystem>

#include "client/devtools/level/LevelCheats.hpp"
#include "client/devtools/level/OverrideEditor.hpp"
#include "client/level/LastLevel.hpp"
#include "client/level/ground/GroundPanels.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "core/level/Level.hpp"
#include "core/level/LevelHash.hpp"
#include "tests/client/LevelGame.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

namespace {

struct DeepGame : LevelGame {
    explicit DeepGame(GameType type = GameType::SingleGame) {
        Scenes.HandOver.Kind = {.Type = type, .DeepMode = true};
        Scenes.HandOver.DeepModeLevelGenInput = DeepModeLevelGenInput{.Seed = 3,
                                                                      .StartingMoney = 4000,
                                                                      .RockSupplyPerCheckpoint = 1,
                                                                      .WaterSupplyPerCheckpoint = 1,
                                                                      .Province = "deepmode"};
        OpenLevel();
    }
    OverrideEditor Editor() { return {Scenes.configOverrides, TheLevel()}; }
    OverrideEditor::Offer Find(size_t kind, std::string_view search, const char* name) {
        const auto offers = Editor().GetOffers(kind, search);
        const auto found = std::ranges::find(offers, name, &OverrideEditor::Offer::Name);
        REQUIRE(found != offers.end());
        return *found;
    }
    void Restart() {
        Script().ResetScene();
        Hand.Step(3);
    }
};

}  // namespace

TEST_CASE("A deep-mode rule can be found by three letters, and applies from the next start until it is reset") {
    DeepGame game;
    const Fix32 usual = game.TheLevel().Config().MolePrice;
    game.Editor().Add(0, game.Find(0, "mol", "MolePrice"));
    CHECK(game.Editor().GetOffers(0, "moleprice").empty());
    game.Editor().GetRows(0)["MolePrice"] = Fix32(17);
    game.Editor().Add(4, game.Find(4, "mon", "StartingMoney"));
    game.Editor().GetRows(4)["StartingMoney"] = 1234;
    CHECK(game.TheLevel().Config().MolePrice == usual);

    game.Restart();
    CHECK(game.TheLevel().Config().MolePrice == Fix32(17));
    CHECK(game.TheLevel().Data().SourceDeepModeLevelGenInput->StartingMoney == 1234);

    game.Editor().GetRows(0).clear();
    game.Editor().GetRows(4).clear();
    game.Restart();
    CHECK(game.TheLevel().Config().MolePrice == usual);
    CHECK(game.TheLevel().Data().SourceDeepModeLevelGenInput->StartingMoney == 4000);
}

TEST_CASE("A level with overrides doesn't change the saved level") {
    DeepGame game;
    SavefileHelper& saves = *SavefileHelper::Instance();
    game.Editor().AddUsualRows();
    game.Restart();
    CHECK_FALSE(game.Script().HasOverrides);  // the overrides equal the original values, so they don't count
    game.Hand.Step(30);
    game.Script().SaveLevelProgress();
    const int saved = saves.LoadSingleGameSave(SingleGameSaveType::SingleGame)->LevelProgressData->LastTick;
    game.Editor().GetRows(0)["MolePrice"] = Fix32(17);
    game.Restart();
    CHECK(game.Script().HasOverrides);
    const auto kept = [&] {
        return saves.LoadSingleGameSave(SingleGameSaveType::SingleGame)->LevelProgressData->LastTick;
    };
    const int left = kept();
    CHECK(left >= saved);
    game.Hand.Step(60);
    CHECK(game.Script().SaveLevelProgress());
    CHECK(kept() == left);
    game.EndLevel();
    game.Hand.Step(5);
    CHECK(saves.SingleGameSaveExists(SingleGameSaveType::SingleGame));
}

TEST_CASE("Override files have no effect until a developer loads them") {
    const auto folder = std::filesystem::current_path();
    const uint64_t usual = HashLevel(DeepGame().Data());
    {
        ConfigOverrides overrides;
        overrides.GetOverrides<LevelConfig>()["MolePrice"] = Fix32(17);
        overrides.GetOverrides<DeepModeLevelGenInput>()["StartingMoney"] = 1234;
        DeepGame game;
        std::filesystem::current_path(game.UserFolder);
        overrides.Save();
        game.OpenLevel();
        CHECK(HashLevel(game.Data()) == usual);
        game.Scenes.configOverrides = ConfigOverrides::Load();
        game.OpenLevel();
        CHECK(HashLevel(game.Data()) != usual);
        std::filesystem::current_path(folder);
    }
}

TEST_CASE("Overrides and cheats are disabled where results are compared") {
    for (const GameType type : {GameType::Challenge, GameType::Drillfest, GameType::OnlineGame}) {
        CAPTURE(static_cast<int>(type));
        DeepGame game(type);
        const Fix32 usual = game.TheLevel().Config().MolePrice;
        game.Editor().GetRows(0)["MolePrice"] = Fix32(17);
        game.OpenLevel();
        CHECK(game.TheLevel().Config().MolePrice == usual);
        const Fix64 money = game.Data().Money;
        LevelCheats().AddMoney(game.Script());
        LevelCheats::ToggleFog(game.Script());
        CHECK(game.Data().Money == money);
        CHECK(Fog::Of(*game.Scene).IsShown);
    }
    DeepGame own;
    const Fix64 money = own.Data().Money;
    LevelCheats().AddMoney(own.Script());
    CHECK(own.Data().Money == money + Fix64(1000));
}

TEST_CASE("The editor begins with two common rules, and shows plain names for missing records") {
    DeepGame game;
    game.Editor().AddUsualRows();
    CHECK(game.Editor().GetRows(0).size() == 2);
    game.Editor().GetRows(0).erase("LevelHeight");
    game.Editor().AddUsualRows();
    CHECK(game.Editor().GetRows(0).size() == 1);

    const OverrideEditor::Offer rock = game.Find(3, "", "OilWellMinRadius");
    CHECK(rock.Text.starts_with("OilWellMinRadius: "));
    for (const OverrideEditor::Offer& offer : game.Editor().GetOffers(1, " ")) {
        CAPTURE(offer.Name);
        CHECK(offer.Text == offer.Name);
        if (const auto* value = std::get_if<Fix32>(&offer.Value)) CHECK(*value == Fix32());
    }
}

TEST_CASE("The last level can be watched from the menu") {
    LevelGame game;
    CHECK_FALSE(LastLevel::Instance()->CanBeWatched());
    game.OpenLevel();
    REQUIRE(game.TheLevel().BuyRig(Fix32(0)));
    game.Hand.Step(20);
    game.Scenes.LoadMenu(MenuState::START);
    game.Hand.Step(3);
    for (int time = 0; time < 2; ++time) {  // the recording can be watched more than once
        REQUIRE(LastLevel::Instance()->CanBeWatched());
        LastLevel::Instance()->PlayReplayLastLevel();
        game.Hand.Wait(3);
        REQUIRE(game.App.FindScene("level"));
        CHECK(game.Script().IsReplay());
        CHECK(game.Data().Rigs.begin() != game.Data().Rigs.end());
        game.Scenes.LoadMenu(MenuState::START);
        game.Hand.Step(3);
    }
}
