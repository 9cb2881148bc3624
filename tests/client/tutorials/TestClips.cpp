#include <algorithm>
#include <ctime>
#include <map>
#include <set>

#include "client/devtools/clips/ClipFiles.hpp"
#include "client/foundation/content/Mappings.hpp"
#include "client/foundation/content/RecordedLevel.hpp"
#include "client/level/LevelScript.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "client/tutorials/TutorialReplayWindow.hpp"
#include "core/level/Replay.hpp"
#include "engine/scene/Node.hpp"
#include "engine/ui/Canvas.hpp"
#include "tests/client/ClientGame.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

namespace {

// Measures what a clip demonstrates, such as an amount of oil. The value must grow while the clip is running.
using Measure = double (*)(const Level& level);

template <class List, class Of>
double Count(const List& list, Of of) {
    double count = 0;
    for (const auto& item : list) count += static_cast<double>(of(item));
    return count;
}
double CountTapped(const Level& level, Fluid fluid) {
    return Count(level.Data().Elbows,
                 [&](const Elbow& elbow) { return elbow.Done && elbow.Well() && elbow.Well()->Storage.*fluid > 0; });
}
double Oil(const Level& level) { return CountTapped(level, &Container::Oil); }
double Gas(const Level& level) { return CountTapped(level, &Container::Gas); }
double Water(const Level& level) { return CountTapped(level, &Container::Water); }
double OilInRigs(const Level& level) {
    return Count(level.Data().Rigs, [](const Rig& rig) { return rig.Supply.Oil.Double(); });
}
double SeenWells(const Level& level) {
    return Count(level.Data().Wells, [&](const Well& well) { return !level.Data().Ground.FogAt(well.Position); });
}
double Finds(const Level& level) {
    const auto isTaken = [](const auto& find) { return find.PickedUp; };
    const LevelData& data = level.Data();
    return Count(data.Diamonds, isTaken) + Count(data.Artifacts, isTaken) + Count(data.DeepModeGems, isTaken);
}
double Pipes(const Level& level) {
    return Count(level.Data().Pipes, [](const Pipe& pipe) { return pipe.Done && !pipe.Destroyed; });
}
double Spilt(const Level& level) {
    return Count(level.Data().Rigs, [](const Rig& rig) { return rig.TotalSpillage.Double(); });
}
double Stored(const Level& level) {
    return Count(level.Data().Silos, [](const Silo& silo) { return silo.Supply.Oil.Double(); });
}
double CountSuperSilos(const Level& level) { return level.Data().SuperSilos.Count(); }
double WagonTier(const Level& level) { return level.Data().WagonTier; }
double LeftPrice(const Level& level) { return level.Data().Companies[0].OilPrice().Double(); }
double RightPrice(const Level& level) { return level.Data().Companies[1].OilPrice().Double(); }
double GasBelow(const Level& level) {
    return Count(level.Data().Wells, [](const Well& well) { return well.Supply.Gas.Double(); });
}
double Petrol(const Level& level) {
    return Count(level.Data().Refineries, [](const Refinery& one) { return one.PetrolSupply.Double(); });
}
double Wrecks(const Level& level) {
    return Count(level.Data().Refineries, [](const Refinery& one) { return one.HasExploded; });
}
double BrokenRock(const Level& level) {
    return Count(level.Data().RockWells,
                 [](const auto& rock) { return std::ranges::count(rock->IsRockDestroyed, true); });
}

const std::map<std::string, std::vector<Measure>> Points{{"dowser", {Oil, OilInRigs}},
                                                         {"mole", {SeenWells, Oil}},
                                                         {"mole_legs", {SeenWells, Oil}},
                                                         {"mole_gas", {SeenWells, Gas}},
                                                         {"mole_water", {SeenWells, Water}},
                                                         {"mole_lava", {Oil}},
                                                         {"diamond", {Finds}},
                                                         {"artefact", {Finds}},
                                                         {"gem", {Finds}},
                                                         {"scanner", {SeenWells}},
                                                         {"wide_view", {SeenWells, Oil}},
                                                         {"valve", {OilInRigs}},
                                                         {"joint", {Pipes, Oil, OilInRigs}},
                                                         {"rock", {Pipes, Oil}},
                                                         {"lava", {Pipes, Oil}},
                                                         {"rock_drill", {Pipes, Oil}},
                                                         {"dynamite", {BrokenRock, Oil}},
                                                         {"fast_drill", {Pipes}},
                                                         {"spill", {Spilt}},
                                                         {"silo", {Stored}},
                                                         {"supersilo", {CountSuperSilos}},
                                                         {"wagon", {WagonTier}},
                                                         {"gas", {Pipes, LeftPrice}},
                                                         {"gas_right", {Pipes, RightPrice}},
                                                         {"ring", {Pipes, GasBelow}},
                                                         {"heat", {Pipes, GasBelow}},
                                                         {"boil", {Pipes, GasBelow}},
                                                         {"petrol", {Pipes, Petrol}},
                                                         {"thirst", {Wrecks}},
                                                         {"boost", {Petrol}},
                                                         {"deep_water", {Water, Pipes}}};

}  // namespace

