#include <malloc.h>

#include <ctime>
#include <map>

#include "client/app/SceneSwitcher.hpp"
#include "client/app/ServerConnection.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/foundation/running/Desktop.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/level/LevelScript.hpp"
#include "client/menus/MainMenu.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "core/level/LevelHash.hpp"
#include "core/records/Json.hpp"
#include "engine/app/Clipboard.hpp"
#include "engine/render/ScreenArea.hpp"
#include "tests/client/OnlineIntroduction.hpp"
#include "tests/client/menus/MenuGame.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

namespace {

struct Menu : MenuGame {
    // Creates a save as if the player had played in an earlier session.
    void KeepCampaign(const char* name, int occasion) {
        CampaignManager& campaigns = *CampaignManager::Instance();
        campaigns.StartCampaign(campaigns.FindCampaign(name), 7, "");
        campaigns.CampaignData()->Occasion = occasion;
        REQUIRE((Saves.SaveCampaign(*campaigns.CampaignSave, name) && Saves.FinishWriting()));
    }
};

}  // namespace

TEST_CASE("A new player chooses a character, reaches the town, and continues from the menu") {
    Menu game;
    CHECK_FALSE(game.IsShown("continueCampaign"));
    CHECK(game.IsShown("firstCampaign/highlight"));
    game.Press("firstCampaign");
    game.Press("kinds/0/choose");
    CHECK_FALSE(game.Hand.Find("selectButton").Require<Engine::Button>().Interactable);
    game.Press("rightCharacters/0/choose");
    game.Press("selectButton");
    REQUIRE(game.Reaches("town"));
    CampaignManager& campaigns = *CampaignManager::Instance();
    const std::string name = campaigns.CampaignData()->ActivePlayer().Name;
    CHECK(name == campaigns.Campaign()->PossibleTenants[1].Name);
    REQUIRE(campaigns.SaveCurrentCampaign(false));

    SceneSwitcher::Instance()->LoadMenu(MenuState::START);
    REQUIRE(game.Reaches("main_menu"));
    CHECK_FALSE(game.IsShown("firstCampaign"));
    campaigns.CampaignSave.reset();
    game.Press("continueCampaign");
    REQUIRE(game.Reaches("town"));
    CHECK(campaigns.CampaignData()->ActivePlayer().Name == name);
    CHECK(campaigns.CurrentSaveName == "gushmere");
    CHECK(game.GetLines() == "");
}

TEST_CASE("Return skips the opening titles, and only the next one presses the start button") {
    ServedGame game;
    game.App.Preferences.SetInt("playerpref_agewarning_firsttime", 1);
    SceneSwitcher::Instance()->LoadStartupScreen(true);
    REQUIRE(game.Reaches("startup"));
    REQUIRE(game.Until([] { return ServerConnection::Instance().IsSettled(); }));
    for (const char* scene : {"startup", "main_menu"}) {
        game.Hand.Type(Engine::Key::Return);
        game.Hand.Wait(1);
        CHECK(game.Reaches(scene));
    }
}

TEST_CASE("The menu offers the last played campaign first, and a new one asks before it replaces a save") {
    Menu game;
    game.KeepCampaign("gushmere", 3);
    game.KeepCampaign("vantrel", 5);
    const auto folder = game.UserFolder / "userdata/0/campaignsaves";
    std::filesystem::last_write_time(folder / "gushmere.bytes",
                                     std::filesystem::file_time_type::clock::now() + std::chrono::hours(1));
    SceneSwitcher::Instance()->LoadScene("main_menu");
    game.Hand.Step(3);
    CHECK(game.TextOf("continueCampaign/lastCampaign").starts_with("Vantrel"));
    game.Press("continueCampaign");
    CHECK(game.IsShown("kinds/1/last"));

    // Escape closes one window at a time.
    game.Hand.Type(Engine::Key::Escape);
    game.Hand.Step(3);
    CHECK(game.IsShown("buttons"));

    std::filesystem::rename(folder / "gushmere.bytes", folder / "gushmere_backup.bytes");
    game.Press("newCampaign");
    game.Press("kinds/0/choose");
    CHECK_FALSE(game.IsShown("characterSelect"));
    game.Press("okButton");
    CHECK(game.IsShown("characterSelect"));
}

