#include <ctime>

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

TEST_CASE("Every clip shows what its author played") {
    ClientGame game;
    std::vector<TutorialReplayData> clips;
    for (const Tip& tip : TipList::Get()) clips.push_back(tip.Replay);
    for (const InventionMap& invention : InventionMapping::Get().inventionMaps)
        clips.push_back(invention.tutorialReplay);
    std::erase_if(clips, [](const TutorialReplayData& clip) { return !clip.IsSet(); });
    CHECK(clips.size() >= 4);
    for (const TutorialReplayData& clip : clips) {
        CAPTURE(clip.ReplayData);
        const RecordedLevel recorded = RecordedLevel::Load(clip.ReplayData);
        const auto replay = Replay::FromData(recorded.Data, recorded.Price);
        replay->Level().CheatMoney(Fix32(10000));
        CHECK_NOTHROW(replay->DoTicksUntil(clip.EndTick));
        CHECK(replay->Finished());
    }
}

TEST_CASE("A clip plays in its picture again and again, while it is shown") {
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
    game.Hand.Step(30);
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

TEST_CASE("A clip that begins anew holds no frame longer than 5 ms" * doctest::skip()) {
    ClientGame game("english", false);
    Engine::Node& canvas = game.App.OpenEmptyScene("screen").GetRoot().AddChild("canvas");
    canvas.Add<Engine::Canvas>();
    Engine::Node& node = canvas.AddChild("window");
    node.SetSize({320, 180});
    node.Add<Engine::Image>();
    TutorialReplayData clip = TipList::Get()[5].Replay;
    clip.EndTick = clip.StartTick + (getenv("WIN")?1:40);
    node.Add<TutorialReplayWindow>().SetReplayData(&clip);
    std::vector<double> times;
    for (int i = 0; i < 900; ++i) {
        const std::clock_t start = std::clock();  // of this process, whatever else runs
        game.Hand.Step();
        times.push_back(1000.0 * static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC);
    }
    const double longest = *std::max_element(times.begin() + 60, times.end());  // the first round reads files, too
    MESSAGE(longest, " ms");
    CHECK(longest < 5);
}
