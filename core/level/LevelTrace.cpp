#include "core/level/LevelTrace.hpp"

#include <cstdio>
#include <memory>

#include "core/level/LevelDump.hpp"
#include "core/level/LevelHash.hpp"
#include "core/level/Replay.hpp"
#include "core/records/JsonFields.hpp"

namespace Gushmere {
namespace {

constexpr int TraceStep = 1000;

std::string Hex(uint64_t value, int digits) {
    char text[17];
    std::snprintf(text, sizeof text, "%0*llx", digits, static_cast<unsigned long long>(value));
    return text;
}

// One line of three parts: the state's JSON, a hash a field, the hash of all.
std::string TraceState(const LevelData& data) {
    std::string line = "tick " + std::to_string(data.CurrentTick) + " " +
                       nlohmann::json::parse(ReplayDumper::StateText(data)).dump() + " ";
    for (const auto& [field, hash] : HashLevelFields(data)) line += field + "=" + Hex(hash & 0xFFFFFFFF, 8) + ",";
    return line + " " + Hex(HashLevel(data), 16) + "\n";
}

std::string_view TakeUpTo(std::string_view& text, char end) {
    const size_t length = std::min(text.find(end), text.size());
    const std::string_view part = text.substr(0, length);
    text.remove_prefix(std::min(length + 1, text.size()));
    return part;
}

std::string DifferenceInState(std::string_view expected, std::string_view actual) {
    // Names hold no spaces, so the last two spaces of a line part it.
    const auto split = [](std::string_view line) {
        const size_t fields = line.rfind(' ', line.rfind(' ') - 1);
        return std::pair(line.substr(line.find('{'), fields - line.find('{')), line.substr(fields + 1));
    };
    auto [expectedState, expectedFields] = split(expected);
    auto [actualState, actualFields] = split(actual);
    if (expectedState != actualState) {
        const auto before = nlohmann::json::parse(expectedState);
        const auto after = nlohmann::json::parse(actualState);
        const nlohmann::json::json_pointer place(nlohmann::json::diff(before, after)[0]["path"].get<std::string>());
        const auto text = [&](const nlohmann::json& state) {
            return state.contains(place) ? state[place].dump() : std::string("nothing");
        };
        return place.to_string() + ": " + text(before) + " expected, " + text(after) + " found";
    }
    while (!expectedFields.empty()) {
        const std::string_view field = TakeUpTo(expectedFields, ',');
        if (field != TakeUpTo(actualFields, ',')) return std::string(field.substr(0, field.find('=')));
    }
    return "the order of values";
}

}  // namespace

std::string TraceRecordings(const std::vector<TestData>& recordings) {
    std::string trace;
    for (const TestData& entry : recordings) {
        trace += "recording " + std::to_string(entry.PlayerID) + "\n";
        const auto replay = Replay::FromData(std::make_shared<ReplayData>(entry.ReplayData), 2000);
        const Level& level = replay->Level();
        trace += TraceState(level.Data());
        while (!level.Data().Done) {
            replay->DoReplayTick();
            if (level.Data().CurrentTick % TraceStep == 0 || level.Data().Done) trace += TraceState(level.Data());
        }
        if (level.Stats) trace += "profit " + std::to_string(level.Stats->CalcMoneyEarned()) + "\n";
    }
    return trace;
}

std::string FirstTraceDifference(std::string_view expected, std::string_view actual) {
    std::string_view recording = "";
    while (!expected.empty() || !actual.empty()) {
        const std::string_view before = TakeUpTo(expected, '\n');
        const std::string_view after = TakeUpTo(actual, '\n');
        if (before.starts_with("recording ")) recording = before;
        if (before == after) continue;
        const std::string where = std::string(recording) + ", ";
        const std::string_view tick = before.substr(0, before.find(' ', 5));
        if (before.starts_with("tick ") && after.starts_with(std::string(tick) + " ")) {
            return where + std::string(tick) + ", " + DifferenceInState(before, after);
        }
        return where + std::string(before.substr(0, 40)) + " / " + std::string(after.substr(0, 40));
    }
    return "";
}

}  // namespace Gushmere
