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

std::string WithChanges(const std::string& record, const std::string& changes) {
    nlohmann::json all = nlohmann::json::parse(record);
    all.merge_patch(nlohmann::json::parse(changes));
    return all.dump();
}

int Run(std::vector<std::string> words) {
    const Client::StartOptions start = Client::ReadStartOptions(words);
    const auto take = [&words](const char* option, const char* otherwise) {
        return Base::TakeOption(words, option).value_or(otherwise);
    };
    if (const std::string folder = take("--album", ""); !folder.empty()) {
        ::setenv("SDL_VIDEODRIVER", "offscreen", 1);
        Pictures::MakeAlbum(
            {folder, start.Language, take("--size", ""), take("--only", ""), take("--font", "") == "readable"});
        return 0;
    }
    const int tick = std::stoi(take("--tick", "0"));
    const std::string style = take("--player", ""), size = take("--size", "1920x1080");
    const std::string script = take("--script", "");
    const std::string zoom = take("--zoom", ""), uncover = take("--uncover", "");
    const std::string intro = take("--intro", "");
    const std::string rules = take("--rules", "{}"), money = take("--money", "");
    const std::string dynamite = take("--dynamite", "0");
    const std::string land = take("--land", "{}");
    const std::string show = take("--show", "level");
    const bool isReport = show == "report";
    // The remaining words are a file name and the options for the level, which the game itself parses.
    if (words.size() % 2 == 0 || words.front().starts_with("--")) {
        std::fprintf(
            stderr,
            "pictures FILE.png [--seed N] [--province NAME] [--tick N] [--player STYLE] [--language NAME]\n"
            "         [--size 1920x1080] [--zoom X,Y] [--uncover all] [--script FILE] [--intro challenge|online] "
            "[--money N] [--dynamite N] [--show report|replay]\n"
            "         [--rules '{\"SuperSiloPrice\": 500}'] [--land '{\"Artifact\": \"crown\"}']\n"
            "pictures --album FOLDER [--language NAME] [--size 1920x1080] [--only PART-OF-A-NAME] [--font readable]\n"
            "         every province, object, menu, person, popup and report page, in all languages and sizes\n"
            "Saves a picture of a level at the given tick, after a scripted player has played up to it. --script then\n"
            "runs the commands that engine/input/Hand.hpp describes.\n");
        return 2;
    }
    ::setenv("SDL_VIDEODRIVER", "offscreen", 1);
    Engine::AppOptions options = Client::GameOptions();
    if (std::sscanf(size.c_str(), "%dx%d", &options.Width, &options.Height) != 2)
        throw std::runtime_error("Bad --size");
    options.UserFolder = std::filesystem::temp_directory_path() / "gushmere-pictures";
    Engine::App app(options);
    Client::Begin(app, start);
    Client::ReadLevelOptions(words, 7);
    if (words.size() != 1) throw std::runtime_error("Unknown argument " + words.back());
    Client::SceneSwitcher& scenes = *Client::SceneSwitcher::Instance();
    if (scenes.HandOver.LevelGenInput) {
        if (!money.empty()) scenes.HandOver.LevelGenInput->StartingMoney = std::stoi(money);
        scenes.HandOver.LevelGenInput =
            FromJson<LevelGenInput>(WithChanges(ToJson(*scenes.HandOver.LevelGenInput), land));
    }
    const char* record = scenes.HandOver.DeepModeLevelGenInput ? "levelconfig_deep_mode" : "classic";
    scenes.HandOver.LevelConfig =
        FromJson<LevelConfig>(WithChanges(app.Resources.GetText("rules/Configs/level/" + std::string(record)), rules));
    scenes.HandOver.TenantLevelInput = TenantLevelInput{std::stoi(dynamite)};
    if (scenes.HandOver.LevelGenInput) {  // deep mode takes its seed and starting money from this input
        scenes.HandOver.DeepModeLevelGenInput = Client::MakeDeepModeInput(scenes.HandOver.LevelGenInput->Seed);
        scenes.HandOver.DeepModeLevelGenInput->StartingMoney = scenes.HandOver.LevelGenInput->StartingMoney;
    }
    Engine::Scene& scene = Client::SceneSwitcher::Instance()->LoadLevel();
    Engine::Hand hand(app);
    hand.Step(2);

    Client::LevelScript& script_ = Client::LevelScript::Of(scene);
    Level& level = *script_.level;
    if (uncover == "all") level.Data().Ground.UncoverRange({}, Fix32(2000), Fix32(100));
    script_.isReplaySkipping = true;
    if (!style.empty()) {
        const PlayStyle* found = FindPlayStyle(style);
        if (!found) throw std::runtime_error("There is no play style " + style);
        ScriptedPlayer player(level, *found);
        while (level.Data().CurrentTick < tick && !level.Data().Done) {
            player.Play();
            level.DoTick();
        }
    }
    script_.SkipTo(tick);
    if (isReport) {
        level.EndNow();
        // The animation that clears the land is skipped, except for its last ticks.
        const LevelConfig& config = level.Config();
        const Fix32 seconds = config.FogRemoverDuration * config.FogRemoverFastFactor;
        script_.SkipTo(level.Data().CurrentTick + Fix32::FloorToInt(seconds / config.TickDelay) - 3);
    }
    script_.isReplaySkipping = false;
    if (show == "replay") {
        scenes.HandOver.Watch(level.Replay->Commands, Level::LATEST_REPLAY_VERSION);
        scenes.HandOver.LevelConfig = level.Config();
        scenes.HandOver.ReplayInfo = Client::ReplayInfo::CreateMultiplayerInfo("Anna", 3);
        Engine::Scene& watched = scenes.LoadLevel();
        hand.Step(2);
        Client::LevelScript::Of(watched).SkipTo(tick);
        hand.Step(40);
        if (!script.empty()) hand.Play(script);
        hand.Save(words[0]);
        return 0;
    }
    if (isReport) {
        hand.Step(2);
        while (!level.Data().Done) level.DoTick();
    }
    Engine::Vec2 at;
    if (std::sscanf(zoom.c_str(), "%f,%f", &at.X, &at.Y) == 2) {
        Client::CameraController::Of(scene).ZoomIn(at);
        hand.Wait(1.2f);
    }
    hand.Step(40);
    if (intro == "challenge") Client::LevelIntro::Of(scene).ShowChallenge();
    if (intro == "online") Client::LevelIntro::Of(scene).ShowMpSingleGame();
    hand.Step(2);
    if (!script.empty()) hand.Play(script);
    hand.Save(words[0]);
    return 0;
}

}  // namespace

int main(int count, char** arguments) {
    try {
        return Run({arguments + 1, arguments + count});
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
