/*
 * Fills and opens the panel before a new challenge or online game, and closes it when the player
 * begins. Start picks one of two variants, which both end in Show. That takes a hold on time, sets
 * the texts, chooses between the leave and the back button and has the contents listed. The hold
 * stays in `pause` until StartLevel empties it. SetupLevelContents resets the row length that
 * AddContent then counts up, item by item.
 */
#include "client/hud/menus/LevelIntro.hpp"

#include <algorithm>

#include "base/Log.hpp"
#include "client/app/GameKind.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/foundation/content/ResourceAmounts.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/widgets/ButtonTip.hpp"
#include "client/online/MultiplayerManager.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/ui/Stack.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(LevelIntro);

void LevelIntro::Created() {
    Listen(startButton->Clicked, &LevelIntro::StartLevel);
    Listen(LeaveGameButton->Clicked, &LevelIntro::LeaveGame);
    for (const auto& button : {backButton, close}) Listen(button->Clicked, &LevelIntro::GoBack);
}

void LevelIntro::Start() {
    const GameKind& kind = GameKind::Now();
    // A recording, or a level continued after tick 0, isn't new and goes straight to hiding the
    // panel. A new level of another kind is hidden too, but plays the start sound here, because it
    // doesn't pass through StartLevel.
    const bool isNew = !GetLevel().IsReplay && GetLevel().Data().CurrentTick == 0;
    if (isNew && kind.IsMpSingleGame()) return ShowMpSingleGame();
    if (isNew && kind.IsChallenge()) return ShowChallenge();
    if (isNew) PlaySound("level/start");
    GetNode().SetActive(false);
}

// Describes an online game. In public games, the land's content is a secret. In private games the players have chosen
// it.
void LevelIntro::ShowMpSingleGame() {
    const bool isPrivate = GameKind::Now().Match.QueueType == Multiplayer::Models::QueueType::Private;
    Show("single_game", "single_game_intro_subtitle", true, isPrivate);
}

void LevelIntro::ShowChallenge() {
    const bool isDeep = GetLevel().IsDeepMode();
    Show("ingame_weekly_title", isDeep ? "ingame_weekly_desc_deepmode" : "ingame_weekly_desc", false, false);
}

void LevelIntro::Show(const char* title, const char* subtitle, bool canLeave, bool showsAmounts) {
    // Time stands still for as long as `pause` keeps this hold.
    pause = TimeManager::Of(GetScene()).Hold();
    GetNode().SetActive(true);
    TitleText->Text = Localization::GetString(title);
    SubTitleText->Text = Localization::GetString(subtitle);
    LeaveGameButton->GetNode().SetActive(canLeave);
    // The two buttons exclude each other: an online game shows the one that leaves, a challenge
    // the one that goes back.
    backButton->GetNode().SetActive(!canLeave);
    SetupLevelContents(showsAmounts);
}

// Leaves the game after a question, so that the other players needn't wait.
void LevelIntro::LeaveGame() {
    const auto leave = [] {
        // The menu loads right after the request is sent, without waiting for the answer. The
        // error handler therefore has no owner, and a failure ends as a warning in the log.
        MultiplayerManager::Instance()
            ->Ask(Endpoints::LeaveSingleGame, {{"match", std::to_string(GameKind::Now().Match.ID)}})
            .Catch(Engine::NoOwner, [](const std::exception& error) {
                Base::Log("LevelIntro").Warn("The server doesn't know that the game was left: {}", error.what());
            });
        SceneSwitcher::Instance()->LoadMenu(MenuState::MULTIPLAYER);
    };
    GlobalPopup::Ask(GlobalPopupConfig::Question(Localization::GetString("multiplayer_leave_game_confirmation"),
                                                 "multiplayer_leave_game_yes", "multiplayer_leave_game_no"),
                     {this, leave});
}

// Returns to the menu. The level hasn't begun, so it stays available.
void LevelIntro::GoBack() { SceneSwitcher::Instance()->BackToMenu(); }

