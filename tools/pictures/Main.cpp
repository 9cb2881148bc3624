/*
 * Draws a level of the game without a window and saves it as one picture, or hands over to the
 * album for many. For one picture, the command line becomes a Wish, whose rules and land go into
 * the HandOver of the SceneSwitcher, from which LoadLevel makes the scene. The level is then
 * played to the wanted tick, and a report, a replay or a plain view is set up before the Hand
 * saves the file. The HandOver therefore has to be complete before each LoadLevel. Errors are
 * thrown and end up in main.
 */
#include <cstdio>
#include <cstdlib>
#include <exception>
#include <filesystem>
#include <nlohmann/json.hpp>
#include <stdexcept>

#include "base/Options.hpp"
#include "client/app/Game.hpp"
#include "client/app/LevelOptions.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/foundation/start/Start.hpp"
#include "client/hud/menus/LevelIntro.hpp"
#include "client/level/CameraController.hpp"
#include "client/level/LevelScript.hpp"
#include "core/player/ScriptedPlayer.hpp"
#include "core/records/Json.hpp"
#include "engine/input/Hand.hpp"
#include "engine/resources/Resources.hpp"
#include "tools/pictures/Album.hpp"

using namespace Gushmere;

namespace {

// The changes are a JSON merge patch: named members are replaced, objects are merged member by
// member, arrays are replaced whole, and null removes a member. With {"A": 1, "B": 2} and {"B":
// null, "C": 3} the result is {"A": 1, "C": 3}. Malformed text makes parse throw.
std::string WithChanges(const std::string& record, const std::string& changes) {
    nlohmann::json all = nlohmann::json::parse(record);
    all.merge_patch(nlohmann::json::parse(changes));
    return all.dump();
}

constexpr const char* Help =
    "pictures FILE.png [--seed N] [--province NAME] [--tick N] [--player STYLE] [--language NAME]\n"
    "         [--size 1920x1080] [--zoom X,Y] [--uncover all] [--script FILE] [--intro challenge|online] "
    "[--money N] [--dynamite N] [--show report|replay]\n"
    "         [--rules '{\"SuperSiloPrice\": 500}'] [--land '{\"Artifact\": \"crown\"}']\n"
    "pictures --album FOLDER [--language NAME] [--size 1920x1080] [--only PART-OF-A-NAME] [--font readable]\n"
    "         every province, object, menu, person, popup and report page, in all languages and sizes\n"
    "Saves a picture of a level at the given tick, after a scripted player has played up to it. --script then\n"
    "runs the commands that engine/input/Hand.hpp describes.\n";

// The options for a picture of a level, as in the help text above.
struct Wish {
    int Tick, Dynamite;
    // An empty string means that nothing was asked for. Rules and Land default to {} instead,
    // since they are parsed as JSON even when the option is absent.
    std::string Player, Size, Script, Zoom, Uncover, Intro, Rules, Money, Land, Show;
};

// Changes the land and the rules of the next level.
void PrepareLevel(const Engine::App& app, const Wish& wish) {
    Client::HandOver& next = Client::SceneSwitcher::Instance()->HandOver;
    // This has to be asked before the end of the function, where DeepModeLevelGenInput is filled
    // in for either mode.
    const char* record = next.DeepModeLevelGenInput ? "levelconfig_deep_mode" : "classic";
    next.LevelConfig = FromJson<LevelConfig>(
        WithChanges(app.Resources.GetText("rules/Configs/level/" + std::string(record)), wish.Rules));
    next.TenantLevelInput = TenantLevelInput{wish.Dynamite};
    if (!next.LevelGenInput) return;
    // The money is set before the land is patched, so a StartingMoney given in --land wins over
    // --money.
    if (!wish.Money.empty()) next.LevelGenInput->StartingMoney = std::stoi(wish.Money);
    next.LevelGenInput = FromJson<LevelGenInput>(WithChanges(ToJson(*next.LevelGenInput), wish.Land));
    // Deep mode takes its seed and starting money from this input.
    next.DeepModeLevelGenInput = Client::MakeDeepModeInput(next.LevelGenInput->Seed);
    next.DeepModeLevelGenInput->StartingMoney = next.LevelGenInput->StartingMoney;
}

// Plays the level up to the wanted tick and, for a report, until shortly before its end.
void Play(Client::LevelScript& scene, const Wish& wish) {
    Level& level = *scene.level;
    if (wish.Uncover == "all") level.Data().Ground.UncoverRange({}, Fix32(2000), Fix32(100));
    scene.isReplaySkipping = true;
    if (!wish.Player.empty()) {
        const PlayStyle* style = FindPlayStyle(wish.Player);
        if (!style) throw std::runtime_error("There is no play style " + wish.Player);
        ScriptedPlayer player(level, *style);
        // A level that ends early stops the player before the wanted tick. The player acts before
        // each tick, so its last commands still get a tick to work in.
        while (level.Data().CurrentTick < wish.Tick && !level.Data().Done) {
            player.Play();
            level.DoTick();
        }
    }
    // Without a player, this call alone brings the level to the wanted tick.
    scene.SkipTo(wish.Tick);
    if (wish.Show == "report") {
        level.EndNow();
        // The animation that clears the land is skipped, except for its last ticks.
        const LevelConfig& config = level.Config();
        const Fix32 seconds = config.FogRemoverDuration * config.FogRemoverFastFactor;
        // A duration of 4, a factor of 0.5 and a TickDelay of 0.25 give 2 seconds or 8 ticks, of
        // which 5 are skipped. ShowLevel plays the remaining ones.
        scene.SkipTo(level.Data().CurrentTick + Fix32::FloorToInt(seconds / config.TickDelay) - 3);
    }
    scene.isReplaySkipping = false;
}

// Opens a recording of the level that was just played.
void ShowReplay(const Level& level, Engine::Hand& hand, const Wish& wish) {
    Client::SceneSwitcher& scenes = *Client::SceneSwitcher::Instance();
    // All that is needed of the played level is put into the HandOver before LoadLevel changes the
    // scene.
    scenes.HandOver.Watch(level.Replay->Commands, Level::LATEST_REPLAY_VERSION);
    scenes.HandOver.LevelConfig = level.Config();
    scenes.HandOver.ReplayInfo = Client::ReplayInfo::CreateMultiplayerInfo("Anna", 3);
    Engine::Scene& watched = scenes.LoadLevel();
    hand.Step(2);
    Client::LevelScript::Of(watched).SkipTo(wish.Tick);
    hand.Step(40);
}

// For a report, finishes the ticks that Play left over, then zooms, lets the scene settle and
// opens an intro if one is wanted.
void ShowLevel(Engine::Scene& scene, Engine::Hand& hand, const Wish& wish) {
    Level& level = *Client::LevelScript::Of(scene).level;
    if (wish.Show == "report") {
        hand.Step(2);
        while (!level.Data().Done) level.DoTick();
    }
    Engine::Vec2 at;
    // Both numbers are needed: "3,4.5" zooms in, while "3" or an empty text leaves the camera
    // alone. The wait gives the camera time to move before the picture.
    if (std::sscanf(wish.Zoom.c_str(), "%f,%f", &at.X, &at.Y) == 2) {
        Client::CameraController::Of(scene).ZoomIn(at);
        hand.Wait(1.2f);
    }
    hand.Step(40);
    if (wish.Intro == "challenge") Client::LevelIntro::Of(scene).ShowChallenge();
    if (wish.Intro == "online") Client::LevelIntro::Of(scene).ShowMpSingleGame();
    hand.Step(2);
}

// Each reader takes its own options out of words, so that in the end only the file name is left.
// Returns the exit code: 0 for success, 2 after printing the help.
int Run(std::vector<std::string> words) {
    const Client::StartOptions start = Client::ReadStartOptions(words);
    const auto take = [&words](const char* option, const char* otherwise = "") {
        return Base::TakeOption(words, option).value_or(otherwise);
    };
    ::setenv("SDL_VIDEODRIVER", "offscreen", 1);
    // An album uses only the options read here and returns before those of a single picture are
    // looked at.
    if (const std::string folder = take("--album"); !folder.empty()) {
        Pictures::MakeAlbum({folder, start.Language, take("--size"), take("--only"), take("--font") == "readable"});
        return 0;
    }
    const Wish wish{.Tick = std::stoi(take("--tick", "0")),
                    .Dynamite = std::stoi(take("--dynamite", "0")),
                    .Player = take("--player"),
                    .Size = take("--size", "1920x1080"),
                    .Script = take("--script"),
                    .Zoom = take("--zoom"),
                    .Uncover = take("--uncover"),
                    .Intro = take("--intro"),
                    .Rules = take("--rules", "{}"),
                    .Money = take("--money"),
                    .Land = take("--land", "{}"),
                    .Show = take("--show", "level")};
    // The remaining words are a file name and the options for the level, which the game itself parses.
    if (words.size() % 2 == 0 || words.front().starts_with("--")) {
        // A file name and pairs of option and value make an odd count: "a.png --seed 5" has three
        // words and passes, "a.png --seed" has two and ends here, as does an empty command line.
        std::fputs(Help, stderr);
        return 2;
    }
    Engine::AppOptions options = Client::GameOptions();
    if (std::sscanf(wish.Size.c_str(), "%dx%d", &options.Width, &options.Height) != 2)
        throw std::runtime_error("Bad --size");
    options.UserFolder = std::filesystem::temp_directory_path() / "gushmere-pictures";
    Engine::App app(options);
    Client::Begin(app, start);
    Client::ReadLevelOptions(words, 7);
    // ReadLevelOptions has to run first, since whatever it leaves besides the file name counts as
    // unknown.
    if (words.size() != 1) throw std::runtime_error("Unknown argument " + words.back());

    PrepareLevel(app, wish);
    Engine::Scene& scene = Client::SceneSwitcher::Instance()->LoadLevel();
    Engine::Hand hand(app);
    hand.Step(2);
    Client::LevelScript& script = Client::LevelScript::Of(scene);
    Play(script, wish);
    if (wish.Show == "replay") {
        ShowReplay(*script.level, hand, wish);
    } else {
        ShowLevel(scene, hand, wish);
    }
    // The script runs last, on whichever scene was set up above, so its effects are in the saved
    // picture.
    if (!wish.Script.empty()) hand.Play(wish.Script);
    hand.Save(words[0]);
    return 0;
}

}  // namespace

int main(int count, char** arguments) {
    try {
        // The first argument is the program's own name and is left out.
        return Run({arguments + 1, arguments + count});
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
