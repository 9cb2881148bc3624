#pragma once
#include <map>
#include <set>
#include <string>
#include <vector>

#include "client/saves/SaveRecords.hpp"

namespace Gushmere::Client {

using SaveStamps = std::map<std::string, DateTime>;  // by the saves' names
SaveStamps GetStamps(const CloudSaveData& copy);
std::string GetLevelName(SingleGameSaveType type);  // of a level outside campaigns, among theirs

// A save as its file holds it.
template <class T>
Base::Bytes BytesOf(const T& save) {
    Base::BinaryWriter bytes;
    Write(bytes, save);
    return bytes.Take();
}

// This device and a copy both have it, and not the same.
struct SavePair {
    std::string Name;
    DateTime Here, There;
    bool IsLevel = false;  // outside campaigns
};
std::vector<SavePair> FindDifferences(const CloudSaveData& here, const CloudSaveData& there);
const CampaignSave* FindCampaign(const CloudSaveData& copy, const std::string& name);  // null: not there
const SingleGameSave* FindLevel(const CloudSaveData& copy, const std::string& name);

// What this device knows of the copy of a player's saves on one server. By that it tells who went on with a save: with
// a clock alone nobody could.
class CopyMemory {
public:
    explicit CopyMemory(const std::string& place);  // what earlier runs knew
    void Keep() const;

    enum class Ahead { Here, There, Both };
    Ahead Compare(const SavePair& pair) const;
    bool Knows(const std::string& name, DateTime stamp) const;  // it has been in a copy that this device read or sent

    std::string Sum;               // of the copy that was there last; empty: none
    SaveStamps There;              // in it, and this device had the same
    std::vector<SaveStamps> Sent;  // since: the answer got lost, or hasn't come yet

    // What was there before is remembered as well: a server may go back to a backup.
    void Replace(SaveStamps there);

private:
    std::string key;
    std::map<std::string, std::set<DateTime>> past;  // by the saves' names
};

}  // namespace Gushmere::Client