void LevelIntro::StartLevel() {
    PlaySound("level/start");
    // Replacing the hold with an empty one lets time run again.
    pause = {};
    GetNode().SetActive(false);
}

// `kind` is the stem of several names: "rock" shows the sprite "hud/rock" and uses the texts
// "intro_rock" and "intro_rock_tip". A new kind needs all three.
void LevelIntro::AddContent(const std::string& kind, const std::string& amount) {
    Node& node = contents->AddTemplate("hud/intro_content");
    node.Find<Image>("picture")->ShowSprite("hud/" + kind);
    node.Find<Label>("name")->Text = Localization::GetString("intro_" + kind);
    node.Find<Label>("amount")->Text = amount;
    node.Require<ButtonTip>().localizationTag = "intro_" + kind + "_tip";
    // Uses one centred row for few items and two rows for many.
    auto& grid = contents->Require<Stack>();
    // The row length grows with the items up to 6. The third item makes it 3 and the width 528;
    // the seventh leaves it at 6 and the width at 1056.
    grid.PerLine = std::min(grid.PerLine + 1, 6);
    contents->SetSize({static_cast<float>(grid.PerLine) * 176, contents->GetSize().Y});
}

void LevelIntro::SetupLevelContents(bool showsAmounts) {
    while (contents->ChildCount() > 0) contents->GetChild(0).Destroy();
    // Without this reset, a second call would count on from the previous list's row length.
    contents->Require<Stack>().PerLine = 0;
    AreaImage->ShowSprite("area/" + GetLevelScript().GetBackgroundName());
    // Deep levels, and levels without generator input, get a fixed list without amounts. The
    // return also keeps them from the dereference below.
    if (GetLevel().IsDeepMode() || !GetLevel().Data().SourceLevelGenInput) {
        for (const char* find : {"rock", "hard_rock", "water", "water_drill"}) AddContent(find);
        return;
    }
    const LevelGenInput& land = *GetLevel().Data().SourceLevelGenInput;
    const LevelConfig& rules = GetLevel().Config();
    // Stays null if the amounts are secret, and `supply` then leaves the amount text empty.
    const AreaDefinition* area = nullptr;
    if (showsAmounts) {
        const auto& areas = GetContent<AreaDefinitions>("areas").areas;
        area = FindIn(areas, &AreaDefinition::provinceName, land.Province);
    }
    // `range` selects the area's range for this resource, against which the amount is graded. A
    // grade of 2 would show the text "resource_amount_2". Resources with an amount of zero or less
    // aren't listed.
    const auto supply = [&](const char* kind, int amount, MinMaxIntValue AreaDefinition::*range) {
        if (amount <= 0) return;
        const std::string index = area ? std::to_string(GetResourceLevel(amount, area->*range)) : "";
        AddContent(kind, area ? Localization::GetString("resource_amount_" + index) : "");
    };
    supply("oil", land.OilSupply, &AreaDefinition::oilSupplyValue);
    supply("gas", land.GasSupply, &AreaDefinition::gasSupplyValue);
    supply("rock", land.RockAmount, &AreaDefinition::rockSupplyValue);
    supply("lava", land.LavaAmount, &AreaDefinition::magmaSupplyValue);
    supply("hard_rock", land.HardRockAmount, &AreaDefinition::hardRockSupplyValue);
    supply("water", land.WaterSupply, &AreaDefinition::waterSupplyValue);
    // From here on the level's rules decide, not the land, so these items have no amount.
    if (rules.ThermalGasGrowth > Fix32::Zero()) AddContent("thermal");
    if (rules.DrillWaterConsumption > Fix32::Zero()) AddContent("water_drill");
    if (rules.SiloConversionPrice > Fix32::Zero()) AddContent("refinery");
    if (rules.HeatConversionAmount > Fix32::Zero()) AddContent("heat_conversion");
    if (rules.HeatGasGrowth > Fix32::Zero()) AddContent("heat_growth");
}

}  // namespace Gushmere::Client
