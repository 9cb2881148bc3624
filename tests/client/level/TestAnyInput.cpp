#include <array>
#include <functional>
#include <random>
#include <set>
#include <string_view>

#include "client/foundation/content/AreaDefinition.hpp"
#include "client/foundation/running/Settings.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "core/player/ScriptedPlayer.hpp"
#include "engine/ui/Button.hpp"
#include "tests/ReadNumber.hpp"
#include "tests/client/LevelGame.hpp"
#include "tests/client/journeys/Fingers.hpp"
#include "tests/client/level/ServerCheck.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

namespace {

// Simulates an impatient player who uses everything that a level offers, at any moment and often twice: buttons, keys,
// the mouse wheel, tools, pipes, menus, and the offers above buildings. In between, the scripted player plays, so that
// there is something to use.
struct ImpatientPlayer : Fingers<LevelGame> {
    explicit ImpatientPlayer(unsigned seed) : random(seed) { Settings::ShowTutorials.Set(false); }

    int Any(int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); }
    bool Once(int inSoMany) { return Any(inSoMany) == 0; }
    template <class List>
    auto& AnyOf(List& list) {
        return list[static_cast<size_t>(Any(static_cast<int>(std::size(list))))];
    }

    // Plays the level that is about to open, and returns it when it has ended.
    std::shared_ptr<Level> PlayLevel(int acts) {
        REQUIRE(Reaches("level"));
        level = Script().level;
        Hand.Step(30);
        PressAny({"startButton"});
        // The player may also leave the level, because clicks can hit the pause menu.
        for (; acts > 0 && App.FindScene("level") && !level->Data().Done; --acts) {
            Act();
            Hand.Step(Any(6));
        }
        if (!level->Data().Done) level->EndNow();
        while (!level->Data().Done) level->DoTick();
        for (Engine::Scene* scene : App.GetScenes()) scene->Close();
        Hand.Step(3);
        Lines.clear();
        return level;
    }

private:
    void Act() {
        switch (Any(8)) {
            case 0:
                return PressButton([](const std::string&) { return true; });
            case 1:
                return Hand.Type(AnyOf(Keys));
            case 2:
                return TurnWheel();
            case 3:
                return PlaceObject();
            case 4:
                return DrawPipe();
            case 5:
                return UseBuilding();
            case 6:
                return PressButton([](const std::string& path) { return path.ends_with("fastForward"); }, 120);
            default:
                return PassTime(Any(150));
        }
    }
    // Presses one of the matching buttons for up to `frames` frames. Rarely presses one that ends the level.
    void PressButton(const std::function<bool(const std::string& path)>& fits, int frames = 1) {
        if (!App.FindScene("level")) return;  // the player has left the level
        static const std::set<std::string_view> leaving{"saveAndQuit", "backButton"};
        static const std::set<std::string_view> ending{"endLevel", "withdrawLease", "endNow", "research"};
        auto buttons = GetButtons();
        std::erase_if(buttons, [&](const Engine::Button* button) {
            const std::string& id = button->GetNode().GetId();
            return !fits(button->GetNode().GetPath()) || leaving.contains(id) || (ending.contains(id) && !Once(40));
        });
        if (buttons.empty()) return;
        const Engine::PixelPoint at = *App.Pointers.FindVisibleCentre(AnyOf(buttons)->GetNode());
        for (int presses = Once(3) ? 2 : 1; presses > 0; --presses) {
            Hand.Press(at);
            Hand.Step(Any(frames));
            Hand.Release(at);
        }
    }
    void TurnWheel() {
        const Engine::PixelPoint at = AnyPoint();
        for (int notches = 1 + Any(6); notches > 0; --notches) Hand.Turn(at, Once(2) ? 1.f : -1.f);
    }
    void PlaceObject() {
        using Engine::Key;
        static constexpr std::array Tools{Key::D, Key::W, Key::M, Key::R, Key::E, Key::S, Key::C};
        Hand.Type(AnyOf(Tools));
        const bool isAbove = Once(2);
        const Engine::PixelPoint at = isAbove ? ToPixels({Fix32(Any(800) - 400), Fix32(-5)}) : AnyPoint();
        Hand.Press(at);
        Hand.Step(Any(60));  // a scanner's radius grows
        Hand.Release(at);
    }
    void DrawPipe() {
        LevelData& data = level->Data();
        if (data.Elbows.Empty() || data.Wells.Empty()) return;
        const GamePosition from = data.Elbows[Any(data.Elbows.Count())].Position;
        const GamePosition to =
            Once(2) ? data.Wells[Any(data.Wells.Count())].Position : from + GamePosition(Any(200) - 100, Any(150) - 20);
        Hand.Drag(ToPixels(from), ToPixels(to), 2 + Any(8));
    }
    // Clicks on a building, a joint or a pipe, and presses a button that is shown there.
    void UseBuilding() {
        const LevelData& data = level->Data();
        std::vector<GamePosition> places;
        const auto addBuildings = [&](const auto& list) {
            for (const auto& building : list) places.push_back({building.Position, Fix32(-12)});
        };
        addBuildings(data.Rigs), addBuildings(data.Silos), addBuildings(data.Refineries);
        if (!data.Elbows.Empty()) places.push_back(data.Elbows[Any(data.Elbows.Count())].Position);
        if (!data.Pipes.Empty()) {
            const Pipe& pipe = data.Pipes[Any(data.Pipes.Count())];
            places.push_back((data.Elbows[pipe.StartElbowIndex].Position + data.Elbows[pipe.EndElbowIndex].Position) *
                             Fix32::Half());
        }
        if (places.empty()) return;
        Hand.Click(ToPixels(AnyOf(places)));
        Hand.Step(10);
        PressButton([](const std::string& path) { return path.find("/hud/") == std::string::npos; }, 150);
    }
    void PassTime(int ticks) {
        ScriptedPlayer player(*level, *FindPlayStyle(Once(2) ? "sound" : "refiner"));
        for (; ticks > 0 && !level->Data().Done; --ticks) {
            player.Play();
            level->DoTick();
        }
    }

