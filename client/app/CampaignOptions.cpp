#include "client/app/CampaignOptions.hpp"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>
#include <ranges>
#include <stdexcept>
#include <utility>

#include "base/Options.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/saves/SavefileHelper.hpp"

namespace Gushmere::Client {

// Returns the name of a campaign's save. The normal and the expert version share one save.
static std::string GetSaveName(const std::string& campaign) {
    for (const CampaignKind& kind : CampaignKinds) {
        if (campaign == kind.GetDefinitionName(true)) return kind.SaveName;
    }
    return campaign;
}

const CampaignKind& GetLastPlayedCampaign() {
    const SavefileHelper& saves = *SavefileHelper::Instance();
    return *std::ranges::max_element(CampaignKinds, {}, [&](const CampaignKind& kind) {
        return std::pair(kind.HasSave(), saves.CampaignSaveDate(kind.SaveName));
    });
}

CampaignOptions ReadCampaignOptions(std::vector<std::string>& words) {
    CampaignOptions read{.Campaign = Base::TakeOption(words, "--campaign").value_or(""),
                         .Character = Base::TakeOption(words, "--character").value_or("")};
    read.StartsNew = std::erase(words, "--anew") > 0;
    return read;
}

void PlayCampaign(const CampaignOptions& options) {
    CampaignManager& campaigns = *CampaignManager::Instance();
    const SavefileHelper& saves = *SavefileHelper::Instance();
    const std::string save =
        options.Campaign.empty() ? GetLastPlayedCampaign().SaveName : GetSaveName(options.Campaign);
    if (options.StartsNew) {
        if (const auto former = saves.PeekCampaign(save)) saves.ArchiveAndAnnounce(save, *former);
    } else if (saves.CampaignSaveExists(save)) {
        const bool asksForExpert = !options.Campaign.empty() && options.Campaign != save;
        const auto kept = asksForExpert ? campaigns.PeekCampaign(save) : std::nullopt;
        if (kept && kept->CampaignData->Campaign->Name != options.Campaign)
            throw std::runtime_error("Your campaign isn't the expert version. Add --anew to begin " + options.Campaign +
                                     " instead.");
        SceneSwitcher::Instance()->ContinueCampaign(save);
        if (campaigns.CampaignInitialized()) return;
        // If the save exists but can't be opened at the moment, it must not be replaced by a new campaign. The player
        // has already seen an error message.
        if (saves.CampaignSaveExists(save)) {
            return SceneSwitcher::Instance()->LoadMenu(MenuState::START);
        }
    }
    const auto definition = campaigns.FindCampaign(options.Campaign.empty() ? save : options.Campaign);
    if (!definition) {
        const auto names = CampaignKinds | std::views::transform(&CampaignKind::SaveName);
        throw std::runtime_error(fmt::format("There is no campaign {}, only {}, each also with _expert.",
                                             options.Campaign, fmt::join(names, ", ")));
    }
    SceneSwitcher::Instance()->BeginCampaign(definition, options.Character, save);
}

}  // namespace Gushmere::Client
