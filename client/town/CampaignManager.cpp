#include "client/town/CampaignManager.hpp"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <stdexcept>

#include "base/Log.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/foundation/content/AreaDefinition.hpp"
#include "client/foundation/helpers/Settings.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "core/campaign/CampaignDefinition.hpp"
#include "core/level/JsonFields.hpp"

namespace Gushmere::Client {

using Definition = Gushmere::Campaign::Campaign;
using Gushmere::Campaign::CampaignPtr;

namespace {

spdlog::logger& Log() {
    static const auto log = Base::GetLog("CampaignManager");
    return *log;
}

// What a developer's tools wrote in place of a rule text.
std::optional<std::string> GetOverride(const std::string& name) {
    std::ifstream file(std::filesystem::path("config_overrides") / (name + ".json"), std::ios::binary);
    if (!file) return std::nullopt;
    return std::string(std::istreambuf_iterator<char>(file), {});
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
            Log().error("Could not deserialize campaign config from resources, resource name {}: {}", name,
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

bool CampaignManager::NameHolds(std::string_view part) const {
    return Campaign() && Campaign()->Name.find(part) != std::string::npos;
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
    SubscribeCampaignData();
    Log().info("Starting campaign: '{}'", definition->Name);
    TutorialData& tutorials = CampaignSave->TutorialData;
    tutorials.IsInitialTutorial = tutorials.BeginnerTutorialEnabled = GetBool("Settings.ShowTutorials", true) &&
                                                                      IsClassic() && !IsExpert() &&
                                                                      !SceneSwitcher::Instance()->IsMultiplayer;
    GiftedBonusIsland = false;
}

void CampaignManager::CreateEmptyMultiplayerCampaign(const CampaignPtr& definition) {
    CampaignSave.value().CampaignData.emplace(definition);
}

bool CampaignManager::SaveCurrentCampaign(bool saveToCloud) {
    if (!CampaignSave) return false;
    SavefileHelper& saves = *SavefileHelper::Instance();
    if (SceneSwitcher::Instance()->IsMultiplayer) {
        return saves.SaveMultiplayerCampaign(*CampaignSave, MultiplayerGameID, true);
    }
    if (CurrentSaveName.empty()) {
        Log().warn("Trying to save while savename is null. Campaign not saved.");
        return false;
    }
    const auto* data = CampaignData();
    if (DrillfestChallenge && data && data->PlayerWon()) {
        saves.DrillfestScores().BookCampaignScore(Campaign()->Name, *DrillfestChallenge, data->ActivePlayer().Money());
        saves.SaveScores();
    }
    const bool isSaved = saves.SaveCampaign(*CampaignSave, CurrentSaveName);
    if (saveToCloud && saves.WriteCloud) saves.WriteCloud();
    return isSaved;
}

void CampaignManager::SubscribeCampaignData() {
    rivalsBuying = CampaignData()->RivalBoughtUpgrades.Subscribe(
        [this](auto&, const auto& bought) { CachedRivalBoughtUpgradeEvents.push_back(bought); });
    CachedRivalBoughtUpgradeEvents.clear();
}

}  // namespace Gushmere::Client
