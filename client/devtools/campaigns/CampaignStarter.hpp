#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace Gushmere::Client {

// Describes a campaign that begins in a later year, with lands and shares distributed as if it had been played until
// then.
struct CampaignStart {
    std::string Campaign;            // the name of the campaign's definition
    int Area = 0;                    // the area in which the campaign begins; if -1, it depends on Occasion
    int Occasion = -1;               // the number of finished years; if -1, it depends on Area
    bool IsTied = false;             // whether all tenants own equally many shares, and none are for sale
    bool HasInventions = false;      // whether tenants own the upgrades that rivals usually have this year
    std::optional<int> Money{};      // if set, the initial money of each tenant
    bool HasArtifacts = false;       // whether the player owns one artefact of each kind
    std::optional<uint64_t> Seed{};  // random if it is empty
    std::string Character{};         // if empty, the first character is used
    bool SkipsTutorial = false;      // whether to leave out the lessons of the first year
    bool IsSaved = true;             // if false, the campaign replaces no save and is never written
};

struct NamedCampaignStart {
    std::string Title;
    CampaignStart Start;
};
// Returns a prepared start for each area of each campaign, and one for each end game.
std::vector<NamedCampaignStart> GetCampaignStarts();

// Returns the names of all campaign definitions.
std::vector<std::string> GetStartableCampaigns();

// Returns whether starting would replace an existing save.
bool ReplacesCampaign(const CampaignStart& start);
// Starts the campaign in town. If it is saved, it replaces the save of the same kind. Throws if the definition doesn't
// exist.
void DebugStartCampaign(const CampaignStart& start);

// These functions unlock or clear all progress that is stored across campaigns.
void DebugGrantProgress();
void DebugRemoveProgress();
// Deletes all files that the game has stored on this device. Restart the game afterwards.
void DebugClearCache();

}  // namespace Gushmere::Client
