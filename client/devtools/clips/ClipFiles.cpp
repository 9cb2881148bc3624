#include "client/devtools/clips/ClipFiles.hpp"

#include <algorithm>
#include <cmath>
#include <fstream>
#include <nlohmann/json.hpp>

#include "base/Files.hpp"
#include "client/foundation/content/Rules.hpp"
#include "core/level/LevelGenConfig.hpp"
#include "core/records/Json.hpp"

namespace Gushmere::Client::ClipFiles {

constexpr const char* ByHand = "CutByHand";  // the JSON field that marks clips cut by hand instead of by a script

static Json Number(Fix32 value) {
    if (value == Fix32::Floor(value)) return Fix32::FloorToInt(value);
    return {{"m_rawValue", value.m_rawValue}};
}

// Replaces whole fixed-point numbers by plain integers, which are easier to read.
static Json Tidy(Json value) {
    if (value.is_object() && value.size() == 1 && value.contains("m_rawValue")) {
        Fix32 number;
        number.m_rawValue = value["m_rawValue"];
        return Number(number);
    }
    if (value.is_structured()) {
        for (Json& part : value) part = Tidy(std::move(part));
    }
    return value;
}

template <class Record>
static Json FindChanges(const Record& from, const Record& to) {
    const Json before = Json::parse(ToJson(from)), after = Json::parse(ToJson(to));
    Json changes = Json::object();
    for (const auto& [name, value] : after.items()) {
        if (value != before[name]) changes[name] = Tidy(value);
    }
    return changes;
}

// Finds the predefined rules that are most similar to the played ones. Returns their name and the differences.
static std::pair<std::string, Json> DescribeRules(const LevelConfig& played) {
    std::pair<std::string, Json> best;
    for (const char* name : {"classic", "vantrel", "underground", "levelconfig_deep_mode"}) {
        Json changes = FindChanges(GetLevelRules(name), played);
        if (best.first.empty() || changes.size() < best.second.size()) best = {name, std::move(changes)};
    }
    return best;
}

// Removes rounding errors: 1.3 instead of 1.2999999523162842.
static double Round(float value) { return std::round(static_cast<double>(value) * 1000) / 1000; }

static Json Read(const std::filesystem::path& file) {
    std::ifstream stream(file);
    return stream ? Json::parse(stream) : Json::object();
}

Json DescribeCommands(const std::vector<LevelCommand>& commands) {
    Json all = Json::array();
    for (const LevelCommand& command : commands) {
        Json arguments = Json::array();
        for (const Fix32 argument : command.Arguments) arguments.push_back(Number(argument));
        all.push_back({{"Age", command.Age},
                       {"CommandID", static_cast<int>(command.CommandID)},
                       {"ObjectIndex", command.ObjectIndex},
                       {"Arguments", std::move(arguments)}});
    }
    return all;
}

Json DescribeLevel(const Gushmere::ReplayData& played, int price) {
    auto [rules, changes] = DescribeRules(played.Configuration);
    Json json{{"Rules", std::move(rules)},
              {"Changes", std::move(changes)},
              {"Shapes", played.IsDeepMode()
                             ? FindChanges(DeepModeLevelGenConfig::Classic(), played.DeepModeGenConfig.value())
                             : FindChanges(LevelGenConfig::Classic(), played.GenConfig.value())},
              {"Price", price},
              {ByHand, true}};
    if (played.TenantLevelInput)
        json["TenantLevelInput"] = {{"OwnedDynamites", played.TenantLevelInput->OwnedDynamites}};
    if (played.IsDeepMode())
        json["DeepModeGenInput"] = FindChanges(DeepModeLevelGenInput{}, *played.DeepModeGenInput);
    else
        json["GenInput"] = FindChanges(LevelGenInput{}, played.GenInput.value());
    json["Commands"] = DescribeCommands(played.Commands);
    return json;
}

std::filesystem::path GetRecordingFile(const std::filesystem::path& content, const std::string& name) {
    return content / "tutorialReplays" / (name + ".json");
}

bool IsCutByHand(const std::filesystem::path& content, const std::string& name) {
    return Read(GetRecordingFile(content, name)).value(ByHand, false);
}

void WriteRecording(const std::filesystem::path& content, const std::string& name, const Json& recording) {
    std::string text = "{";
    for (const auto& [part, value] : recording.items()) {
        text += (text.size() > 1 ? ",\n  \"" : "\n  \"") + part + "\": ";
        if (part != "Commands") {
            text += value.dump();
            continue;
        }
        std::string lines;
        for (const Json& command : value) lines += (lines.empty() ? "\n    " : ",\n    ") + command.dump();
        text += "[" + lines + " ]";
    }
    Base::WriteFileSafely(GetRecordingFile(content, name), text + " }\n");
}

RecordedLevel ReadRecording(const std::filesystem::path& content, const std::string& name) {
    return RecordedLevel::Read(Read(GetRecordingFile(content, name)).dump());
}

void Write(const std::filesystem::path& content, const TutorialReplayData& cut, const Json& recording) {
    std::vector<TutorialReplayData> cuts = ReadCuts(content);
    WriteRecording(content, cut.ReplayData, recording);
    const auto old = std::ranges::find(cuts, cut.ReplayData, &TutorialReplayData::ReplayData);
    old == cuts.end() ? cuts.push_back(cut) : static_cast<void>(*old = cut);
    WriteCuts(content, cuts);
}

std::vector<TutorialReplayData> ReadCuts(const std::filesystem::path& content) {
    std::vector<TutorialReplayData> cuts;
    for (const Json& json : Read(content / "clips.json").value("clips", Json::array())) {
        TutorialReplayData& cut = cuts.emplace_back();
        cut.ReplayData = json.at("ReplayData");
        cut.StartTick = json.at("StartTick");
        cut.EndTick = json.at("EndTick");
        cut.CameraPosition = {json.at("CameraPosition").at(0), json.at("CameraPosition").at(1)};
        cut.CameraZoom = json.value("CameraZoom", cut.CameraZoom);
        cut.ShowHud = json.value("ShowHud", false);
        cut.ShowClicks = json.value("ShowClicks", false);
        cut.PlaybackSpeed = json.value("PlaybackSpeed", cut.PlaybackSpeed);
    }
    return cuts;
}

void WriteCuts(const std::filesystem::path& content, const std::vector<TutorialReplayData>& cuts) {
    std::string lines;
    for (const TutorialReplayData& cut : cuts) {
        Json json{{"ReplayData", cut.ReplayData},
                  {"StartTick", cut.StartTick},
                  {"EndTick", cut.EndTick},
                  {"CameraPosition", {Round(cut.CameraPosition.X), Round(cut.CameraPosition.Y)}},
                  {"CameraZoom", Round(cut.CameraZoom)}};
        if (cut.ShowHud) json["ShowHud"] = true;
        if (cut.ShowClicks) json["ShowClicks"] = true;
        json["PlaybackSpeed"] = Round(cut.PlaybackSpeed);
        lines += (lines.empty() ? "\n  " : ",\n  ") + json.dump();
    }
    Base::WriteFileSafely(
        content / "clips.json",
        "{ \"comment\": \"The recordings' visible parts and sections. Created by tools/clips or cut by hand.\",\n"
        " \"clips\": [" +
            lines + " ] }\n");
}

}  // namespace Gushmere::Client::ClipFiles
