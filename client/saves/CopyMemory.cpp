#include "client/saves/CopyMemory.hpp"

#include <algorithm>
#include <nlohmann/json.hpp>
#include <sstream>

#include "client/saves/FallBacks.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "client/saves/TurnedDown.hpp"

namespace Gushmere::Client {
namespace {

constexpr size_t MostSent = 20, MostPast = 200;  // after more the player may be asked once too often

bool Has(const SaveStamps& stamps, const std::string& name, DateTime stamp) {
    const auto found = stamps.find(name);
    return found != stamps.end() && found->second == stamp;
}

nlohmann::json ToJson(const SaveStamps& stamps) {
    nlohmann::json json = nlohmann::json::object();
    for (const auto& [name, stamp] : stamps) json[name] = stamp.Ticks;
    return json;
}

SaveStamps ReadStamps(const nlohmann::json& json) {
    SaveStamps stamps;
    for (const auto& [name, ticks] : json.items()) stamps[name] = {ticks.get<int64_t>()};
    return stamps;
}

struct FallBack {
    DateTime Left, Until;
};

std::string GetKey(const std::string& campaign) { return "fell_back " + campaign; }

FallBack FindFallBack(const std::string& campaign) {
    FallBack found;
    std::istringstream(GetRunningApp().Preferences.GetString(GetKey(campaign))) >> found.Left.Ticks >>
        found.Until.Ticks;
    return found;
}

std::string GetTurnedDown(const std::string& name, DateTime stamp) {
    return "turned_down " + name + " " + std::to_string(stamp.Ticks);
}

}  // namespace

void TurnDown(GlobalProgress& progress, const std::string& name, DateTime stamp) {
    const std::string note = GetTurnedDown(name, stamp);
    auto& notes = progress.DisplayedWarnings;
    if (std::ranges::find(notes, note) == notes.end()) notes.push_back(note);
}

bool IsTurnedDown(const GlobalProgress& progress, const std::string& name, DateTime stamp) {
    return std::ranges::find(progress.DisplayedWarnings, GetTurnedDown(name, stamp)) !=
           progress.DisplayedWarnings.end();
}

std::string GetLevelName(SingleGameSaveType type) { return "level_" + std::to_string(static_cast<int>(type)); }

const CampaignSave* FindCampaign(const CloudSaveData& copy, const std::string& name) {
    const auto found = std::ranges::find(copy.CampaignSaveNames, name);
    const auto at = static_cast<size_t>(found - copy.CampaignSaveNames.begin());
    return at < copy.CampaignSaves.size() ? &copy.CampaignSaves[at] : nullptr;
}

const SingleGameSave* FindLevel(const CloudSaveData& copy, const std::string& name) {
    const auto found = std::ranges::find(copy.SingleGameSaves, name,
                                         [](const SingleGameSave& level) { return GetLevelName(level.Type); });
    return found == copy.SingleGameSaves.end() ? nullptr : &*found;
}

std::vector<SavePair> FindDifferences(const CloudSaveData& here, const CloudSaveData& there) {
    std::vector<SavePair> pairs;
    const auto compare = [&](const std::string& name, const auto* own, const auto* other, bool isLevel) {
        if (!own || !other || (own->Timestamp == other->Timestamp && BytesOf(*own) == BytesOf(*other))) return;
        pairs.push_back({name, own->Timestamp, other->Timestamp, isLevel});
    };
    for (const std::string& name : here.CampaignSaveNames)
        compare(name, FindCampaign(here, name), FindCampaign(there, name), false);
    for (const SingleGameSave& level : here.SingleGameSaves) {
        const std::string name = GetLevelName(level.Type);
        compare(name, &level, FindLevel(there, name), true);
    }
    return pairs;
}

SaveStamps GetStamps(const CloudSaveData& copy) {
    SaveStamps stamps;
    for (size_t i = 0; i < std::min(copy.CampaignSaves.size(), copy.CampaignSaveNames.size()); ++i) {
        stamps[copy.CampaignSaveNames[i]] = copy.CampaignSaves[i].Timestamp;
    }
    for (const SingleGameSave& level : copy.SingleGameSaves) {
        stamps[GetLevelName(level.Type)] = level.Timestamp;
    }
    return stamps;
}

CopyMemory::CopyMemory(const std::string& place) : key("copy_at " + place) {
    const auto json = nlohmann::json::parse(GetRunningApp().Preferences.GetString(key), nullptr, false);
    if (!json.is_object()) return;
    try {
        Sum = json.at("sum").get<std::string>();
        There = ReadStamps(json.at("there"));
        for (const auto& sent : json.at("sent")) Sent.push_back(ReadStamps(sent));
        for (const auto& [name, stamps] : json.at("past").items()) {
            for (const auto& ticks : stamps) past[name].insert({ticks.get<int64_t>()});
        }
    } catch (const nlohmann::json::exception&) {  // somebody changed it: then the player is asked
    }
    const auto isLost = [](const auto& one) { return FallBacks::HasLost(one.first, one.second); };
    for (SaveStamps& sent : Sent) std::erase_if(sent, isLost);
    for (auto& [name, stamps] : past) {
        std::erase_if(stamps, [&](DateTime stamp) { return FallBacks::HasLost(name, stamp); });
    }
    for (auto& one : There) {
        if (!isLost(one)) continue;
        one.second = FallBacks::GetLeft(one.first);
        Sum.clear();  // that copy has more than this device knows
    }
}

void CopyMemory::Keep() const {
    nlohmann::json json{{"sum", Sum}, {"there", ToJson(There)}, {"sent", nlohmann::json::array()}};
    const size_t first = Sent.size() - std::min(Sent.size(), MostSent);
    for (size_t i = first; i < Sent.size(); ++i) json["sent"].push_back(ToJson(Sent[i]));
    json["past"] = nlohmann::json::object();
    for (const auto& [name, stamps] : past) {
        for (const DateTime stamp : stamps) json["past"][name].push_back(stamp.Ticks);
    }
    GetRunningApp().Preferences.SetString(key, json.dump());
}

void CopyMemory::Replace(SaveStamps there) {
    for (const auto& [name, stamp] : There) {
        auto& stamps = past[name];
        stamps.insert(stamp);
        if (stamps.size() > MostPast) stamps.erase(stamps.begin());
    }
    There = std::move(there);
}

bool CopyMemory::Knows(const std::string& name, DateTime stamp) const {
    const auto before = past.find(name);
    return Has(There, name, stamp) || (before != past.end() && before->second.contains(stamp)) ||
           std::ranges::any_of(Sent, [&](const SaveStamps& sent) { return Has(sent, name, stamp); });
}

CopyMemory::Ahead CopyMemory::Compare(const SavePair& pair) const {
    // Two devices whose clocks were wrong may have given the same stamp to different saves.
    if (pair.Here == pair.There) return Ahead::Both;
    // The save that was played on has the later stamp. One here that is older than this device remembers is left from a
    // damaged file: the copy has more.
    if (Knows(pair.Name, pair.There)) return pair.Here > pair.There ? Ahead::Here : Ahead::There;
    // What goes on from a save has a later stamp. Else the server has lost something, and an old copy is back.
    const bool goesOn = Has(There, pair.Name, pair.Here) && pair.There > pair.Here;
    return goesOn ? Ahead::There : Ahead::Both;
}

// ---- What came back

void FallBacks::Note(const SaveFile& file, SaveTrouble trouble, DateTime left) {
    const bool isOlder = trouble == SaveTrouble::Restored || trouble == SaveTrouble::Lost;
    if (!isOlder || file.Path().parent_path().filename() != "campaignsaves") return;
    const std::string campaign = file.Path().stem().string();
    const FallBack before = FindFallBack(campaign);
    if (before.Until > DateTime{}) left = std::min(left, before.Left);
    const DateTime until = SavefileHelper::Instance()->NextStamp();  // later than all that was lost
    GetRunningApp().Preferences.SetString(GetKey(campaign),
                                          std::to_string(left.Ticks) + " " + std::to_string(until.Ticks));
}

bool FallBacks::HasLost(const std::string& campaign, DateTime stamp) {
    const FallBack found = FindFallBack(campaign);
    return stamp > found.Left && stamp <= found.Until;
}

DateTime FallBacks::GetLeft(const std::string& campaign) { return FindFallBack(campaign).Left; }

void FallBacks::Forget(const std::string& campaign) { GetRunningApp().Preferences.Remove(GetKey(campaign)); }

}  // namespace Gushmere::Client
