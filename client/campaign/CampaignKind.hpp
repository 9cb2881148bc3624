#pragma once
#include <array>
#include <string>

#include "client/foundation/content/Tip.hpp"
#include "client/saves/SavefileHelper.hpp"

namespace Gushmere::Client {

// Everything about a campaign apart from its rules: its look, sounds, texts and awards. The normal, expert and
// Drillfest versions of a campaign share a row of CampaignKinds. All code that treats campaigns differently uses this
// table. For everything else that a new campaign needs, see "A campaign" in client/README.md.
//
//   audio.GetSound(CampaignKind::Now().Ambience);
struct CampaignKind {
    const char* SaveName;                          // identifies the campaign in the names of saves, stories and streets
    const char* Picture;                           // the picture of the campaign's map
    const char *Music, *Ambience;                  // the music and background sound of the campaign's street
    const char* TextKeySuffix;                     // the part of text keys that names this campaign, such as "_dlc"
    const char* Introductions = "narrative_new_";  // prefix of the text keys for the shopkeepers' introductions
    const char* Warning = nullptr;                 // the id of the warning for beginners; null if there is none

    // --- Progress and awards
    bool GlobalProgress::*IsWon;
    bool GlobalProgress::*IsExpertWon;
    int32_t GlobalProgress::*HighestArea;
    const char *WinAward, *ExpertWinAward;
    struct ShopAward {
        const char *Building, *Achievement;
    };
    std::array<ShopAward, 3> ShopAwards{};  // the awards for buying everything that a shop sells

    // --- Tips
    int Tip::*TipArea;          // the field of Tip with the area that unlocks the tip in this campaign
    bool Tip::*IsExclusiveTip;  // the field of Tip that is true if the tip applies only to this campaign
    int FirstMayorsTips = 6;    // the year in which the mayor gives the first tips

    // --- Differences in its town and levels
    bool TeachesBeginners = false;     // the campaign begins with tutorials, and its town opens step by step
    bool SellsLeaseExtension = false;  // whether the campaign's levels offer longer leases in the calendar menu
    bool WinnerIsMayor = false;
    bool MaySkipDiamondHelp = false;  // whether the land auction can begin before the help page about diamonds
    bool HidesIsland = false;         // if true, nobody mentions the island before the player's first visit
    bool ClosesAfterEnd = false;      // whether the town makes no more offers after the player's victory
    int FirstDealYear = 1;            // the first year in which buyers offer contracts

    // Returns a campaign's kind. Throws if the definition's story is unknown.
    static const CampaignKind& Of(const Campaign::Campaign& definition);
    static const CampaignKind& Now();  // returns the current campaign's kind; throws if there is none

    std::string GetDefinitionName(bool isExpert) const {
        return isExpert ? std::string(SaveName) + "_expert" : SaveName;
    }
    // Returns the key of the text with which the building's shopkeeper introduces themselves.
    std::string GetIntroduction(const Campaign::CampaignBuilding& building) const;
    bool HasSave() const { return SavefileHelper::Instance()->CampaignSaveExists(SaveName); }
    // Returns whether the player should be told that this campaign isn't for beginners: they haven't won any campaign
    // and haven't seen the message.
    bool NeedsWarning() const;
};

// clang-format off
inline constexpr std::array CampaignKinds{
    CampaignKind{
        .SaveName = SavefileHelper::SAVENAME_CAMPAIGN_GUSHMERE,
        .Picture = "area/gushmere", .Music = "music/main_street", .Ambience = "ambience/plains", .TextKeySuffix = "",
        .IsWon = &GlobalProgress::HasWonGushmere, .IsExpertWon = &GlobalProgress::HasWonGushmereExpert,
        .HighestArea = &GlobalProgress::HighestGushmereArea,
        .WinAward = "ach_campaign_won_normal", .ExpertWinAward = "ach_campaign_won_expert",
        .ShopAwards = {{{"factory", "ach_upgrades_factory_all"}, {"workshop", "ach_upgrades_workshop_all"},
                        {"stable", "ach_upgrades_stable_all"}}},
        .TipArea = &Tip::UnlockGushmereArea, .IsExclusiveTip = &Tip::ClassicOnly,
        .TeachesBeginners = true, .SellsLeaseExtension = true, .HidesIsland = true},
    CampaignKind{
        .SaveName = SavefileHelper::SAVENAME_CAMPAIGN_VANTREL,
        .Picture = "area/vantrel", .Music = "music/ember_rush", .Ambience = "ambience/volcano", .TextKeySuffix = "_dlc",
        .Introductions = "narrative_new_train_",
        .Warning = "vantrel",
        .IsWon = &GlobalProgress::HasWonVantrel, .IsExpertWon = &GlobalProgress::HasWonVantrelExpert,
        .HighestArea = &GlobalProgress::HighestVantrelArea,
        .WinAward = "ach_campaign_won_dlc", .ExpertWinAward = "ach_campaign_won_dlcexpert",
        .ShopAwards = {{{"shed", "ach_upgrades_warehouse_all"}}},
        .TipArea = &Tip::UnlockVantrelArea, .IsExclusiveTip = &Tip::VantrelOnly,
        .WinnerIsMayor = true, .MaySkipDiamondHelp = true, .FirstDealYear = 2},
    CampaignKind{
        .SaveName = SavefileHelper::SAVENAME_CAMPAIGN_UNDERGROUND,
        .Picture = "area/underground", .Music = "music/lamp_below", .Ambience = "ambience/deepmode",
        .TextKeySuffix = "_underground", .Introductions = "narrative_new_train_underground_", .Warning = "underground",
        .IsWon = &GlobalProgress::HasWonUnderground, .IsExpertWon = &GlobalProgress::HasWonUndergroundExpert,
        .HighestArea = &GlobalProgress::HighestUndergroundArea,
        .WinAward = "ach_campaign_won_nv", .ExpertWinAward = "ach_campaign_expertwon_nv",
        .TipArea = &Tip::UnlockUndergroundArea, .IsExclusiveTip = &Tip::UndergroundOnly, .FirstMayorsTips = 3,
        .ClosesAfterEnd = true}};
// clang-format on

// Returns a description such as "Vantrel, year 5", or how the campaign ended. If the save can't be read, returns only
// the name.
std::string DescribeCampaignSave(const CampaignKind& kind);

}  // namespace Gushmere::Client
