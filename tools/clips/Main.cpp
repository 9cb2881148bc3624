#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <exception>
#include <filesystem>
#include <fstream>
#include <nlohmann/json.hpp>
#include <stdexcept>

#include "client/app/Game.hpp"
#include "client/foundation/content/RecordedLevel.hpp"
#include "client/foundation/running/Start.hpp"
#include "core/records/Json.hpp"
#include "engine/app/App.hpp"
#include "engine/input/Hand.hpp"
#include "engine/render/Image.hpp"
#include "engine/ui/Canvas.hpp"
#include "tools/clips/Take.hpp"

using namespace Clips;
using Json = nlohmann::ordered_json;

namespace {

constexpr int MostLands = 4000;

Json Number(Fix32 value) {
    if (value == Fix32::Floor(value)) return Fix32::FloorToInt(value);
    return {{"m_rawValue", value.m_rawValue}};
}

// As Client::RecordedLevel reads it.
Json Describe(const Script& script, uint64_t seed) {
    Json json{
        {"Rules", script.Rules}, {"Changes", Json::parse(script.Changes)}, {"Shapes", Json::parse(script.Shapes)}};
    json["Changes"]["InstantStartingDowsers"] = 0;  // nobody stands about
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

void AddCommands(Json& json, const std::vector<LevelCommand>& commands) {
    for (const LevelCommand& command : commands) {
        Json arguments = Json::array();
        for (const Fix32 argument : command.Arguments) arguments.push_back(Number(argument));
        json["Commands"].push_back({{"Age", command.Age},
                                    {"CommandID", static_cast<int>(command.CommandID)},
                                    {"ObjectIndex", command.ObjectIndex},
                                    {"Arguments", std::move(arguments)}});
    }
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

// At a speed that makes it last as long as one likes to look. The speed counts twice: for ticks, and for figures.
float GetSpeed(const Take& take) {
    constexpr double Wanted = 8, LongerTicks = 1.1;
    const double seconds = (take.End - take.Start) * take.TheLevel.Config().TickDelay.Double() * LongerTicks;
    return static_cast<float>(std::clamp(std::round(10 * std::sqrt(seconds / Wanted)) / 10, 0.8, 1.6));
}

// What TutorialReplayData says of it.
Json Cut(const Take& take, const Script& script) {
    constexpr float WorldWidth = 120;  // of a level, and of a clip's camera with a zoom of 1
    const float scale = WorldWidth / (2 * take.TheLevel.Config().LevelHalfWidth.Float());
    const auto place = [&](Fix32 value) { return std::round(value.Double() * scale * 10) / 10; };
    return {{"ReplayData", script.Name},
            {"StartTick", take.Start},
            {"EndTick", take.End},
            {"CameraPosition", {place(take.Middle.I), -place(take.Middle.J)}},
            {"CameraZoom", std::round(static_cast<double>(take.Width) * scale / WorldWidth * 1000) / 1000},
            {"PlaybackSpeed", std::round(GetSpeed(take) * 10.0) / 10}};
}

// Plays on one land after the other, until all is as the script wants it. Answers the cut.
Json Record(const Script& script, const std::filesystem::path& folder) {
    for (uint64_t seed = 1; seed <= MostLands; ++seed) {
        Json json = Describe(script, seed);
        const auto level = Open(json);
        Take take(*level, static_cast<int>(seed));
        if (!script.Play(take)) continue;
        take.End = take.Data.CurrentTick;
        AddCommands(json, level->Replay->Commands);
        std::string text = "{";
        for (const auto& [name, value] : json.items()) {
            text += (text.size() > 1 ? ",\n  \"" : "\n  \"") + name + "\": ";
            if (name != "Commands") {
                text += value.dump();
                continue;
            }
            std::string lines;
            for (const Json& command : value) lines += (lines.empty() ? "\n    " : ",\n    ") + command.dump();
            text += "[" + lines + " ]";
        }
        std::ofstream(folder / (std::string(script.Name) + ".json")) << text << " }\n";
        const Json cut = Cut(take, script);
        std::printf("%-16s land %d\n", script.Name, static_cast<int>(seed));
        return cut;
    }
    throw std::runtime_error("No land suits " + std::string(script.Name));
}

void WriteCuts(const Json& cuts, const std::filesystem::path& file) {
    std::string lines;
    for (const Json& cut : cuts) lines += (lines.empty() ? "\n  " : ",\n  ") + cut.dump();
    std::ofstream(file)
        << "{ \"comment\": \"Which parts of the recordings are shown, and where. Made by tools/clips.\",\n"
           " \"clips\": ["
        << lines << " ] }\n";
}

int Run(const std::vector<std::string>& words) {
    if (words.empty()) {
        std::fprintf(stderr,
                     "clips data/content [NAME...]\n"
                     "Plays the clips anew and cuts them, all or some: recordings in replays/, cuts in clips.json.\n");
        return 2;
    }
    Engine::AppOptions options = Client::GameOptions();
    options.HasWindow = false;
    options.UserFolder = std::filesystem::temp_directory_path() / "gushmere-clips";
    Engine::App app(options);
    Client::Begin(app, {});
    const std::filesystem::path content = words[0];
    const std::vector<std::string> wanted(words.begin() + 1, words.end());
    Json old = Json::array();
    if (std::ifstream file(content / "clips.json"); file) old = Json::parse(file)["clips"];
    Json cuts = Json::array();
    bool isComplete = true;
    for (const Script& script : GetScripts()) {
        const auto before =
            std::ranges::find_if(old, [&](const Json& cut) { return cut["ReplayData"] == script.Name; });
        const bool isWanted = wanted.empty() || std::ranges::find(wanted, script.Name) != wanted.end();
        if (isWanted || before == old.end()) {
            try {
                cuts.push_back(Record(script, content / "replays"));
            } catch (const std::exception& error) {
                std::fprintf(stderr, "%s\n", error.what());
                isComplete = false;
            }
        } else {
            cuts.push_back(*before);
        }
    }
    WriteCuts(cuts, content / "clips.json");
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
