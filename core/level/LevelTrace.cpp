/*
 * Writes replayed recordings as text and finds the first place where two such texts disagree.
 * TraceRecordings writes a heading for each recording, then a line per traced state, then the
 * profit. FirstTraceDifference walks through two traces line by line and takes unequal state lines
 * apart with TracedState. DifferenceInState compares the hashes of the fields, and parses the JSON
 * only if one of them differs. TraceState and TracedState share the line format, so a change to
 * one must be matched in the other.
 */
#include "core/level/LevelTrace.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <map>
#include <memory>
#include <set>

#include "core/level/LevelDump.hpp"
#include "core/level/LevelHash.hpp"
#include "core/level/Replay.hpp"
#include "core/records/JsonFields.hpp"

namespace Gushmere {
namespace {

constexpr int TraceStep = 1000;

std::string Hex(uint64_t value, int digits) { return fmt::format("{:0{}x}", value, digits); }

// Returns a line with the state's JSON, a hash for each field, and a hash of the whole state.
std::string TraceState(const LevelData& data) {
    // Parsing and dumping again puts the JSON on a single line, which the comparison by lines
    // needs.
    std::string line = "tick " + std::to_string(data.CurrentTick) + " " +
                       nlohmann::json::parse(ReplayDumper::StateText(data)).dump() + " ";
    for (const auto& [field, hash] : HashLevelFields(data)) line += field + "=" + Hex(hash & 0xFFFFFFFF, 8) + ",";
    return line + " " + Hex(HashLevel(data), 16) + "\n";
}

std::string_view TakeUntil(std::string_view& text, char end) {
    // If `end` isn't found, the whole text is taken and nothing is left. From "a=1,b=2", a comma
    // takes "a=1" and leaves "b=2".
    const size_t length = std::min(text.find(end), text.size());
    const std::string_view part = text.substr(0, length);
    text.remove_prefix(std::min(length + 1, text.size()));
    return part;
}

// The parts of one state line. They are views into the line, which must outlive them.
struct TracedState {
    std::string_view Values;  // the state's JSON
    std::map<std::string_view, std::string_view> Fields;
    std::string_view Hash;

    explicit TracedState(std::string_view line) {
        Values = line.substr(line.find('{'));
        Hash = Values.substr(Values.rfind(' ') + 1);  // the hash is the last word, since field names contain no spaces
        Values.remove_suffix(Hash.size() + 1);
        // Also searched from the end, since strings in the JSON may contain spaces.
        std::string_view fields = Values.substr(Values.rfind(' ') + 1);
        Values.remove_suffix(fields.size() + 1);
        while (!fields.empty()) {
            std::string_view field = TakeUntil(fields, ',');
            const std::string_view name = TakeUntil(field, '=');
            Fields.emplace(name, field);
        }
    }
};

using Names = std::set<std::string, std::less<>>;

// Compares two states. A field that exists in only one of them doesn't count as a difference; its name is added to
// `added` or `gone`.
std::string DifferenceInState(const TracedState& expected, const TracedState& actual, Names& added, Names& gone) {
    for (const auto& [name, hash] : actual.Fields)
        if (!expected.Fields.contains(name)) added.emplace(name);
    std::string_view differing;
    // Runs to the end even after a difference, so that `gone` collects every missing name.
    for (const auto& [name, hash] : expected.Fields) {
        const auto found = actual.Fields.find(name);
        if (found == actual.Fields.end()) {
            gone.emplace(name);
        } else if (differing.empty() && found->second != hash) {
            differing = name;
        }
    }
    if (differing.empty()) {
        // Gained or lost fields explain a different overall hash by themselves. Without them,
        // equal field hashes leave just the order as the cause.
        const bool isSame = expected.Hash == actual.Hash || !added.empty() || !gone.empty();
        return isSame ? "" : "the order of values";
    }
    // Reports the first differing value, which is more helpful than a hash.
    const auto before = nlohmann::json::parse(expected.Values), after = nlohmann::json::parse(actual.Values);
    for (const auto& change : nlohmann::json::diff(before, after)) {
        const nlohmann::json::json_pointer place(change["path"].get<std::string>());
        const auto text = [&](const nlohmann::json& state) {
            return state.contains(place) ? state[place].dump() : std::string("nothing");
        };
        const std::string end = "." + place.back();
        // The dots make whole parts match: for a new field "Rig.Oil", a change at /Rigs/0/Oil is
        // skipped, but one at /Rigs/0/OilMax isn't.
        const auto isNew = [&](const std::string& name) { return ("." + name + ".").find(end + ".") != name.npos; };
        if (std::ranges::any_of(added, isNew) || std::ranges::any_of(gone, isNew)) continue;
        return place.to_string() + ": " + text(before) + " expected, " + text(after) + " found";
    }
    // Reached if the JSON shows no change outside the gained and lost fields, though a field's
    // hash differs.
    return std::string(differing);
}

std::string Join(const Names& names) {
    std::string text;
    for (const std::string& name : names) text += (text.empty() ? "" : ", ") + name;
    return text;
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
            // The final state is written whatever its tick, and just once if that is a multiple of
            // 1000.
            if (level.Data().CurrentTick % TraceStep == 0 || level.Data().Done) trace += TraceState(level.Data());
        }
        if (level.Stats) trace += "profit " + std::to_string(level.Stats->CalcMoneyEarned()) + "\n";
    }
    return trace;
}

std::string FirstTraceDifference(std::string_view expected, std::string_view actual) {
    std::string_view recording = "";
    Names added, gone;
    while (!expected.empty() || !actual.empty()) {
        const std::string_view before = TakeUntil(expected, '\n');
        const std::string_view after = TakeUntil(actual, '\n');
        if (before.starts_with("recording ")) recording = before;
        if (before == after) continue;
        const std::string where = std::string(recording) + ", ";
        // Skips the 5 characters of "tick " to find the end of the number, giving for instance
        // "tick 1000".
        const std::string_view tick = before.substr(0, before.find(' ', 5));
        // The added space keeps "tick 100" from matching "tick 1000". Other unequal lines, such as
        // profits or the rest of a longer trace, are quoted by their beginnings.
        if (!before.starts_with("tick ") || !after.starts_with(std::string(tick) + " "))
            return where + std::string(before.substr(0, 40)) + " / " + std::string(after.substr(0, 40));
        const std::string difference = DifferenceInState(TracedState(before), TracedState(after), added, gone);
        if (!difference.empty()) return where + std::string(tick) + ", " + difference;
    }
    std::string changes;
    if (!added.empty()) changes += "new: " + Join(added) + "; ";
    if (!gone.empty()) changes += "gone: " + Join(gone) + "; ";
    return changes.empty() ? ""
                           : changes + "all other fields agree in all recordings, so the trace can be written anew";
}

}  // namespace Gushmere
