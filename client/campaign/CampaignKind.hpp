#pragma once
#include <array>
#include <string>

#include "client/foundation/content/Tip.hpp"
#include "client/saves/SavefileHelper.hpp"

namespace Gushmere::Client {

// What is special about a campaign beyond its rules: its look, sound, words and fame. Normal and expert ones of a kind,
// and those of the Drillfest, share a row. Whoever treats campaigns differently asks here, so a fourth one is a row and
// its data.
//
//   audio.GetSound(CampaignKind::Now().Ambience);
struct CampaignKind {
    const char* SaveName;                          // its definitions' story, and the end of its street's layout, too
    const char* Picture;                           // of its land
    const char *Music, *Ambience;                  // of its street
    const char* Words;                             // texts of its own end like this, or have it in the middle
    const char* Introductions = "narrative_new_";  // so begin the words of its shopkeepers to who doesn't know them
    const char* Warning = nullptr;  // under this name it is kept that a beginner was told what he lets himself in for

    // --- What the player has reached, and is known for
    bool GlobalProgress::*IsWon;
    bool GlobalProgress::*IsExpertWon;
    int32_t GlobalProgress::*HighestArea;
    const char *WinAward, *ExpertWinAward;
    struct ShopAward {
        const char *Building, *Achievement;
    };
    std::array<ShopAward, 3> ShopAwards{};  // for whoever owns all that is sold there

    // --- Advice
    int Tip::*TipArea;        // the area that unlocks a tip here,
    bool Tip::*IsTipOfHere;   // and whether it is of use nowhere else
    int FirstMayorsTips = 6;  // the year

    // --- How its town and levels differ
    bool TeachesBeginners = false;      // guided lands, and a town that opens bit by bit
    bool SellsTimeForDiamonds = false;  // on the calendar of its levels
    bool WinnerIsMayor = false;
    bool HidesIsland = false;        // from who hasn't been there: its people speak of it only then
    bool ClosesOnceDecided = false;  // the town, though the years go on
    int FirstDealYear = 1;           // of the buyers in its levels

    // Throws for a story that nobody here can tell: such a campaign is refused before it opens.
    static const CampaignKind& Of(const Campaign::Campaign& definition);
    static const CampaignKind& Now();  // of the campaign that is played; throws where there is none

    std::string GetDefinitionName(bool isExpert) const {
        return isExpert ? std::string(SaveName) + "_expert" : SaveName;
    }
    std::string GetIntroduction(const Campaign::CampaignBuilding& building) const;  // the key of his words
    bool HasSave() const { return SavefileHelper::Instance()->CampaignSaveExists(SaveName); }
    // Expansions want somebody who has won any campaign or is past its first year, or has been told.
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
        .TeachesBeginners = true, .SellsTimeForDiamonds = true, .HidesIsland = true},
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
        .ClosesOnceDecided = true}};
// clang-format on

// "Vantrel, year 5", or how it ended, as the save tells it; only the name if it tells nothing.
std::string DescribeCampaignSave(const CampaignKind& kind);
bool HasCampaignEnded(const CampaignKind& kind);  // won or lost
bool HasPlayedYear();                             // in any campaign that is kept: no beginner any more

}  // namespace Gushmere::Client
