#include "client/menus/single/SingleGameMenuConfig.hpp"

#include <vector>

#include "base/Chance.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/running/DeveloperMode.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/menus/hub/ResourceSliders.hpp"
#include "client/menus/single/StartLevelLoadoutMenu.hpp"
#include "client/publisher/AnalyticsFactory.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "engine/app/Clipboard.hpp"
#include "engine/render/Image.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/ui/Slider.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(SingleGameMenuConfig);

static bool IsOpen(const AreaDefinition& area) { return area.IsAvailable(SavefileHelper::Instance()->Progress()); }

std::string DescribeLock(const AreaDefinition& area) {
    const char* key = area.isBonusIsland    ? "land_locked_island"
                      : area.isVantrel      ? "land_locked_vantrel"
                      : area.isNetherVaults ? "land_locked_underground"
                                            : "land_locked";
    return Localization::GetString(key, {"land", Localization::GetString("province_name_" + area.provinceName)});
}

void SingleGameMenuConfig::Created() {
    level.IsSinglePlayer = true;
    Listen(seedInput->Changed, [this](auto&, const std::string& typed) {
        level.SetSeed(typed);
        ShowAll();
    });
    Listen(seedRandomizeButton->Clicked, [this] {
        ChooseAnyLand();
        RandomizeSeed();
        ShowAll();
    });
    Listen(helpButton->Clicked, [] { GlobalPopup::Display(Localization::GetString("help_seed")); });
    Listen(seedShareButton->Clicked, &SingleGameMenuConfig::ShareSeedText);
    Listen(startGameButton->Clicked, &SingleGameMenuConfig::LoadLevel);
    Listen(back->Clicked, [this] { GetNode().SetActive(false); });
}

void SingleGameMenuConfig::Enabled() {
    if (!level.IsSeedValid()) {
        RandomizeSeed();
        level.ChooseGenerousAmounts();
    }
    ShowAll();
}

void SingleGameMenuConfig::ChooseAnyLand() {
    std::vector<size_t> open;
    for (size_t i = 0; i < level.GetLandCount(); ++i) {
        if (IsOpen(AreaDefinitions::Get()[i])) open.push_back(i);
    }
    if (!open.empty()) level.Choose(open[static_cast<size_t>(Base::RandomBelow(static_cast<int>(open.size())))]);
}

void SingleGameMenuConfig::RandomizeSeed() { level.Draw(Base::RandomBelow); }

void SingleGameMenuConfig::ShowAll() {
    const AreaDefinition& area = level.GetArea();
    if (!seedInput->IsEditing() || level.IsSeedValid()) seedInput->Text = level.Seed;
    const bool isOpen = IsOpen(area);
    startGameButton->Interactable = level.IsSeedValid() && isOpen;
    seedShareButton->Interactable = level.IsSeedValid();
    seedCopied->GetNode().SetActive(false);
    province->Text = Localization::GetString("province_name_" + area.provinceName);
    instructionText->Text = !level.IsSeedValid() ? Localization::GetString("private_seed_short")
                            : isOpen             ? ""
                                                 : DescribeLock(area);
    landPanels->Show(level.GetLandCount(), [this](Engine::ListRow& row, size_t i) { ShowLand(row, i); });
    ShowResources();
}

void SingleGameMenuConfig::ShowLand(Engine::ListRow& row, size_t index) {
    const AreaDefinition& area = AreaDefinitions::Get()[index];
    const bool isOpen = IsOpen(area);
    row.Get<Engine::Image>("picture").ShowSprite("area/" + area.provinceName);
    row.Get<Engine::Label>("name").Text = Localization::GetString("province_name_" + area.provinceName);
    row.Get<Engine::Label>("lock").Text = isOpen ? "" : DescribeLock(area);
    row.GetNode().Find("envelope")->SetActive(!isOpen);
    for (const char* part : {"choose", "picture", "name"}) row.GetNode().Find(part)->SetActive(isOpen);
    row.GetNode().Find("chosen")->SetActive(index == level.Area);
    auto& choose = row.Get<Engine::Button>("choose");
    row.Listen(choose.Clicked, [this, index] {
        level.Choose(index);
        if (!level.IsSeedValid()) RandomizeSeed();
        ShowAll();
    });
}

// Shows the amounts, which the last digits of a complete seed determine.
void SingleGameMenuConfig::ShowResources() {
    sliderMaxImage->SetActive(level.GetArea().isBonusIsland);  // all its amounts are fixed at their maximum
    if (!level.IsSeedValid()) return resources->Show(0, {});
    ShowResourceSliders(*resources, level, [this] {
        seedInput->Text = level.Seed;
        seedCopied->GetNode().SetActive(false);
    });
}

void SingleGameMenuConfig::ShareSeedText() {
    Engine::SetClipboard(Localization::GetString("share_text", {"area", province->Text, "seed", level.Seed}));
    seedCopied->GetNode().SetActive(true);
    AnalyticsFactory::Instance()->CustomEvent("share_seed", "", "");
}

void SingleGameMenuConfig::LoadLevel() {
    const AreaDefinition& area = level.GetArea();
    AnalyticsFactory::Instance()->CustomEvent("start_single_game", "province", area.provinceName);
    const auto campaign = area.GetCampaign();
    if (DeveloperMode::Instance()->IsOn) {
        loadoutRules = area.GetLevelConfig(campaign, area.IsDeepMode);
        GetNode().AddTemplate<StartLevelLoadoutMenu>("menus/single/loadout").Init(level.ToInput(), loadoutRules);
        return;
    }
    SceneSwitcher::Instance()->LoadSingleGame(level.ToInput(), area.GetLevelConfig(campaign, area.IsDeepMode),
                                              area.GetStartingUpgrades(campaign), level.GetTenantInput());
}

}  // namespace Gushmere::Client
