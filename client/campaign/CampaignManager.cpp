#include "client/campaign/CampaignManager.hpp"

#include <algorithm>
#include <filesystem>
#include <stdexcept>
#include <utility>

#include "base/Files.hpp"
#include "base/Log.hpp"
#include "client/campaign/GameSaveAnim.hpp"
#include "client/foundation/content/Rules.hpp"
#include "client/foundation/helpers/Settings.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/online/MultiplayerManager.hpp"
#include "client/publisher/RichPresence.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "core/campaign/CampaignDefinition.hpp"
#include "core/campaign/CampaignRecords.hpp"
#include "core/level/Level.hpp"
#include "core/records/JsonFields.hpp"

namespace Gushmere::Client {

using Definition = Gushmere::Campaign::Campaign;
using Gushmere::Campaign::CampaignPtr;

namespace {

// What a developer's tools wrote in place of a rule text.
std::optional<std::string> GetOverride(const std::string& name) {
    const std::filesystem::path file = std::filesystem::path("config_overrides") / (name + ".json");
    if (!std::filesystem::exists(file)) return std::nullopt;
    return Base::ReadText(file);
}

template <class List>
void Override(List& list, const std::string& name) {
    const auto text = GetOverride(name);
    if (!text) return;
    List read;
    JsonFields::Reader(false).Read(nlohmann::json::parse(*text), read);
    list = std::move(read);
}

// The definition as one campaign plays it.
CampaignPtr MakeOwn(const Definition& shared, const std::string& tenant) {
    auto own = std::make_shared<Definition>(shared);
    Override(own->Upgrades, "ai_upgrade_config_" + own->Name);
    Override(own->AIUpgradeProfiles, "ai_profile_config_" + own->Name);
    Gushmere::Campaign::LoadCampaignRules(*own, [](const std::string& path) {
        constexpr std::string_view rivals = "Configs/ai/aiconfig_";
        if (path.starts_with(rivals)) {
            if (const auto text = GetOverride("ai_level_config_" + path.substr(rivals.size()))) return *text;
        }
        return GetRuleText(path);
    });
    Gushmere::Campaign::ApplyCharacter(*own, tenant);
    return own;
}

}  // namespace

CampaignManager::CampaignManager() {
    std::vector<std::string> names;
    for (const auto& file :
         std::filesystem::directory_iterator(GetRunningApp().Resources.GetDataFolder() / "rules/Configs/campaign")) {
        if (file.path().extension() == ".json") names.push_back(file.path().stem());
    }
    std::ranges::sort(names);
    for (const std::string& name : names) {
        try {
            Campaigns.push_back(
                std::make_shared<const Definition>(Gushmere::Campaign::LoadCampaign(name, GetRuleText)));
        } catch (const std::exception& error) {
            Base::Log("CampaignManager")
                .Error("Could not deserialize campaign config from resources, resource name {}: {}", name,
                       error.what());
        }
    }
    SavefileHelper::Instance()->FindCampaign = [this](std::string_view name) { return FindCampaign(name); };
}

CampaignPtr CampaignManager::FindCampaign(std::string_view name) const {
    for (const CampaignPtr& campaign : Campaigns) {
        if (campaign->Name == name) return campaign;
    }
    return nullptr;
}

Gushmere::Campaign::CampaignData* CampaignManager::CampaignData() {
    return CampaignSave && CampaignSave->CampaignData ? &*CampaignSave->CampaignData : nullptr;
}

const Definition* CampaignManager::Campaign() const {
    return CampaignSave && CampaignSave->CampaignData ? CampaignSave->CampaignData->Campaign.get() : nullptr;
}

bool CampaignManager::SkipTutorials() const {
    return (CampaignSave && CampaignSave->TutorialData.SkipTutorials) || !GetBool("Settings.ShowTutorials", true);
}

Gushmere::Campaign::CampaignData CampaignManager::CreateCampaign(const CampaignPtr& definition, uint64_t seed,
                                                                 const std::string& tenant) {
    if (!tenant.empty() && !definition->FindTenant(tenant)) {
        throw std::invalid_argument("campaign '" + definition->Name + "' has no tenant '" + tenant + "'");
    }
    auto data = Gushmere::Campaign::CampaignData::GenerateCampaignData(MakeOwn(*definition, tenant), seed);
    if (!tenant.empty() && data.Tenants.size() > 1) data.ChooseCharacter(tenant);
    return data;
}

void CampaignManager::StartCampaign(const CampaignPtr& definition, uint64_t seed, const std::string& tenant) {
    Client::CampaignSave begun;
    begun.CampaignData = CreateCampaign(definition, seed, tenant);
    CampaignSave = std::move(begun);
    MultiplayerGameID = -1;
    SubscribeCampaignData();
    Base::Log("CampaignManager").Info("Starting campaign: '{}'", definition->Name);
    TutorialData& tutorials = CampaignSave->TutorialData;
    tutorials.IsInitialTutorial = tutorials.BeginnerTutorialEnabled =
        GetBool("Settings.ShowTutorials", true) && IsClassic() && !IsExpert();
    GiftedBonusIsland = PlayedBonusIsland = false;
}

bool CampaignManager::IsBeginnerLevel() const {
    return IsClassic() && CampaignSave->TutorialData.BeginnerTutorialEnabled &&
           CampaignSave->CampaignData->Occasion == 1;
}

LevelGenConfig CampaignManager::GetLevelGenConfig() const {
    LevelGenConfig config = Campaign()->GenConfig;
    if (IsBeginnerLevel()) config.CompanyAmount = 1;
    return config;
}

void CampaignManager::CreateEmptyMultiplayerCampaign(const CampaignPtr& definition) {
    CampaignSave.value().CampaignData.emplace(definition);
}

bool CampaignManager::SaveCurrentCampaign(bool saveToCloud) {
    if (!CampaignSave) return false;
    const bool isOnline = MultiplayerGameID != -1;
    SavefileHelper& saves = *SavefileHelper::Instance();
    const bool isSaved =
        isOnline ? saves.SaveMultiplayerCampaign(*CampaignSave, MultiplayerGameID, false) : SaveOwnCampaign();
    if (!isSaved || saveToCloud || isOnline) {
        const bool hasCloud = isSaved && saves.WriteCloud;
        GameSaveAnim::ShowSaveAnim(isSaved, hasCloud ? saves.WriteCloud() : Engine::Promise<>::Resolved());
    }
    return isSaved;
}

bool CampaignManager::SaveMeanwhile() {
    if (!CampaignSave) return false;
    SavefileHelper& saves = *SavefileHelper::Instance();
    if (MultiplayerGameID != -1) {
        return saves.SaveMultiplayerCampaign(*CampaignSave, MultiplayerGameID, false, SaveTime::Soon);
    }
    return !CurrentSaveName.empty() && saves.SaveCampaign(*CampaignSave, CurrentSaveName, SaveTime::Soon);
}

bool CampaignManager::SaveOwnCampaign() {
    if (CurrentSaveName.empty()) {
        Base::Log("CampaignManager").Warn("Trying to save while savename is null. Campaign not saved.");
        return false;
    }
    SavefileHelper& saves = *SavefileHelper::Instance();
    const auto* data = CampaignData();
    if (DrillfestChallenge && data && data->PlayerWon()) {
        saves.DrillfestScores().BookCampaignScore(Campaign()->Name, *DrillfestChallenge, data->ActivePlayer().Money());
        saves.SaveScores();
    }
    return saves.SaveCampaign(*CampaignSave, CurrentSaveName);
}

bool CampaignManager::LoadCampaign(const std::string& saveName) {
    SavefileHelper& saves = *SavefileHelper::Instance();
    if (!saves.CampaignSaveExists(saveName)) {
        GlobalPopup::Display(Localization::GetString("campaign_cannot_load"));
        return false;
    }
    auto loaded = saves.LoadCampaign(saveName);
    if (!loaded) return false;  // and the player knows
    auto& data = *loaded->CampaignData;
    Gushmere::Campaign::BindDefinition(data, MakeOwn(*data.Campaign, data.ActivePlayer().Name));
    CampaignSave = std::move(loaded);
    CurrentSaveName = saveName;
    MultiplayerGameID = -1;
    GiftedBonusIsland = PlayedBonusIsland = false;
    SubscribeCampaignData();

    auto& presence = Social::RichPresence::GetProvider();
    presence.SetCampaignParameter(Social::RichPresence::CampaignNameToParam(Campaign()->Name));
    presence.SetYearParameter(CampaignData()->Occasion + 1900);
    presence.SetSharesParameter(CampaignData()->ActivePlayer().Stocks);
    return true;
}

std::shared_ptr<ReplayData> CampaignManager::TakeUpLevel() {
    const auto& progress = CampaignSave->LevelProgressData;
    if (!progress) return nullptr;
    auto& data = *CampaignData();
    if (progress->IsBonusIsland) data.IsPlayingBonusIsland = data.BonusIslandPlayed = true;
    if (progress->Commands.empty()) {
        TakeBackBonusIsland();
        return nullptr;
    }
    try {
        if (progress->ReplayVersion != Level::LATEST_REPLAY_VERSION) {
            throw std::runtime_error("The level was played by other rules.");
        }
        auto recording = std::make_shared<ReplayData>(
            progress->ToSingleGameReplayData(progress->IsDeepMode ? data.CreateDeepModeLevelConfig(data.ActivePlayer())
                                                                  : data.CreateLevelConfig(data.ActivePlayer())));
        if (!progress->IsDeepMode) recording->GenConfig = GetLevelGenConfig();
        return recording;
    } catch (const std::exception& error) {
        Base::Log("CampaignManager").Error("The level that was left can't be gone on with: {}", error.what());
        SetLevelProgressAside();
        GlobalPopup::Display(Localization::GetString("progress_load_error_body"));
        return nullptr;
    }
}

void CampaignManager::SetLevelProgressAside() {
    if (MultiplayerGameID == -1) SavefileHelper::Instance()->KeepCopyOfCampaign(CurrentSaveName);
    TakeBackBonusIsland();
    CampaignSave->LevelProgressData.reset();
    SaveCurrentCampaign(false);
}

void CampaignManager::TakeBackBonusIsland() {
    auto* data = CampaignData();
    if (data && std::exchange(data->IsPlayingBonusIsland, false)) data->BonusIslandPlayed = false;
}

void CampaignManager::DropAcceptedLevel(int campaignGameID, int occasion) {
    const auto drop = [&](Client::CampaignSave& save) {
        auto& level = save.LevelProgressData;
        const bool isIt = level && level->IsFinishedLevel && level->Occasion == occasion;
        if (isIt) level.reset();
        return isIt;
    };
    SavefileHelper& saves = *SavefileHelper::Instance();
    if (campaignGameID == MultiplayerGameID) {
        if (drop(*CampaignSave)) SaveCurrentCampaign(true);
    } else if (saves.MultiplayerSaveExists(campaignGameID)) {
        auto save = saves.LoadMultiplayerCampaign(campaignGameID);
        if (drop(save)) saves.SaveMultiplayerCampaign(save, campaignGameID, true);
    }
}

void CampaignManager::SubscribeCampaignData() {
    rivalsBuying = CampaignData()->RivalBoughtUpgrades.Subscribe(
        [this](auto&, const auto& bought) { CachedRivalBoughtUpgradeEvents.push_back(bought); });
    CachedRivalBoughtUpgradeEvents.clear();
}

}  // namespace Gushmere::Client
