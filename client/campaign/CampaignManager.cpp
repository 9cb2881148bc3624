#include "client/campaign/CampaignManager.hpp"

#include <algorithm>
#include <filesystem>
#include <stdexcept>
#include <utility>

#include "base/Log.hpp"
#include "client/campaign/CampaignKind.hpp"
#include "client/campaign/GameSaveAnim.hpp"
#include "client/campaign/RivalOverrides.hpp"
#include "client/campaign/SupportedCampaigns.hpp"
#include "client/foundation/content/Rules.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/running/Settings.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Years.hpp"
#include "client/online/MultiplayerManager.hpp"
#include "client/publisher/RichPresence.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "core/campaign/CampaignDefinition.hpp"
#include "core/campaign/CampaignRecords.hpp"
#include "core/level/Level.hpp"
#include "engine/resources/Resources.hpp"

namespace Gushmere::Client {

using Definition = Gushmere::Campaign::Campaign;
using Gushmere::Campaign::CampaignPtr;

// Records a score when a Drillfest campaign has been won.
static void RecordScore(const Client::CampaignSave& save) {
    const auto& data = save.CampaignData;
    if (!save.DrillfestChallenge || !data || !data->PlayerWon()) return;
    SavefileHelper& saves = *SavefileHelper::Instance();
    saves.DrillfestScores().RecordCampaignScore(data->Campaign->Name, *save.DrillfestChallenge,
                                                data->ActivePlayer().Money());
    saves.SaveScores();
}

CampaignManager::CampaignManager() {
    std::vector<std::string> names;
    for (const auto& file :
         std::filesystem::directory_iterator(GetRunningApp().Resources.GetDataFolder() / "rules/Configs/campaign")) {
        if (file.path().extension() == ".json") names.push_back(file.path().stem());
    }
    std::ranges::sort(names);
    for (const std::string& name : names) {
        try {
            auto read = std::make_shared<const Definition>(Gushmere::Campaign::LoadCampaign(name, GetRuleText));
            RequireSupportedCampaign(*read);
            Campaigns.push_back(std::move(read));
        } catch (const std::exception& error) {
            Base::Log("CampaignManager")
                .Error("Could not deserialize campaign config from resources, resource name {}: {}", name,
                       error.what());
        }
    }
    SavefileHelper::Instance()->FindRules = [this](const Client::CampaignSave& save) -> CampaignPtr {
        const auto definition = FindDefinition(save);
        if (!definition || save.CampaignData->Tenants.empty()) return definition;
        const auto& limits = save.DrillfestChallenge;
        return PrepareRules(definition, save.CampaignData->ActivePlayer().Name, save.RivalRules,
                            limits ? &*limits : nullptr);
    };
}

CampaignPtr CampaignManager::FindDefinition(const Client::CampaignSave& save) const {
    if (save.Definition.empty()) return FindCampaign(save.CampaignData->ID);
    auto kept = std::make_shared<const Definition>(Gushmere::Campaign::UnpackDefinition(save.Definition));
    RequireSupportedCampaign(*kept);
    return kept;
}

std::optional<Client::CampaignSave> CampaignManager::PeekCampaign(const std::string& saveName) const {
    auto save = SavefileHelper::Instance()->PeekCampaign(saveName);
    if (!save || !save->CampaignData || save->CampaignData->Tenants.empty()) return std::nullopt;
    try {
        save->CampaignData->Campaign = FindDefinition(*save);
    } catch (const std::exception&) {  // damaged saves are reported when the player opens them
    }
    return save;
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
    return (CampaignSave && CampaignSave->TutorialData.SkipTutorials) || !Settings::ShowTutorials.IsOn();
}

// Returns whether the next level is the tutorial on the first land. It is skipped if the player has switched tutorials
// off or already owns land.
bool CampaignManager::IsInitialTutorial() const {
    if (!CampaignSave || !CampaignSave->TutorialData.IsInitialTutorial || SkipTutorials()) return false;
    const auto& data = CampaignSave->CampaignData;
    return !data || (data->Occasion == 1 && !data->ActivePlayer().HasEstate());
}

CampaignPtr CampaignManager::PrepareRules(const CampaignPtr& definition, const std::string& tenant,
                                          const std::string& overrides, const DrillfestCampaignValues* drillfest) {
    auto own = std::make_shared<Definition>(*definition);
    if (drillfest) own->YearsWithoutLoans = drillfest->noLoansPeriod;
    ApplyRivalOverrides(*own, overrides);
    Gushmere::Campaign::ApplyCharacter(*own, tenant);
    return own;
}

Gushmere::Campaign::CampaignData CampaignManager::CreateCampaign(const CampaignPtr& definition, uint64_t seed,
                                                                 const std::string& tenant) {
    return Create(definition, seed, tenant, ReadRivalOverrides(*definition).Text, nullptr);
}

Gushmere::Campaign::CampaignData CampaignManager::Create(const CampaignPtr& definition, uint64_t seed,
                                                         const std::string& tenant, const std::string& overrides,
                                                         const DrillfestCampaignValues* drillfest) {
    if (!tenant.empty() && !definition->FindTenant(tenant)) {
        throw std::invalid_argument("campaign '" + definition->Name + "' has no tenant '" + tenant + "'");
    }
    auto data = Gushmere::Campaign::CampaignData::GenerateCampaignData(
        PrepareRules(definition, tenant, overrides, drillfest), seed);
    if (!tenant.empty() && data.Tenants.size() > 1) data.ChooseCharacter(tenant);
    return data;
}

const DrillfestCampaignValues* CampaignManager::DrillfestChallenge() const {
    return CampaignSave && CampaignSave->DrillfestChallenge ? &*CampaignSave->DrillfestChallenge : nullptr;
}

void CampaignManager::StartCampaign(const CampaignPtr& definition, uint64_t seed, const std::string& tenant,
                                    const DrillfestCampaignValues* drillfest) {
    Client::CampaignSave begun;
    begun.Definition = Gushmere::Campaign::PackDefinition(*definition);
    if (drillfest) begun.DrillfestChallenge = *drillfest;
    // Drillfest campaigns ignore developers' changes to the rules, because their scores are compared.
    if (!drillfest) begun.RivalRules = ReadRivalOverrides(*definition).Text;
    begun.CampaignData = Create(definition, seed, tenant, begun.RivalRules, drillfest);
    CampaignSave = std::move(begun);
    MultiplayerGameID = -1;
    SubscribeCampaignData();
    Base::Log("CampaignManager").Info("Starting campaign: '{}'", definition->Name);
    TutorialData& tutorials = CampaignSave->TutorialData;
    tutorials.IsInitialTutorial = tutorials.BeginnerTutorialEnabled =
        Settings::ShowTutorials.IsOn() && CampaignKind::Now().TeachesBeginners && !IsExpert() && !drillfest;
    GiftedBonusIsland = false;
}

bool CampaignManager::IsBeginnerLevel() const {
    return Campaign() && CampaignSave->TutorialData.BeginnerTutorialEnabled &&
           CampaignSave->CampaignData->Occasion == 1;
}

bool CampaignManager::IsLeaseReturnLocked() const {
    return Campaign() && !SkipTutorials() && CampaignSave->TutorialData.BeginnerTutorialEnabled &&
           CampaignSave->CampaignData->Occasion < YearsOfLearning;
}

LevelConfig CampaignManager::GetLevelConfig() const {
    const auto& data = CampaignSave->CampaignData;
    LevelConfig rules = data->CreateLevelConfig(data->ActivePlayer());
    if (!IsBeginnerLevel() || SkipTutorials()) return rules;
    HelpDowsers(rules);
    // Normally more ground becomes visible over time. In this level time stands still, so everything that dowsers can
    // find must be visible from the start.
    rules.GroundVisibilityStartFactor = Fix32::Min(Fix32(1), rules.DowserMaxSearchDepthFactor + Fix32(0.1));
    rules.RigTimer = Fix32::MaxValue();  // prevents spills while the player is reading
    return rules;
}

void CampaignManager::HelpDowsers(LevelConfig& rules) {
    rules.DowserMinSearchTimes = rules.DowserMaxSearchTimes = Fix32(2);
    rules.DowserSpeed = rules.DowserSpeed * Fix32(1.5);
}

LevelGenConfig CampaignManager::GetLevelGenConfig() const {
    LevelGenConfig config = Campaign()->GenConfig;
    if (IsBeginnerLevel()) config.CompanyAmount = 1;
    return config;
}

void CampaignManager::CreateEmptyMultiplayerCampaign(const CampaignPtr& definition) {
    CampaignSave.value().CampaignData.emplace(definition);
}

std::string CampaignManager::GetSaveName() const {
    return IsOnline() ? GetOnlineName(MultiplayerGameID) : CurrentSaveName;
}

std::function<bool()> CampaignManager::MakeOpenCheck() {
    // Identifies a single-player campaign by its definition, because each one has its own copy.
    return [game = MultiplayerGameID, definition = CampaignData() ? CampaignData()->Campaign : nullptr] {
        CampaignManager& campaigns = *Instance();
        return campaigns.Campaign() && campaigns.MultiplayerGameID == game &&
               (campaigns.IsOnline() || campaigns.Campaign() == definition.get());
    };
}

bool CampaignManager::SaveCurrentCampaign(bool saveToCloud) {
    if (!CampaignSave) return false;
    if (GetSaveName().empty()) {
        Base::Log("CampaignManager").Warn("Trying to save while savename is null. Campaign not saved.");
    } else {
        RecordScore(*CampaignSave);
    }
    const bool isSaved = SaveDuringLevel();
    if (!isSaved || saveToCloud || IsOnline()) {
        const auto& copy = SavefileHelper::Instance()->WriteCloud;
        GameSaveAnim::ShowSaveAnim(isSaved, isSaved && copy ? copy() : Engine::Promise<>::Resolved());
    }
    return isSaved;
}

bool CampaignManager::SaveDuringLevel() {
    if (!CampaignSave) return false;
    SavefileHelper& saves = *SavefileHelper::Instance();
    if (!IsOnline()) return !CurrentSaveName.empty() && saves.SaveCampaign(*CampaignSave, CurrentSaveName);
    if (CampaignSave->MultiplayerData && CampaignData())
        CampaignSave->MultiplayerData->PlayerOccasion = CampaignData()->Occasion;
    return saves.SaveMultiplayerCampaign(*CampaignSave, MultiplayerGameID, false);
}

void CampaignManager::RecordHeardText(std::string_view words) {
    auto& heard = CampaignSave.value().TutorialData.CompletedTutorials;
    if (std::ranges::find(heard, words) == heard.end()) heard.emplace_back(words);
}

bool CampaignManager::LoadCampaign(const std::string& saveName) {
    SavefileHelper& saves = *SavefileHelper::Instance();
    if (!saves.CampaignSaveExists(saveName)) {
        GlobalPopup::Display(Localization::GetString("campaign_cannot_load"));
        return false;
    }
    auto loaded = saves.LoadCampaign(saveName);
    if (!loaded) return false;  // the loading error has already been reported to the player
    CampaignSave = std::move(loaded);
    CurrentSaveName = saveName;
    MultiplayerGameID = -1;
    GiftedBonusIsland = false;
    SubscribeCampaignData();

    auto& presence = Social::RichPresence::GetProvider();
    presence.SetCampaignParameter(Social::RichPresence::CampaignNameToParam(Campaign()->Name));
    presence.SetYearParameter(GetYear(CampaignData()->Occasion));
    presence.SetSharesParameter(CampaignData()->ActivePlayer().Stocks);
    return true;
}

void CampaignManager::CloseCampaign() {
    CampaignSave.reset();
    CurrentSaveName.clear();
    MultiplayerGameID = -1;
}

std::shared_ptr<ReplayData> CampaignManager::ResumeLevel() {
    const auto& progress = CampaignSave->LevelProgressData;
    if (!progress) return nullptr;
    auto& data = *CampaignData();
    if (progress->IsBonusIsland) data.IsPlayingBonusIsland = data.BonusIslandPlayed = true;
    if (progress->Commands.empty()) {
        ReopenBonusIsland();
        return nullptr;
    }
    try {
        if (progress->Origin.empty()) throw std::runtime_error("The level's rules are unknown.");
        return progress->ToRecording();
    } catch (const std::exception& error) {
        Base::Log("CampaignManager").Error("The unfinished level can't be continued: {}", error.what());
        ArchiveLevelProgress();
        GlobalPopup::Display(Localization::GetString("progress_load_error_body"));
        return nullptr;
    }
}

void CampaignManager::ArchiveLevelProgress() {
    // No copy of an online campaign is needed, because the server can send the land again.
    if (!IsOnline()) SavefileHelper::Instance()->CopyCampaignAsCorrupted(CurrentSaveName);
    ReopenBonusIsland();
    CampaignSave->LevelProgressData.reset();
    SaveCurrentCampaign(false);
}

void CampaignManager::ReopenBonusIsland() {
    auto* data = CampaignData();
    if (data && std::exchange(data->IsPlayingBonusIsland, false)) data->BonusIslandPlayed = false;
}

std::optional<LevelProgressData> CampaignManager::FindFinishedLevel(int campaignGameID) const {
    SavefileHelper& saves = *SavefileHelper::Instance();
    const bool isOpen = campaignGameID == MultiplayerGameID && CampaignSave;
    if (!isOpen && !saves.MultiplayerSaveExists(campaignGameID)) return std::nullopt;
    auto level =
        isOpen ? CampaignSave->LevelProgressData : saves.LoadMultiplayerCampaign(campaignGameID).LevelProgressData;
    return level && level->IsFinishedLevel ? std::move(level) : std::nullopt;
}

void CampaignManager::DropFinishedLevel(int campaignGameID, int occasion) {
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
