#include <unistd.h>

#include <fstream>
#include <map>
#include <set>

#include "client/app/StoredWindow.hpp"
#include "client/foundation/running/Desktop.hpp"
#include "client/foundation/running/SceneNames.hpp"
#include "client/foundation/running/Settings.hpp"
#include "client/foundation/start/DisplaySettings.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/menus/settings/CreditsScreen.hpp"
#include "client/menus/settings/GraphicsSettingsMenu.hpp"
#include "client/menus/settings/SettingsMenu.hpp"
#include "client/online/MultiplayerManager.hpp"
#include "client/online/ServerAddress.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "core/records/Json.hpp"
#include "engine/text/Label.hpp"
#include "engine/text/TextStyleOverride.hpp"
#include "engine/ui/Canvas.hpp"
#include "engine/ui/DropDown.hpp"
#include "engine/ui/Slider.hpp"
#include "engine/ui/Toggle.hpp"
#include "tests/client/ClientGame.hpp"
#include "tests/folders/Folders.hpp"
#include "tools/gallery/game/menus/FakeSave.hpp"
#include "tools/gallery/game/menus/FakeServer.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

namespace {

struct SettingsGame : ClientGame {
    explicit SettingsGame(bool hasWindow = false) : ClientGame("english", hasWindow) { Open("game"); }
    void Open(const char* page) {
        if (Menu) Menu->GetNode().Destroy();
        if (!Canvas) {
            Canvas = App.OpenEmptyScene("test").GetRoot().AddChild("canvas");
            Canvas->Add<Engine::Canvas>();
        }
        Menu = Canvas->AddTemplate<SettingsMenu>("menus/settings");
        Hand.Step(2);
        Menu->Open(page);
        Hand.Step(2);
    }
    bool IsOn(const char* toggle) { return Hand.Find(toggle).Require<Engine::Toggle>().On; }
    Engine::Handle<Engine::Node> Canvas;
    Engine::Handle<SettingsMenu> Menu;
};

}  // namespace

TEST_CASE("Each switch is stored immediately and restored in the settings") {
    SettingsGame game;
    struct Case {
        const char *Page, *Toggle, *Key;
        bool Usual;
    };
    for (const Case& one :
         {Case{"game", "showTutorials", "Settings.ShowTutorials", true},
          {"game", "showProfitsPanel", "Settings.ShowProfitsPanel", true},
          {"graphics", "aaToggle", "Settings.ShowAA", true},
          {"game", "scannerZoomedInView", "Settings.ScannerScope", true},
          {"game", "landAuctionConfirmation", "Settings.LandAuctionConfirmation", true},
          {"accessibility", "toggleCompanyMousewheel", "Settings.Accessibility.CompanyMousewheel", false},
          {"accessibility", "toggleTextSize", "Settings.Accessibility.Text", false},
          {"accessibility", "toggleDyslexicFriendlyFont", "Settings.Accessibility.DyslexicFriendlyFont", false}}) {
        CAPTURE(one.Toggle);
        game.Open(one.Page);
        CHECK(game.IsOn(one.Toggle) == one.Usual);
        game.Hand.Click(one.Toggle);
        CHECK(GetBool(one.Key, one.Usual) != one.Usual);
        game.Open(one.Page);
        CHECK(game.IsOn(one.Toggle) != one.Usual);
    }
    CHECK(game.App.Members.Get<Engine::TextStyleOverride>()->Style == "readable");
}

TEST_CASE("Settings from the menu apply after a restart") {
    const std::filesystem::path folder =
        std::filesystem::temp_directory_path() / ("gushmere-twice-" + std::to_string(::getpid()));
    struct Run {
        explicit Run(const std::filesystem::path& folder)
            : App(Game::Options(false, folder, true, GameOptions().SortingLayers)), Hand(App) {
            Begin(App, {.SystemLanguages = {"en"}});
            DisplaySettings::Apply();
            App.OpenScene("main_menu");
            Press("settings");
        }
        void Press(const char* id) {
            Hand.Step(3);
            Hand.Click(id);
            Hand.Step(3);
        }
        bool IsOn(const char* toggle) { return Hand.Find(toggle).Require<Engine::Toggle>().On; }
        Engine::App App;
        Engine::Hand Hand;
    };
    const std::map<const char*, std::vector<const char*>> choices{
        {"game",
         {"showTutorials", "showProfitsPanel", "scannerZoomedInView", "skipLoadingScreen", "landAuctionConfirmation"}},
        {"graphics", {"aaToggle", "fps30"}},
        {"mouse", {"biggerCursor"}},
        {"accessibility", {"toggleCompanyMousewheel", "toggleTextSize", "toggleDyslexicFriendlyFont"}},
        {"language", {"chinese"}}};
    std::map<std::string, bool> chosen;
    {
        Run first(folder);
        first.Hand.Find("music/slider").Require<Engine::Slider>().Set(3);
        for (const auto& [page, toggles] : choices) {
            first.Press(page);
            for (const char* toggle : toggles) {
                const bool before = first.IsOn(toggle);
                first.Press(toggle);
                CAPTURE(toggle);
                CHECK(first.IsOn(toggle) != before);
                chosen[toggle] = !before;
            }
        }
    }
    {
        Run second(folder);
        CHECK(second.App.FrameRate == 30);
        CHECK(second.Hand.Find("heading").Require<Engine::Label>().Text == "设置");
        CHECK(second.App.Members.Get<Engine::TextStyleOverride>()->Style == "readable");
        CHECK(second.Hand.Find("music/slider").Require<Engine::Slider>().Value == 3);
        for (const auto& [page, toggles] : choices) {
            second.Press(page);
            for (const char* toggle : toggles) {
                CAPTURE(toggle);
                CHECK(second.IsOn(toggle) == chosen.at(toggle));
            }
        }
    }
    std::filesystem::remove_all(folder);
}

