#pragma once
#include <array>
#include <string>

#include "client/foundation/content/Tip.hpp"
#include "client/saves/SavefileHelper.hpp"

namespace Gushmere::Client {

// Everything about a campaign apart from its rules: its look, sounds, texts and awards. The normal, expert and
// Drillfest versions of a campaign share a row. All code that treats campaigns differently uses this table, so a new
// campaign needs only a row and its data.
//
//   audio.GetSound(CampaignKind::Now().Ambience);
struct CampaignKind {
    const char* SaveName;          // the story in its definitions, and the ending of its street layout's name
    const char* Picture;           // of its map
    const char *Music, *Ambience;  // for its street
    const char* Words;             // part of the keys of its own texts
    const char* Introductions = "narrative_new_";  // the beginning of the keys for its shopkeepers' first texts
    const char* Warning = nullptr;                 // the name under which the warning for beginners is recorded as seen

    // --- Progress and awards
    bool GlobalProgress::*IsWon;
    bool GlobalProgress::*IsExpertWon;
    int32_t GlobalProgress::*HighestArea;
    const char *WinAward, *ExpertWinAward;
    struct ShopAward {
        const char *Building, *Achievement;
    };
    std::array<ShopAward, 3> ShopAwards{};  // for buying everything that a shop sells

    // --- Tips
    int Tip::*TipArea;        // the field with the area that unlocks a tip here
    bool Tip::*IsTipOfHere;   // the field that says whether the tip applies only here
    int FirstMayorsTips = 6;  // the year of the mayor's first tips

    // --- Differences in its town and levels
    bool TeachesBeginners = false;     // begins with guided lands, and a town that opens step by step
    bool SellsLeaseExtension = false;  // in the calendar menu of its levels
    bool WinnerIsMayor = false;
    bool HidesIsland = false;     // until the player has been there, nobody mentions the island
    bool ClosesAfterEnd = false;  // closes the town after victory or defeat, although the years continue
    int FirstDealYear = 1;        // in which buyers offer contracts

    // Throws if the definition's story is unknown. Such a campaign is refused before it opens.
    static const CampaignKind& Of(const Campaign::Campaign& definition);
    static const CampaignKind& Now();  // for the current campaign; throws if there is none

    std::string GetDefinitionName(bool isExpert) const {
        return isExpert ? std::string(SaveName) + "_expert" : SaveName;
    }
    // The key of the keeper's first text.
    std::string GetIntroduction(const Campaign::CampaignBuilding& building) const;
    bool HasSave() const { return SavefileHelper::Instance()->CampaignSaveExists(SaveName); }
    // Returns whether the player should be warned that this campaign isn't for beginners: they haven't won any
    // campaign, haven't completed a first year and haven't seen the warning.
    bool NeedsWarning() const;
};

// clang-format off
inline constexpr std::array CampaignKinds{
    CampaignKind{
        .SaveName = SavefileHelper::SAVENAME_CAMPAIGN_GUSHMERE,
        .Picture = "area/gushmere", .Music = "music/main_street", .Ambience = "ambience/plains", .Words = "",
        .IsWon = &GlobalProgress::HasWonGushmere, .IsExpertWon = &GlobalProgress::HasWonGushmereExpert,
        .HighestArea = &GlobalProgress::HighestGushmereArea,
        .WinAward = "ach_campaign_won_normal", .ExpertWinAward = "ach_campaign_won_expert",
        .ShopAwards = {{{"factory", "ach_upgrades_factory_all"}, {"workshop", "ach_upgrades_workshop_all"},
                        {"stable", "ach_upgrades_stable_all"}}},
        .TipArea = &Tip::UnlockGushmereArea, .IsTipOfHere = &Tip::ClassicOnly,
        .TeachesBeginners = true, .SellsLeaseExtension = true, .HidesIsland = true},
    CampaignKind{
        .SaveName = SavefileHelper::SAVENAME_CAMPAIGN_VANTREL,
        .Picture = "area/volcano", .Music = "music/ember_rush", .Ambience = "ambience/volcano", .Words = "_dlc",
        .Introductions = "narrative_new_train_",
        .Warning = "vantrel",
        .IsWon = &GlobalProgress::HasWonVantrel, .IsExpertWon = &GlobalProgress::HasWonVantrelExpert,
        .HighestArea = &GlobalProgress::HighestVantrelArea,
        .WinAward = "ach_campaign_won_dlc", .ExpertWinAward = "ach_campaign_won_dlcexpert",
        .ShopAwards = {{{"shed", "ach_upgrades_warehouse_all"}}},
        .TipArea = &Tip::UnlockVantrelArea, .IsTipOfHere = &Tip::VantrelOnly,
        .WinnerIsMayor = true, .FirstDealYear = 2},
    CampaignKind{
        .SaveName = SavefileHelper::SAVENAME_CAMPAIGN_UNDERGROUND,
        .Picture = "area/underground", .Music = "music/lamp_below", .Ambience = "ambience/deepmode",
        .Words = "_underground", .Introductions = "narrative_new_train_underground_", .Warning = "underground",
        .IsWon = &GlobalProgress::HasWonUnderground, .IsExpertWon = &GlobalProgress::HasWonUndergroundExpert,
        .HighestArea = &GlobalProgress::HighestUndergroundArea,
        .WinAward = "ach_campaign_won_nv", .ExpertWinAward = "ach_campaign_expertwon_nv",
        .TipArea = &Tip::UnlockUndergroundArea, .IsTipOfHere = &Tip::UndergroundOnly, .FirstMayorsTips = 3,
        .ClosesAfterEnd = true}};
// clang-format on

// Returns a description such as "Vantrel, year 5", or how the campaign ended. If the save can't be read, returns only
// the name.
std::string DescribeCampaignSave(const CampaignKind& kind);
bool HasCampaignEnded(const CampaignKind& kind);  // whether it was won or lost
bool HasPlayedYear();                             // whether any saved campaign is beyond its first year

}  // namespace Gushmere::Client