    Engine::PixelPoint AnyPoint() {
        return {static_cast<float>(Any(App.Screen.Width)), static_cast<float>(Any(App.Screen.Height))};
    }
    Engine::PixelPoint ToPixels(GamePosition at) { return Hand.ToPixels(ToWorld(at)); }

    using Key = Engine::Key;
    static constexpr std::array Keys{Key::Space, Key::Escape, Key::F, Key::G, Key::U, Key::V, Key::X, Key::B, Key::W};
    std::mt19937 random;
    std::shared_ptr<Level> level;
};

// Returns an online level with much money and all inventions of its campaign.
SceneSwitcher::ServerLevel MakeRichLevel(const AreaDefinition& area, uint64_t seed) {
    SceneSwitcher::ServerLevel level;
    if (area.IsDeepMode) {
        level.Input = DeepModeLevelGenInput{seed, 6000, 3, 800, area.provinceName};
    } else {
        LevelGenInput input = LevelGenInput::SampleInput(seed);
        input.Province = area.provinceName;
        input.StartingMoney = 20000;
        input.OilSupply = 30000;
        input.GasSupply = input.WaterSupply = 3000;
        input.HasDiamond = true;
        level.Input = input;
    }
    const auto campaign = area.GetCampaign();
    level.Rules = area.GetLevelConfig(campaign, area.IsDeepMode);
    level.CampaignName = area.campaignConfig;
    for (const auto& upgrade : campaign.Upgrades) level.UpgradeNames += upgrade.Name + ",";
    level.Dynamites = 3;
    return level;
}

}  // namespace

// The environment variable LEVELS=20 sets the number of seeds for each land.
TEST_CASE("Whatever a player presses, the server of an online level accepts it and gets the same result") {
    std::set<CommandIDs> used;
    const unsigned first = ReadSeed(1), end = first + ReadNumber("LEVELS", 1);
    for (unsigned seed = first; seed < end; ++seed) {
        ImpatientPlayer game(seed);
        for (const AreaDefinition& area : AreaDefinitions::Get()) {
            CAPTURE(seed);
            CAPTURE(area.provinceName);
            game.Scenes.LoadChallenge(MakeRichLevel(area, seed), 12);
            const std::shared_ptr<Level> level = game.PlayLevel(80);
            CHECK(CheckAsServer(*level) == GetShownProfit(*level));
            for (const LevelCommand& command : level->Replay->Commands) used.insert(command.CommandID);
        }
    }
    CHECK(used.size() > 15);
}