TEST_CASE("An unreadable campaign isn't offered any more") {
    Menu game;
    game.KeepCampaign("vantrel", 5);
    SceneSwitcher::Instance()->LoadScene("main_menu");
    game.Hand.Step(3);
    for (const char* file : {"vantrel.bytes", "vantrel_backup.bytes"}) {
        const auto path = game.UserFolder / "userdata/0/campaignsaves" / file;
        if (std::filesystem::exists(path)) std::filesystem::resize_file(path, 100);
    }
    game.Press("continueCampaign");
    game.Press("okButton");  // closes the message about the save
    CHECK(game.IsShown("firstCampaign"));
    CHECK_FALSE(game.IsShown("continueCampaign"));
    game.Lines.clear();
}

TEST_CASE("The last played campaign is offered first, even if its newest save is damaged") {
    Menu game;
    game.KeepCampaign("vantrel", 5);
    game.KeepCampaign("gushmere", 3);
    game.KeepCampaign("gushmere", 4);  // this save turns the previous one into its backup
    std::filesystem::resize_file(game.UserFolder / "userdata/0/campaignsaves/gushmere.bytes", 200);
    SceneSwitcher::Instance()->LoadScene("main_menu");
    game.Hand.Step(3);
    CHECK(game.TextOf("continueCampaign/lastCampaign") == "Gushmere, year 3 · 1 more");
    CHECK(game.GetLines() == "");  // listing saves writes nothing to the log
}

TEST_CASE("The menu shows how a campaign ended") {
    struct End {
        int Own, Rival;
        const char* Words;
    };
    for (const auto& [own, rival, words] : {End{60, 20, "Gushmere: the town is yours"},
                                            {20, 60, "Gushmere: lost in year 41"},
                                            {40, 40, "Gushmere, year 41"}}) {
        Menu game;
        CampaignManager& campaigns = *CampaignManager::Instance();
        campaigns.StartCampaign(campaigns.FindCampaign("gushmere"), 7, "");
        auto& data = *campaigns.CampaignData();
        data.Occasion = 41;
        data.ActivePlayer().Stocks = own;
        data.Tenants[1].Stocks = rival;
        game.Saves.SaveCampaign(*campaigns.CampaignSave, "gushmere");
        SceneSwitcher::Instance()->LoadScene("main_menu");
        game.Hand.Step(3);
        CHECK(game.TextOf("continueCampaign/lastCampaign") == words);
    }
}

TEST_CASE("The menu changes its language immediately") {
    Menu game;
    game.Press("language");
    CHECK(game.TextOf("singleGame/label") == Localization::GetString("menu_single_game"));
    CHECK(game.TextOf("language/label") == "English");
}

TEST_CASE("In windows of any shape, the title and the large buttons cover no panel") {
    Menu game;
    const Engine::Node& menu = *game.App.FindScene("main_menu")->Find("menu");
    game.App.Screen.SafeArea = {};
    for (const auto& [width, height] : {std::pair{1920, 1080},
                                        {2560, 1080},
                                        {480, 270},
                                        {1280, 1024},
                                        {890, 880},
                                        {960, 1010},
                                        {900, 1000},
                                        {1080, 1920}}) {
        CAPTURE(width);
        CAPTURE(height);
        game.App.Screen.Width = width;
        game.App.Screen.Height = height;
        game.Hand.Step(2);
        for (const char* part : {"middle/title/ribbon", "middle/buttons"}) {
            for (const char* panel : {"motd", "healthyGaming", "quickSettings", "challengePanel"}) {
                CAPTURE(part);
                CAPTURE(panel);
                CHECK_FALSE(GetScreenArea(*menu.Find(part)).Overlaps(GetScreenArea(*menu.Find(panel))));
            }
        }
    }
}

TEST_CASE("On phones the menu has neither an exit nor a language button") {
    Menu game;
    Desktop::Instance()->IsDesktop = false;
    SceneSwitcher::Instance()->LoadScene("main_menu");
    game.Hand.Step(3);
    for (const char* id : {"quit", "language", "online"}) CHECK_FALSE(game.IsShown(id));
    CHECK(game.IsShown("settings"));
    game.Press("credits");
    CHECK(game.IsShown("creditsPage"));
}

TEST_CASE("A menu with three full campaigns opens within 0.15 s, and a frame of it costs less than 1 ms") {
    Menu game;
    for (const char* name : {"gushmere", "vantrel", "underground"}) game.KeepCampaign(name, 8);
    const auto measure = [](const auto& act) {
        const std::clock_t start = std::clock();  // measures the processor time of this process only
        act();
        return 1000.0 * static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC;
    };
    SceneSwitcher::Instance()->LoadScene("main_menu");
    game.Hand.Step(30);  // waits until the game has read files that are only read once
    const double opening = measure([&] {
        SceneSwitcher::Instance()->LoadScene("main_menu");
        game.Hand.Step(3);
    });
    const double frames = measure([&] { game.Hand.Step(500); }) / 500;
    MESSAGE("opens in ", opening, " ms, a frame takes ", frames, " ms");
    CHECK(opening < 150);
    CHECK(frames < 1);
}

