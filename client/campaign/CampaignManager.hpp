#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "client/foundation/running/Singleton.hpp"
#include "client/saves/SaveRecords.hpp"
#include "core/campaign/CampaignData.hpp"
#include "engine/async/Promise.hpp"

namespace Gushmere::Client {

// The campaign that is played: begins it, keeps it, saves it and goes on with it. Town, report and level reach it here.
//
//   CampaignManager& campaigns = *CampaignManager::Instance();
//   if (auto* data = campaigns.CampaignData()) data->BuyDynamite(data->ActivePlayer());
//   campaigns.SaveCurrentCampaign(true);
class CampaignManager : public Singleton<CampaignManager> {
public:
    static constexpr const char *GUSHMERE = "gushmere", *GUSHMERE_EXPERT = "gushmere_expert", *EMBER_RUSH = "vantrel",
                                *EMBER_RUSH_EXPERT = "vantrel_expert";

    CampaignManager();

    // --- Definitions, as authors wrote them: by name, null for one that isn't there. Nobody changes them; what a
    // character or a developer changes holds for a campaign's own copy.
    std::vector<Gushmere::Campaign::CampaignPtr> Campaigns;
    Gushmere::Campaign::CampaignPtr FindCampaign(std::string_view name) const;
    // What a saved campaign began with, whatever its name means today. Versions 1 and 2 of saves say only the name.
    // Throws for one that can't be read.
    Gushmere::Campaign::CampaignPtr FindDefinition(const Client::CampaignSave& save) const;

    // --- The current campaign; null while there is none
    std::optional<Client::CampaignSave> CampaignSave;
    Gushmere::Campaign::CampaignData* CampaignData();
    const Gushmere::Campaign::Campaign* Campaign() const;
    bool CampaignInitialized() const { return Campaign() != nullptr; }
    std::string CurrentSaveName;  // of its file; empty while it has none
    int MultiplayerGameID = -1;   // of an online campaign: its server has it, we keep what this player has seen
    bool IsOnline() const { return MultiplayerGameID != -1; }
    // As its definition says; false without a campaign.
    bool IsExpert() const { return Campaign() && Campaign()->IsExpert; }
    // The limits of the Drillfest's campaign that this one is; null for all others.
    const DrillfestCampaignValues* DrillfestChallenge() const;
    // The level to come is the guided first one.
    bool IsInitialTutorial() const;
    bool SkipTutorials() const;
    // The level to come is one for beginners, with a single buyer.
    bool IsBeginnerLevel() const;
    LevelConfig GetLevelConfig() const;
    LevelGenConfig GetLevelGenConfig() const;

    // --- Beginning, saving, going on
    // Makes a new current save; whoever begins a campaign sets CurrentSaveName first. Throws for a character that the
    // campaign doesn't have: then the current campaign stays. An empty name takes whoever comes first. A campaign of
    // the Drillfest teaches nothing.
    void StartCampaign(const Gushmere::Campaign::CampaignPtr& definition, uint64_t seed, const std::string& tenant,
                       const DrillfestCampaignValues* drillfest = nullptr);
    // The same without a save: for who tries campaigns out.
    static Gushmere::Campaign::CampaignData CreateCampaign(const Gushmere::Campaign::CampaignPtr& definition,
                                                           uint64_t seed, const std::string& tenant);
    // The definition as one campaign plays it: with what its character, the Drillfest and a developer change
    // (RivalOverrides.hpp).
    static Gushmere::Campaign::CampaignPtr PrepareRules(const Gushmere::Campaign::CampaignPtr& definition,
                                                        const std::string& tenant, const std::string& overrides,
                                                        const DrillfestCampaignValues* drillfest = nullptr);
    // In the current save: what an online campaign's server then fills.
    void CreateEmptyMultiplayerCampaign(const Gushmere::Campaign::CampaignPtr& definition);
    // False if it isn't on the disk.
    bool SaveCurrentCampaign(bool saveToCloud);
    // The same while a level is played: without a word, a copy elsewhere or a wait.
    bool SaveMeanwhile();
    void NoteHeard(const std::string& words);  // by their key: nobody says them again in this campaign
    // Makes a save the current one; SceneSwitcher::ContinueCampaign opens its scene, too. Tells the player of a save
    // that can't be read, answers false and changes nothing.
    bool LoadCampaign(const std::string& saveName);
    // The recording to go on with, if a level was left. One that can't be gone on with is set aside, and the player
    // told.
    std::shared_ptr<ReplayData> TakeUpLevel();
    // The level that was left can't be gone on with. A copy of the save stays, under the ending "corrupted".
    void SetLevelProgressAside();
    // One that was begun but not ended is to be given again.
    void TakeBackBonusIsland();
    // The finished level of any online campaign, which waits for its server: client/app/WaitingResults.hpp.
    std::optional<LevelProgressData> FindFinishedLevel(int campaignGameID) const;
    void DropFinishedLevel(int campaignGameID, int occasion);

    // --- Handed between level and town
    bool GiftedBonusIsland = false;  // the next level is that island
    // Since the campaign began or the town took them.
    std::vector<Gushmere::Campaign::TenantUpgradesEventArgs> CachedRivalBoughtUpgradeEvents;

private:
    static Gushmere::Campaign::CampaignData Create(const Gushmere::Campaign::CampaignPtr& definition, uint64_t seed,
                                                   const std::string& tenant, const std::string& overrides,
                                                   const DrillfestCampaignValues* drillfest);
    void SubscribeCampaignData();

    Base::Subscription rivalsBuying;
};

}  // namespace Gushmere::Client
