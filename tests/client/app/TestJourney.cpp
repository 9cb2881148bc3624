#include <filesystem>
#include <optional>

#include "client/app/LevelOptions.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/foundation/looks/GushmereHelper.hpp"
#include "client/level/LevelScript.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "core/level/LevelHash.hpp"
#include "engine/text/Label.hpp"
#include "tests/Test.hpp"
#include "tests/client/ClientGame.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;
namespace fs = std::filesystem;

namespace {

// Simulates an ordinary player, who only clicks what is visible, in two sessions.
struct Player {
    explicit Player(const char* province) {
        game.emplace();
        std::vector<std::string> words{"--seed", "7", "--province", province};
        REQUIRE(ReadLevelOptions(words, 1));
        SceneSwitcher::Instance()->LoadLevel();
        game->Hand.Step(3);
    }
    ~Player() { fs::remove_all(kept); }

    Engine::Hand& Finger() { return game->Hand; }
    Engine::Scene& Scene() { return *game->App.FindScene("level"); }
    Level& TheLevel() { return *LevelScript::Of(Scene()).level; }
    LevelData& Data() { return TheLevel().Data(); }
    double Money() { return Data().Money.Double(); }
    Engine::Vec2 ToWorld(GamePosition at) { return GushmereHelper::Of(Scene()).ToWorldPosition(at); }

    template <class Condition>
    void WaitFor(const Condition& isMet, int seconds) {
        Finger().Hold(Engine::Key::X, true);  // holding X fast-forwards
        for (int i = 0; i < 60 * seconds && !isMet(); ++i) Finger().Step();
        Finger().Hold(Engine::Key::X, false);
        REQUIRE(isMet());
    }
    void Place(const char* button, float x) {
        Finger().Click(button);
        Finger().Click(Engine::Vec2{x, 1});
        Finger().Wait(0.5f);
    }
    void DragPipe(GamePosition from, GamePosition to) {
        const int before = Data().Pipes.Count();
        Finger().Drag(ToWorld(from), ToWorld(to));
        REQUIRE(Data().Pipes.Count() == before + 1);
    }
    void Pause() {
        Finger().Click("pause");
        const int tick = Data().CurrentTick;
        Finger().Wait(0.5f);
        CHECK(Data().CurrentTick == tick);
    }
    // Saves and quits, then starts the game again like the real program.
    void QuitAndComeBack() {
        Pause();
        const uint64_t left = HashLevel(Data());
        const int commands = static_cast<int>(TheLevel().Replay->Commands.size());
        Finger().Click("saveAndQuit");
        Finger().Wait(1);
        REQUIRE(game->App.FindScene("main_menu"));
        REQUIRE(SavefileHelper::Instance()->FinishWriting());  // no file may be renamed while the folder is copied
        fs::copy(game->UserFolder, kept, fs::copy_options::recursive);
        CHECK(game->Lines == std::vector<std::string>{});
        game.reset();
        game.emplace();
        fs::copy(kept, game->UserFolder, fs::copy_options::recursive | fs::copy_options::overwrite_existing);
        REQUIRE(SceneSwitcher::Instance()->ContinueSingleGame());
        Finger().Step(5);
        CHECK(HashLevel(Data()) == left);
        CHECK(static_cast<int>(TheLevel().Replay->Commands.size()) == commands);
        const int tick = Data().CurrentTick;
        Finger().Wait(0.5f);
        CHECK(Data().CurrentTick == tick);  // the level waits until the player resumes it
        Finger().Click("resume");
        Finger().Wait(0.5f);
    }
    void ReadReport(std::initializer_list<const char*> tabs) {
        WaitFor([&] { return game->App.FindScene("report/excerpt") != nullptr; }, 60);
        Finger().Step(3);
        CHECK_FALSE(Finger().Find("resultAmount").Require<Engine::Label>().Text.empty());
        for (const char* tab : tabs) {
            Finger().Click(tab);
            Finger().Step(3);
        }
        Finger().Click("leaveButton");
        Finger().Step(3);
        CHECK(game->App.FindScene("main_menu"));
        CHECK(game->Lines == std::vector<std::string>{});
    }

    std::optional<ClientGame> game;
    const fs::path kept = fs::temp_directory_path() / ("gushmere-kept-" + std::to_string(::getpid()));
};

}  // namespace

TEST_CASE("A complete year in a level: explore, drill, sell, borrow, leave, resume, finish and read the report") {
    Player player("fertile");
    player.Place("buyDowser", 10);
    const Well* oil = nullptr;  // the oil well nearest to the surface
    for (const Well& well : player.Data().Wells) {
        if (well.Supply.Oil > 0 && (!oil || well.Position.J < oil->Position.J)) oil = &well;
    }
    REQUIRE(oil);
    player.Place("buyRig", player.ToWorld(oil->Position).X);
    REQUIRE(player.Data().Rigs.Count() == 1);
    player.DragPipe(player.Data().Rigs[0].Elbow().Position, oil->Position);
    player.Finger().Click("buyWagon");  // the tool remains selected, so that the player can buy several wagons
    for (const float x : {-10, 0, 10}) player.Finger().Click(Engine::Vec2{x, 1});
    player.Finger().Type(Engine::Key::Escape);
    REQUIRE(player.Data().Wagons.Count() == 3);
    for (int i = 0; i < 3; ++i) player.Finger().Click("wagonUp");

    player.Finger().Click("money");
    player.Finger().Step(2);
    player.Finger().Click("buttonIncreaseLoan");
    player.Finger().Click("buttonLoanMoney");
    player.Finger().Step(2);
    CHECK(player.Data().Debt > 0);
    player.Finger().Click("upgradeSpeed");
    player.Finger().Click("floating");
    player.Finger().Step(2);
    CHECK(player.Data().Rigs[0].Elbow().SpeedTier == 1);

    const auto sold = [&] { return player.TheLevel().Stats->OilSoldToCompany[0] > 100; };
    player.WaitFor(sold, 60);
    player.QuitAndComeBack();
    const double money = player.Money();
    // The wagons continue to sell oil without new commands.
    player.WaitFor([&] { return player.Money() > money + 50; }, 60);

    player.Pause();
    player.Finger().Click("endLevel");
    player.Finger().Click("okButton");
    player.ReadReport({"graphsTab", "earningsTab", "spendingsTab", "screenshotTab", "summaryTab"});
}

TEST_CASE("A complete deep run: drill, leave, resume, conclude it and read the report") {
    Player player("deepmode");
    REQUIRE(player.Data().Rigs.Count() == 1);
    const auto drill = [&](GamePosition way) {
        const GamePosition from = player.Data().Elbows[player.Data().Elbows.Count() - 1].Position;
        player.DragPipe(from, from + way);
        player.WaitFor([&] { return player.Data().Pipes[player.Data().Pipes.Count() - 1].Done; }, 60);
    };
    drill({10, 90});
    player.QuitAndComeBack();
    drill({-10, 60});
    CHECK(player.Data().DepthReached.Double() == doctest::Approx(150).epsilon(0.02));
    player.Finger().Click("hud/research");
    player.Finger().Step(2);
    player.Finger().Click("concludeButton");
    player.Finger().Step(2);
    player.Finger().Click("okButton");  // confirms the question whether to end the level
    player.ReadReport({});
}
