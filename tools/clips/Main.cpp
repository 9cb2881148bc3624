#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <exception>
#include <filesystem>
#include <nlohmann/json.hpp>
#include <stdexcept>

#include "client/app/Game.hpp"
#include "client/devtools/clips/ClipFiles.hpp"
#include "client/foundation/content/RecordedLevel.hpp"
#include "client/foundation/start/Start.hpp"
#include "core/records/Json.hpp"
#include "engine/app/App.hpp"
#include "engine/input/Hand.hpp"
#include "engine/render/Image.hpp"
#include "engine/ui/Canvas.hpp"
#include "tools/clips/Take.hpp"

using namespace Clips;
using Json = nlohmann::ordered_json;
namespace ClipFiles = Client::ClipFiles;

namespace {

constexpr int MostLands = 4000;

// Describes the script's level in the format that Client::RecordedLevel reads.
Json Describe(const Script& script, uint64_t seed) {
    Json json{
        {"Rules", script.Rules}, {"Changes", Json::parse(script.Changes)}, {"Shapes", Json::parse(script.Shapes)}};
    json["Changes"]["InstantStartingDowsers"] = 0;  // removes the dowsers with which a level starts
    if (script.Dynamite) json["TenantLevelInput"] = {{"OwnedDynamites", script.Dynamite}};
    Json land;
    if (script.IsDeep) {
        land = {{"StartingMoney", script.Land.StartingMoney},
                {"Province", script.Land.Province},
                {"WaterSupplyPerCheckpoint", script.Land.WaterSupply},
                {"RockSupplyPerCheckpoint", script.Land.RockAmount}};
    } else {
        const Json all = Json::parse(ToJson(script.Land)), none = Json::parse(ToJson(LevelGenInput{}));
        for (const auto& [name, value] : all.items()) {
            if (value != none[name]) land[name] = value;
        }
    }
    land["Seed"] = seed;
    json[script.IsDeep ? "DeepModeGenInput" : "GenInput"] = land;
    json["Commands"] = Json::array();
    return json;
}

std::unique_ptr<Level> Open(const Json& json) {
    const auto data = Client::RecordedLevel::Read(json.dump()).Data;
    if (data->IsDeepMode()) {
        return Level::Create(data->Configuration, *data->DeepModeGenConfig, *data->DeepModeGenInput,
                             data->TenantLevelInput, true, true, false, Level::LATEST_REPLAY_VERSION);
    }
    return Level::Create(data->Configuration, *data->GenConfig, *data->GenInput, data->TenantLevelInput, true, true,
                         false, Level::LATEST_REPLAY_VERSION);
}

// Chooses a playback speed that gives the clip a comfortable length. The square root is used because the speed affects
// both the game's ticks and the animations.
float GetSpeed(const Take& take) {
    constexpr double Wanted = 8, LongerTicks = 1.1;
    const double seconds = (take.End - take.Start) * take.TheLevel.Config().TickDelay.Double() * LongerTicks;
    return static_cast<float>(std::clamp(std::round(10 * std::sqrt(seconds / Wanted)) / 10, 0.8, 1.6));
}

Client::TutorialReplayData Cut(const Take& take, const Script& script) {
    constexpr float WorldWidth = 120;  // width of the visible world in world units, at a camera zoom of 1
    const float scale = WorldWidth / (2 * take.TheLevel.Config().LevelHalfWidth.Float());
    const auto place = [&](Fix32 value) { return std::round(value.Float() * scale * 10) / 10; };
    Client::TutorialReplayData cut;
    cut.ReplayData = script.Name;
    cut.StartTick = take.Start;
    cut.EndTick = take.End;
    cut.CameraPosition = {place(take.Middle.I), -place(take.Middle.J)};
    cut.CameraZoom = std::round(static_cast<float>(take.Width) * scale / WorldWidth * 1000) / 1000;
    cut.PlaybackSpeed = GetSpeed(take);
    return cut;
}

// Plays the script on one land after another until all of its actions succeed, and returns the edited clip.
Client::TutorialReplayData Record(const Script& script, const std::filesystem::path& content) {
    for (uint64_t seed = 1; seed <= MostLands; ++seed) {
        Json json = Describe(script, seed);
        const auto level = Open(json);
        Take take(*level, static_cast<int>(seed));
        if (!script.Play(take)) continue;
        take.End = take.Data.CurrentTick;
        json["Commands"] = ClipFiles::DescribeCommands(level->Replay->Commands);
        ClipFiles::WriteRecording(content, script.Name, json);
        const Client::TutorialReplayData cut = Cut(take, script);
        std::printf("%-16s land %d\n", script.Name, static_cast<int>(seed));
        return cut;
    }
    throw std::runtime_error("No land was found for " + std::string(script.Name));
}

int Run(const std::vector<std::string>& words) {
    if (words.empty()) {
        std::fprintf(stderr,
                     "clips data/content [NAME...]\n"
                     "Records and cuts all clips, or only those named. Writes the recordings to tutorialReplays/\n"
                     "and the cuts to clips.json. Clips that were cut by hand only change if they are named.\n");
        return 2;
    }
    Engine::AppOptions options = Client::GameOptions();
    options.HasWindow = false;
    options.UserFolder = std::filesystem::temp_directory_path() / "gushmere-clips";
    Engine::App app(options);
    Client::Begin(app, {});
    const std::filesystem::path content = words[0];
    const std::vector<std::string> wanted(words.begin() + 1, words.end());
    for (const std::string& name : wanted) {
        if (std::ranges::find(GetScripts(), name, &Script::Name) == GetScripts().end())
            throw std::runtime_error("There is no script for a clip " + name);
    }
    std::vector<Client::TutorialReplayData> cuts = ClipFiles::ReadCuts(content);
    std::erase_if(cuts, [&](const Client::TutorialReplayData& cut) {
        return std::ranges::find(GetScripts(), cut.ReplayData, &Script::Name) == GetScripts().end() &&
               !ClipFiles::IsCutByHand(content, cut.ReplayData);
    });
    bool isComplete = true;
    for (const Script& script : GetScripts()) {
        const auto before = std::ranges::find(cuts, script.Name, &Client::TutorialReplayData::ReplayData);
        const bool isNamed = std::ranges::find(wanted, script.Name) != wanted.end();
        if (before != cuts.end() && !isNamed && (!wanted.empty() || ClipFiles::IsCutByHand(content, script.Name)))
            continue;
        try {
            const Client::TutorialReplayData cut = Record(script, content);
            before == cuts.end() ? cuts.push_back(cut) : static_cast<void>(*before = cut);
        } catch (const std::exception& error) {
            std::fprintf(stderr, "%s\n", error.what());
            isComplete = false;
        }
    }
    ClipFiles::WriteCuts(content, cuts);
    return isComplete ? 0 : 1;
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
