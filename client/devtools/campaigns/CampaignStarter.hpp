#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace Gushmere::Client {

// A campaign in the middle of its way, with lands and shares dealt out as if it had been played so far.
struct CampaignStart {
    std::string Campaign;            // its definition
    int Area = 0;                    // -1: that of the occasion
    int Occasion = -1;               // those that are over; -1: the area's first begins
    bool IsTied = false;             // all have as many shares, and there are no more to come
    bool HasInventions = false;      // everybody owns what rivals usually own by then
    std::optional<int> Money{};      // everybody's
    bool HasArtifacts = false;       // the player has one of each
    std::optional<uint64_t> Seed{};  // any, unless given
    std::string Character{};         // whoever has the first seat, unless given
};

struct NamedCampaignStart {
    std::string Title;
    CampaignStart Start;
};
// Each area of each campaign played alone, and those that are nearly over.
std::vector<NamedCampaignStart> GetCampaignStarts();

// The campaigns themselves, by their definitions.
std::vector<std::string> GetStartableCampaigns();

// Whether one of its kind is saved, which would be lost.
bool ReplacesCampaign(const CampaignStart& start);
// Opens its town. It takes the place of the campaign of its kind that was saved. Throws for a campaign that there
// isn't.
void DebugStartCampaign(const CampaignStart& start);

// What a player has reached across campaigns: all of it, or nothing.
void DebugGrantProgress();
void DebugRemoveProgress();
// Every file that the game keeps on this device. Start it anew afterwards.
void DebugClearCache();

}  // namespace Gushmere::Client
