#pragma once
#include <cstdint>
#include <functional>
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

// Creates, loads and saves the current campaign. The town, the report and the levels access the campaign through this
// class.
//
//   CampaignManager& campaigns = *CampaignManager::Instance();
//   if (auto* data = campaigns.CampaignData()) data->BuyDynamite(data->ActivePlayer());
//   campaigns.SaveCurrentCampaign(true);
class CampaignManager : public Singleton<CampaignManager> {
public:
    static constexpr const char *GUSHMERE = "gushmere", *GUSHMERE_EXPERT = "gushmere_expert", *EMBER_RUSH = "vantrel",
                                *EMBER_RUSH_EXPERT = "vantrel_expert";

    CampaignManager();

    // --- The original definitions. They are never modified: changes by characters and developers only apply to a
    // campaign's own copy. FindCampaign returns null if there is no definition with this name.
    std::vector<Gushmere::Campaign::CampaignPtr> Campaigns;
    Gushmere::Campaign::CampaignPtr FindCampaign(std::string_view name) const;
    // Returns the definition with which a saved campaign began, even if the original has changed since. Saves of
    // versions 1 and 2 contain only its name. Throws if the definition can't be read.
    Gushmere::Campaign::CampaignPtr FindDefinition(const Client::CampaignSave& save) const;

    // Reads a campaign's save without opening it, and connects it with its rules if they can be read.
    std::optional<Client::CampaignSave> PeekCampaign(const std::string& saveName) const;

    // --- The current campaign; null if there is none
    std::optional<Client::CampaignSave> CampaignSave;
    Gushmere::Campaign::CampaignData* CampaignData();
    const Gushmere::Campaign::Campaign* Campaign() const;
    bool CampaignInitialized() const { return Campaign() != nullptr; }
    std::string CurrentSaveName;  // the name of the campaign's file; empty if it has none
    int MultiplayerGameID = -1;   // the id of an online campaign; -1 for single-player campaigns
    bool IsOnline() const { return MultiplayerGameID != -1; }
    std::string GetSaveName() const;  // the name of the current campaign's save, also if it is online
    // Returns a function that checks whether the current campaign is still open.
    std::function<bool()> MakeOpenCheck();
    // Returns whether the current campaign is the expert version. False if there is no campaign.
    bool IsExpert() const { return Campaign() && Campaign()->IsExpert; }
    // Returns the limits of the current Drillfest campaign, or null for other campaigns.
    const DrillfestCampaignValues* DrillfestChallenge() const;
    // Returns whether the next level is the guided first one.
    bool IsInitialTutorial() const;
    bool SkipTutorials() const;
    // Returns whether the next level is one for beginners, which has only one buyer.
    bool IsBeginnerLevel() const;
    // Returns whether the player can't return land yet, because the tutorial about it hasn't taken place.
    bool IsLeaseReturnLocked() const;
    static constexpr int YearsOfLearning = 4;
    LevelConfig GetLevelConfig() const;
    static void HelpDowsers(LevelConfig& rules);  // lets dowsers search quickly, for beginners
    LevelGenConfig GetLevelGenConfig() const;

    // --- Creating, saving and loading
    // Starts a new campaign. Set CurrentSaveName afterwards, because a failed start keeps the current one. Throws and
    // keeps the current campaign if the new one doesn't have this character. An empty name selects the first character.
    // Drillfest campaigns have no tutorials.
    void StartCampaign(const Gushmere::Campaign::CampaignPtr& definition, uint64_t seed, const std::string& tenant,
                       const DrillfestCampaignValues* drillfest = nullptr);
    // Creates a campaign without a save, for simulations.
    static Gushmere::Campaign::CampaignData CreateCampaign(const Gushmere::Campaign::CampaignPtr& definition,
                                                           uint64_t seed, const std::string& tenant);
    // Returns a copy of the definition with the changes by the character, the Drillfest and developers (see
    // RivalOverrides.hpp).
    static Gushmere::Campaign::CampaignPtr PrepareRules(const Gushmere::Campaign::CampaignPtr& definition,
                                                        const std::string& tenant, const std::string& overrides,
                                                        const DrillfestCampaignValues* drillfest = nullptr);
    // Creates an empty campaign, which is then filled with data from its server.
    void CreateEmptyMultiplayerCampaign(const Gushmere::Campaign::CampaignPtr& definition);
    // Saves the current campaign and shows a message. Returns false if it can't be saved. An online campaign is always
    // copied to the server, so that the player can switch to another device at any time.
    bool SaveCurrentCampaign(bool saveToCloud);
    // Saves the game during a level, without showing messages or sending a copy to the server.
    bool SaveDuringLevel();
    // Records the key of a text that the player has heard, so that it isn't repeated in this campaign. Doesn't save.
    void RecordHeardText(std::string_view words);
    // Loads a campaign; to open its scene as well, use SceneSwitcher::ContinueCampaign. If the save can't be read,
    // shows a message, returns false and keeps the current campaign.
    bool LoadCampaign(const std::string& saveName);
    void CloseCampaign();  // closes the save, so that another device's version can replace it
    // Returns the recording of an unfinished level. If the level can't be continued, archives it and shows a message.
    std::shared_ptr<ReplayData> ResumeLevel();
    // Removes an unfinished level that can't be continued. A copy of the save is kept with the ending "corrupted".
    void ArchiveLevelProgress();
    // Makes the bonus island available again if it was begun but not finished.
    void ReopenBonusIsland();
    // Returns the finished level of an online campaign if its result hasn't reached the server yet: see
    // client/app/WaitingResults.hpp.
    std::optional<LevelProgressData> FindFinishedLevel(int campaignGameID) const;
    void DropFinishedLevel(int campaignGameID, int occasion);

    // --- Data passed between level and town
    bool GiftedBonusIsland = false;  // the next level is the bonus island
    // Upgrades that rivals have bought since the town last showed them.
    std::vector<Gushmere::Campaign::TenantUpgradesEventArgs> CachedRivalBoughtUpgradeEvents;

private:
    static Gushmere::Campaign::CampaignData Create(const Gushmere::Campaign::CampaignPtr& definition, uint64_t seed,
                                                   const std::string& tenant, const std::string& overrides,
                                                   const DrillfestCampaignValues* drillfest);
    void SubscribeCampaignData();

    Base::Subscription rivalsBuying;
};

}  // namespace Gushmere::Client
