/*
 * Hands out a store for the campaign that is open at the moment of the call, either one of the
 * player's own or an online one. Now picks the kind and puts the name and definition, or the
 * game's id, into it, so the store still means the same campaign after another has been opened.
 * Both kinds leave the writing to SavefileHelper, and IsPlayed tells whether the open campaign is
 * still the one that the store was made for.
 */
#include "client/campaign/CampaignStore.hpp"

#include <string>
#include <utility>

#include "base/Log.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/saves/SavefileHelper.hpp"

namespace Gushmere::Client {
namespace {

class OwnCampaign : public CampaignStore {
public:
    OwnCampaign(std::string name, Campaign::CampaignPtr definition)
        : name(std::move(name)), definition(std::move(definition)) {}

    // A store made without campaign data has a null definition and never counts as played, even
    // while no campaign is open and both pointers are null.
    bool IsPlayed() const override { return definition && CampaignManager::Instance()->Campaign() == definition.get(); }
    bool Save(CampaignSave& save, SaveTime time) const override {
        if (name.empty()) {
            if (time == SaveTime::Now) {
                Base::Log("CampaignManager").Warn("Trying to save while savename is null. Campaign not saved.");
            }
            return false;
        }
        // Only a save with SaveTime::Now records a score. The file itself is then requested with
        // SaveTime::Soon, whichever time the caller gave.
        if (time == SaveTime::Now) RecordScore(save);
        return SavefileHelper::Instance()->SaveCampaign(save, name, SaveTime::Soon);
    }
    void KeepCopy() const override { SavefileHelper::Instance()->CopyCampaignAsCorrupted(name); }
    bool IsFile(std::string_view saveName) const override { return saveName == name; }
    bool IsCopiedImmediately() const override { return false; }

private:
    // Records a score when a Drillfest campaign has been won.
    static void RecordScore(const CampaignSave& save) {
        const auto& data = save.CampaignData;
        if (!save.DrillfestChallenge || !data || !data->PlayerWon()) return;
        SavefileHelper& saves = *SavefileHelper::Instance();
        saves.DrillfestScores().RecordCampaignScore(data->Campaign->Name, *save.DrillfestChallenge,
                                                    data->ActivePlayer().Money());
        saves.SaveScores(SaveTime::Soon);
    }

    std::string name;
    Campaign::CampaignPtr definition;  // identifies the campaign: each one has its own copy of the definition
};

class OnlineCampaign : public CampaignStore {
public:
    explicit OnlineCampaign(int game) : game(game) {}

    bool IsPlayed() const override {
        CampaignManager& campaigns = *CampaignManager::Instance();
        return campaigns.CampaignData() && campaigns.MultiplayerGameID == game;
    }
    bool Save(CampaignSave& save, SaveTime) const override {
        // The year reached is copied into the multiplayer part first, so that both parts of the
        // written save agree.
        if (save.MultiplayerData && save.CampaignData)
            save.MultiplayerData->PlayerOccasion = save.CampaignData->Occasion;
        return SavefileHelper::Instance()->SaveMultiplayerCampaign(save, game, false, SaveTime::Soon);
    }
    void KeepCopy() const override {}  // no copy is needed, because the server can send the land again
    bool IsFile(std::string_view saveName) const override { return saveName == GetOnlineName(game); }
    bool IsCopiedImmediately() const override { return true; }

private:
    int game;
};

}  // namespace

std::unique_ptr<const CampaignStore> CampaignStore::Now() {
    CampaignManager& campaigns = *CampaignManager::Instance();
    if (campaigns.IsOnline()) return std::make_unique<OnlineCampaign>(campaigns.MultiplayerGameID);
    const auto* data = campaigns.CampaignData();
    return std::make_unique<OwnCampaign>(campaigns.CurrentSaveName, data ? data->Campaign : nullptr);
}

}  // namespace Gushmere::Client