TEST_CASE("Every clip plays as recorded and shows its subject") {
    ClientGame game;
    std::set<std::string> wanted, cut;
    for (const Tip& tip : TipList::Get()) wanted.insert(tip.Replay);
    for (const InventionMap& invention : InventionMapping::Get().inventionMaps) wanted.insert(invention.tutorialReplay);
    wanted.erase("");
    for (const TutorialReplayData& clip : ClipList::Get()) {
        INFO("If rules have changed, play it anew: clips data/content ", clip.ReplayData);
        const RecordedLevel recorded = RecordedLevel::Load(clip.ReplayData);
        const auto replay = Replay::FromData(recorded.Data, recorded.Price);
        if (ClipFiles::IsCutByHand(game.App.Options.DataFolder / "content", clip.ReplayData)) {
            REQUIRE_NOTHROW(replay->DoTicksUntil(clip.EndTick));
            wanted.erase(clip.ReplayData);
            continue;
        }
        cut.insert(clip.ReplayData);
        const Level& level = replay->Level();
        REQUIRE_NOTHROW(replay->DoTicksUntil(clip.StartTick - 1));
        REQUIRE(Points.contains(clip.ReplayData));
        std::vector<double> before;
        for (const Measure measure : Points.at(clip.ReplayData)) before.push_back(measure(level));
        REQUIRE_NOTHROW(replay->DoTicksUntil(clip.EndTick));
        for (size_t i = 0; i < before.size(); ++i) CHECK(Points.at(clip.ReplayData)[i](level) > before[i]);

        const double ticksPerSecond = clip.PlaybackSpeed * clip.PlaybackSpeed / level.Config().TickDelay.Double() / 1.1;
        const double seconds = (clip.EndTick - clip.StartTick) / ticksPerSecond;
        CHECK((seconds >= 6 && seconds <= 10));
        CHECK(std::ranges::any_of(recorded.Data->Commands, [&](const LevelCommand& command) {
            return command.Age >= clip.StartTick && command.Age <= clip.StartTick + ticksPerSecond;
        }));
    }
    CHECK(cut == wanted);
}

TEST_CASE("A clip repeats while it is visible") {
    ClientGame game;
    Engine::Node& canvas = game.App.OpenEmptyScene("screen").GetRoot().AddChild("canvas");
    canvas.Add<Engine::Canvas>();
    Engine::Node& node = canvas.AddChild("window");
    node.SetSize({320, 180});
    node.Add<Engine::Image>();
    const TutorialReplayData clip{.ReplayData = "valve",
                                  .StartTick = 60,
                                  .EndTick = 90,
                                  .CameraPosition = {},
                                  .CameraZoom = 1,
                                  .ShowHud = false,
                                  .ShowClicks = false,
                                  .PlaybackSpeed = 2};
    node.Add<TutorialReplayWindow>().SetReplayData(&clip);
    const auto tick = [&] { return LevelScript::Of(*game.App.FindScene("clip")).level->Data().CurrentTick; };
    game.Hand.Step(2);
    int rounds = 0, last = tick();
    CHECK(last >= 60);
    for (int i = 0; i < 600; ++i) {
        game.Hand.Step();
        if (!game.App.FindScene("clip")) continue;
        CHECK((tick() >= 60 && tick() <= 91));
        if (tick() < last) ++rounds;
        last = tick();
    }
    CHECK(rounds >= 2);
    node.SetActive(false);
    game.Hand.Step();
    CHECK_FALSE(game.App.FindScene("clip"));
    CHECK_FALSE(SavefileHelper::Instance()->SingleGameSaveExists(SingleGameSaveType::SingleGame));
    CHECK(game.GetLines() == "");
}

TEST_CASE("Restarting a clip delays no frame by more than 5 ms" * doctest::skip()) {
    ClientGame game;
    Engine::Node& canvas = game.App.OpenEmptyScene("screen").GetRoot().AddChild("canvas");
    canvas.Add<Engine::Canvas>();
    Engine::Node& node = canvas.AddChild("window");
    node.SetSize({320, 180});
    node.Add<Engine::Image>();
    TutorialReplayData clip = *ClipList::Find("supersilo");
    clip.EndTick = clip.StartTick + 40;
    node.Add<TutorialReplayWindow>().SetReplayData(&clip);
    std::vector<double> times;
    for (int i = 0; i < 900; ++i) {
        const std::clock_t start = std::clock();  // measures the processor time of this process only
        game.Hand.Step();
        times.push_back(1000.0 * static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC);
    }
    // Skips the clip's first repetition, which also reads files.
    const double longest = *std::max_element(times.begin() + 60, times.end());
    MESSAGE(longest, " ms");
    CHECK(longest < 5);
}