TEST_CASE("The default frame rate is 60 on desktops and 30 on phones") {
    SettingsGame game;
    for (const bool isDesktop : {true, false}) {
        Desktop::Instance()->IsDesktop = isDesktop;
        DisplaySettings::Apply();
        CHECK(game.App.FrameRate == (isDesktop ? 60 : 30));
    }
    Desktop::Instance()->IsDesktop = true;
    game.Open("graphics");
    game.Hand.Click("fps30");
    CHECK(game.App.FrameRate == 30);
    game.Open("graphics");
    CHECK(game.IsOn("fps30"));
    CHECK_FALSE(game.IsOn("fps60"));
}

TEST_CASE("A new language applies immediately, also to open windows") {
    SettingsGame game;
    game.Open("language");
    game.Hand.Click("chinese");
    game.Hand.Step();
    CHECK(game.Hand.Find("heading").Require<Engine::Label>().Text == "设置");
    CHECK(game.App.Preferences.GetString("Settings.Language") == "chinese");
}

TEST_CASE("Only window sizes that fit the display are offered") {
    const auto largest = [](std::vector<Engine::WindowSize> sizes) {
        const auto found = Resolution::FindAvailable(sizes);
        return std::pair(found.size(), found.back().Size);
    };
    CHECK(largest({{1280, 1024}, {1920, 1080}}) == std::pair(size_t{13}, Engine::WindowSize{1920, 1080}));
    CHECK(largest({{2560, 1080}}) == std::pair(size_t{14}, Engine::WindowSize{2560, 1080}));
}

TEST_CASE("The window opens with its last size and position") {
    Engine::AppOptions options = GameOptions();
    {
        SettingsGame game(true);
        options.UserFolder = game.UserFolder;
        StoredWindow::Restore(options);
        CHECK(options.Width == 1920);  // the player hasn't chosen a resolution yet
        StoredWindow::Instance()->Follow();
        game.Hand.Wait(1);
        game.App.Window->SetSize({800, 600});  // simulates a player who drags the window's corner
        game.Hand.Wait(1);
        StoredWindow::Restore(options);
        CHECK(options.Width == 800);
        CHECK(options.Height == 600);
        CHECK_FALSE(options.FullScreen);
        game.App.Window->SetFullScreen(true);  // simulates a player who presses F11
        game.Hand.Wait(1);
        StoredWindow::Restore(options);
        CHECK(options.FullScreen);
    }
}

TEST_CASE("In full screen, a lower resolution keeps the screen's aspect and leaves the window's size unchanged") {
    SettingsGame game(true);
    const Engine::Screen& screen = game.App.Screen;
    const Engine::WindowSize window = game.App.Window->GetSize();
    game.App.Window->SetFullScreen(true);
    game.Open("graphics");
    auto& resolutions = game.Hand.Find("resolutionsDropDown").Require<Engine::DropDown>();
    const int own = resolutions.Value;
    resolutions.Set(0);  // 640x360
    game.Hand.Step();
    CHECK(screen.Height == 360);
    CHECK(screen.Width == 360 * screen.WindowWidth / screen.WindowHeight);
    CHECK(resolutions.Options[static_cast<size_t>(resolutions.Value)].find("x360") != std::string::npos);
    resolutions.Set(own);
    game.Hand.Step();
    CHECK(screen.Width == screen.WindowWidth);
    CHECK(game.App.Window->GetSize() == window);
}

TEST_CASE("Consent to store challenges ends when the server has deleted them") {
    SettingsGame game;
    auto& server = Gallery::FakeServer::Open(game.App, {});
    Settings::KeepsOnlineData.Set(true);
    SetBool("permission_challenge_data", true);
    game.Open("privacy");
    for (const bool isServerThere : {false, true}) {
        if (isServerThere) server["/users/deletechallengedata"] = {""};
        game.Hand.Click("challengeDataCollectionToggle");
        game.Hand.Wait(1);
        game.Hand.Click("okButton");
        game.Hand.Wait(2);
        CHECK(GetBool("permission_challenge_data", false) != isServerThere);
        CHECK(game.IsOn("challengeDataCollectionToggle") != isServerThere);
        if (!isServerThere) game.Hand.Click("okButton");  // confirms the error message
        game.Hand.Wait(1);
    }
}

