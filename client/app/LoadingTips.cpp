#include "client/app/LoadingTips.hpp"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>
#include <iterator>
#include <sstream>

#include "client/app/SceneSwitcher.hpp"
#include "client/campaign/CampaignKind.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/online/MultiplayerManager.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "engine/app/App.hpp"

namespace Gushmere::Client {

// Returns the name of the current campaign, or an empty text if there is none. For online campaigns, the name is
// already known while the rules are being loaded.
static std::string GetCampaignName() {
    const CampaignManager& campaigns = *CampaignManager::Instance();
    if (campaigns.Campaign()) return campaigns.Campaign()->Name;
    for (const auto& game : MultiplayerManager::Instance()->LastActiveCampaigns) {
        if (game.ID == campaigns.MultiplayerGameID) return game.DefinitionName;
    }
    return "";
}

// Returns the data of the current campaign, in which buildings open over the years. Returns null in other games.
static const Campaign::CampaignData* GetTown() {
    return GameKind::Now().Type == GameType::Campaign ? CampaignManager::Instance()->CampaignData() : nullptr;
}

// Returns whether the open campaign's town has this building by now. In other games, returns whether a single-player
// campaign is open at all.
static bool HasBuilding(const std::string& name) {
    const auto* data = GetTown();
    if (!data) return !GameKind::Now().NeedsServer() && CampaignManager::Instance()->CampaignData();
    return std::ranges::any_of(data->Campaign->Buildings, [&](const auto& building) {
        return building.Name == name && data->Occasion >= building.Occasion;
    });
}

// Returns whether a tip is about something that isn't available in this campaign yet, or that the player hasn't bought.
static bool IsTooEarly(const Tip& tip) {
    const auto* data = GetTown();
    if (!data) return false;
    return (tip.OfLease && CampaignManager::Instance()->IsLeaseReturnLocked()) ||
           (!tip.UnlockUpgrade.empty() && !data->ActivePlayer().OwnsUpgrade(tip.UnlockUpgrade)) ||
           (!tip.UnlockBuilding.empty() && !HasBuilding(tip.UnlockBuilding));
}

static bool IsSingleLand() {
    const HandOver& next = SceneSwitcher::Instance()->HandOver;
    return !next.Kind.IsCampaign() && (next.LevelGenInput || next.DeepModeLevelGenInput);
}

const Tip* ChooseLoadingTip(Engine::Random& random) {
    std::vector<const Tip*> tips = GetLoadingTips();
    if (tips.empty()) return nullptr;
    constexpr const char* Told = "LoadingTips.Told";
    Engine::Preferences& preferences = GetRunningApp().Preferences;
    std::istringstream stored(preferences.GetString(Told));
    std::vector<std::string> told(std::istream_iterator<std::string>{stored}, {});
    const auto wasTold = [&](const Tip* tip) { return std::ranges::count(told, tip->NameLocalizationKey) > 0; };
    std::erase_if(tips, wasTold);
    if (tips.empty()) {  // all tips were shown: starts again, but not with the latest one
        told.erase(told.begin(), told.end() - 1);
        tips = GetLoadingTips();
        if (tips.size() > 1) std::erase_if(tips, wasTold);
    }
    const auto first = std::ranges::find_if(tips, &Tip::ComesFirst);
    const Tip* tip = first != tips.end() ? *first : random.Choose(tips);
    told.push_back(tip->NameLocalizationKey);
    preferences.SetString(Told, fmt::format("{}", fmt::join(told, " ")));
    return tip;
}

std::vector<const Tip*> GetLoadingTips() {
    const GlobalProgress& progress = SavefileHelper::Instance()->Progress();
    const std::string campaign = GetCampaignName();
    const bool isCampaign = GameKind::Now().IsCampaign();
    std::vector<const Tip*> tips;
    for (const Tip& tip : TipList::Get()) {
        const auto isReached = [&](const CampaignKind& kind) {
            const int area = tip.*kind.TipArea;
            const bool isElsewhere = isCampaign && campaign.find(kind.SaveName) == std::string::npos;
            return area != -1 && area <= progress.*kind.HighestArea && !(tip.*kind.IsExclusiveTip && isElsewhere);
        };
        const bool suits = (tip.UnlockMPArea != -1 && tip.UnlockMPArea <= progress.HighestMPArea) ||
                           std::ranges::any_of(CampaignKinds, isReached) ||
                           std::ranges::find(progress.UnlockedUpgrades, "invention_name_" + tip.UnlockUpgrade) !=
                               progress.UnlockedUpgrades.end() ||
                           (!tip.UnlockBuilding.empty() && HasBuilding(tip.UnlockBuilding));
        if (suits && !IsTooEarly(tip) && !(tip.OfTown && IsSingleLand())) tips.push_back(&tip);
    }
    return tips;
}

}  // namespace Gushmere::Client