TEST_CASE("Opening and closing menus a hundred times doesn't leak memory") {
    Menu game;
    SkipOnlineIntroduction();
    game.KeepCampaign("gushmere", 3);
    game.KeepCampaign("vantrel", 3);
    const auto openAll = [&] {
        SceneSwitcher::Instance()->LoadScene("main_menu");
        game.Hand.Step(3);
        for (const char* id : {"continueCampaign", "newCampaign", "singleGame", "settings", "credits", "account"}) {
            game.Hand.Click(id);
            game.Hand.Step(3);
            game.Hand.Type(Engine::Key::Escape);
            game.Hand.Step(3);
            CHECK(game.IsShown("buttons"));
        }
    };
    for (int i = 0; i < 10; ++i) openAll();
    // Repeats the measurement, because other threads may temporarily use memory. A real leak would appear every time.
    constexpr double Most = 100'000;  // the allowed growth in bytes; less than a single menu uses
    double kept = Most;
    for (int attempt = 0; attempt < 3 && kept >= Most; ++attempt) {
        const size_t before = ::mallinfo2().uordblks;
        for (int i = 0; i < 100; ++i) openAll();
        kept = static_cast<double>(::mallinfo2().uordblks) - static_cast<double>(before);
        MESSAGE("kept ", kept / 1000, " kB");
    }
    CHECK(kept < Most);
}

TEST_CASE("Switching to the expert campaign resets the chosen character") {
    Menu game;
    game.Saves.Progress().HasWonGushmere = true;
    game.Press("firstCampaign");
    game.Press("kinds/0/choose");
    game.Press("normalDifficulty");
    game.Press("leftCharacters/1/choose");
    CHECK(game.IsShown("leftDialogBox"));
    CHECK(game.Hand.Find("selectButton").Require<Engine::Button>().Interactable);
    game.Press("expertMode");
    CHECK_FALSE(game.Hand.Find("selectButton").Require<Engine::Button>().Interactable);
    CHECK_FALSE(game.IsShown("leftDialogBox"));
    game.Press("rightCharacters/1/choose");
    game.Press("selectButton");
    REQUIRE(game.Reaches("town"));
    CHECK(CampaignManager::Instance()->IsExpert());
}

TEST_CASE("A level with a seed can be left, resumes with its inventions, and returns to the menu") {
    Menu game;
    game.Saves.Progress().HighestGushmereArea = 2;
    game.Press("singleGame");
    game.Press("singleGameMenu/seedInput");
    game.Hand.Type(Engine::Key::End);
    for (int i = 0; i < 10; ++i) game.Hand.Type(Engine::Key::Backspace);
    game.Hand.Step(2);
    CHECK_FALSE(game.Hand.Find("startGameButton").Require<Engine::Button>().Interactable);
    game.Hand.Type("1234512343");  // types the seed of a land that isn't unlocked yet
    game.Hand.Step(2);
    CHECK(game.TextOf("instructionText").find("Frostcap") != std::string::npos);
    CHECK_FALSE(game.Hand.Find("startGameButton").Require<Engine::Button>().Interactable);
    game.Hand.Type(Engine::Key::Backspace);
    game.Hand.Type("2");
    game.Press("seedShareButton");
    CHECK(Engine::GetClipboard().find("1234512342") != std::string::npos);
    game.Hand.Type(Engine::Key::Return);
    REQUIRE(game.Reaches("level"));
    game.Hand.Wait(1);
    CHECK(game.Played().Data().SourceLevelGenInput->Seed == 1234512342);
    CHECK(game.Played().Data().SourceLevelGenInput->Province == "plains");
    const auto rules = ToJson(game.Played().Config());
    auto further = game.LeaveLevel(SingleGameSaveType::SingleGame);

    game.Press("singleGame");
    game.Press("okButton");
    REQUIRE(game.Reaches("level"));
    CHECK(HashLevel(game.Played().Data()) == further[game.Played().Data().CurrentTick]);
    CHECK(ToJson(game.Played().Config()) == rules);
    Level& level = *LevelScript::Of(*game.App.FindScene("level")).level;
    level.EndNow();
    while (!level.Data().Done) level.DoTick();
    REQUIRE(game.Reaches("report/excerpt"));
    game.Press("leaveButton");
    REQUIRE(game.Reaches("main_menu"));
    game.Press("singleGame");
    CHECK(game.IsShown("singleGameMenu"));  // there is no saved game left to continue
    CHECK(game.GetLines() == "");
}