TEST_CASE("The account page only shows existing names, and mentions no server before the player has joined one") {
    SettingsGame game;
    Gallery::FakeServer::Open(game.App, {});
    MultiplayerManager& server = *MultiplayerManager::Instance();
    struct Case {
        const char *Address, *Name, *Expected;
    };
    for (const Case& one : {Case{"https://play.example", "<b>Ada", "The server knows you as "},
                            Case{"https://play.example", "", "The server knows you, just not by name yet."},
                            Case{InternalServerAddress, "", "Your account is on this device."}}) {
        CAPTURE(one.Expected);
        server.BaseURL = one.Address;
        server.Session.Username = one.Name;
        game.Open("user");
        const std::string& shown = game.Hand.Find("account").Require<Engine::Label>().Text;
        CHECK(shown.starts_with(one.Expected));
        if (*one.Name) CHECK(shown.find(Engine::PlainText(one.Name)) != std::string::npos);
    }
}

TEST_CASE("Archived saves are listed in the settings, and can be restored or deleted there") {
    SettingsGame game;
    SavefileHelper& saves = *SavefileHelper::Instance();
    CampaignSave present = Gallery::MakeSave("vantrel", 4, 7);
    REQUIRE(saves.SaveCampaign(present, "vantrel"));
    for (const int year : {9, 25}) saves.Keep("vantrel", Gallery::MakeSave("vantrel", year, 30));
    const auto getYear = [](const auto& save) { return save->CampaignData->Occasion; };
    game.Open("saves");
    CHECK(game.Hand.Find("saves/0/state").Require<Engine::Label>().Text == "year 25, ¥30'850, 30% of the town");
    game.Hand.Click("saves/0/takeBack");
    game.Hand.Step(3);
    CHECK(getYear(saves.PeekCampaign("vantrel")) == 25);
    CHECK(game.App.FindScene(SceneNames::MenuSceneName));
    game.Hand.Click("okButton");
    game.Hand.Step(2);

    game.Canvas = {};
    game.Open("saves");
    CHECK(saves.ListArchivedSaves().size() == 2);
    CHECK(getYear(saves.ListArchivedSaves()[0].Campaign) == 4);  // the list begins with the latest save
    game.Hand.Click("saves/0/delete");
    game.Hand.Step(2);
    game.Hand.Click("okButton");
    game.Hand.Step(2);
    REQUIRE(saves.ListArchivedSaves().size() == 1);
    CHECK(getYear(saves.ListArchivedSaves()[0].Campaign) == 9);
}

TEST_CASE("Messages of the day are plain text, alternate, and expire") {
    ClientGame game;
    const int64_t now = DateTime::Now().Ticks;
    Gallery::FakeServer::Open(
        game.App,
        {{"/motd",
          {ToJson(Models::GetLatestMotd{
              {{"<b>Hi#there", 0, DateTime::MaxTicks}, {"gone", 0, now - 1}, {"second", 0, DateTime::MaxTicks}}})}}});
    Engine::Node& canvas = game.App.OpenEmptyScene("test").GetRoot().AddChild("canvas");
    canvas.Add<Engine::Canvas>();
    canvas.AddTemplate("menus/motd");
    game.Hand.Step(3);
    const auto& message = game.Hand.Find("messageText").Require<Engine::Label>();
    CHECK(message.Text == "<b>Hi\nthere");
    CHECK_FALSE(message.Rich);
    CHECK(game.Hand.Find("counterText").Require<Engine::Label>().Text == "1/2");
    game.Hand.Wait(5.2f);
    CHECK(message.Text == "second");
}

TEST_CASE("The licence page lists everything that the game contains") {
    SettingsGame game;
    // The licence page needn't mention packages that are only needed for building or that belong to the system.
    const std::set<std::string> others{"libboost-dev", "libegl-dev", "libgl1-mesa-dri", "libgles-dev",
                                       "libharfbuzz-bin"};
    std::set<std::string> named;
    for (const Licence& one : Licences::Get().licences) named.insert(one.packages.begin(), one.packages.end());
    std::ifstream list(SourceFolder + "/packages.txt");
    int seen = 0;
    for (std::string package; std::getline(list, package);) {
        const bool isUsed = package.starts_with("lib") || package.starts_with("fonts-") || package.ends_with("-dev");
        if (!isUsed || others.contains(package)) continue;
        ++seen;
        CAPTURE(package);
        CHECK(named.contains(package));
    }
    CHECK(seen > 15);
}
