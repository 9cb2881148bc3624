#include <utility>

#include "client/campaign/CampaignManager.hpp"
#include "client/town/cards/TenantCards.hpp"
#include "client/town/street/BuildingPanel.hpp"
#include "client/town/street/Jill.hpp"
#include "client/town/street/MainStreet.hpp"
#include "client/town/street/MainStreetBuilding.hpp"

// Functions that open and close buildings.
namespace Gushmere::Client {

bool MainStreet::Visit(BuildingType type) {
    if (BuildingClicked(type)) return true;
    StreetAttention later = GetAttention();
    if (!std::exchange(later.IsCutsceneRunning, false) || !later.IsOpen(type)) return false;
    awaited = type;
    return true;
}

bool MainStreet::BuildingClicked(BuildingType type, std::function<void()> goOn) {
    if (!MayVisit(type) || (type != BuildingType::NONE && type == activePanel)) return false;
    GetJill()->ClosePanel();
    if (type != BuildingType::NONE && type == announced && activePanel == BuildingType::NONE) {
        guyManager->guyPanel->Nudge();
        return true;
    }
    if (!goOn) goOn = [this, type] { BuildingClicked(type); };
    if (activePanel != BuildingType::NONE && !panel->ConfirmLeaving(std::move(goOn))) return false;
    LeaveBuilding();
    if (EndsSpeech(type)) guyManager->CloseCurrentPanel();  // closing the speech may open a screen
    if (screen) return false;
    if (type != BuildingType::NONE || guyManager->IsPanelOpen()) guyManager->PostponeSpeeches();
    if (type == BuildingType::NONE) return true;
    Meet(type);
    if (FindBuilding(type)) ShowBuilding(type);
    return true;
}

// Returns whether a click on this building also closes the current speech. If the speech needs an answer, only a click
// on the building that it invites to counts.
bool MainStreet::EndsSpeech(BuildingType clicked) const {
    const bool isAccepted = clicked != BuildingType::NONE && clicked == host;
    return guyManager->WasRead() && (!isAnswerNeeded || isAccepted);
}

// Removes the shopkeeper's introduction from the waiting speeches, because the player has now met them.
void MainStreet::Meet(BuildingType type) {
    const auto* building = TownState::Now()->Find(type);
    guyManager->SkipSpeech(
        [&](const GuyDialog& kept) { return kept.IsIntroduction && building && kept.GuyID == building->Guy; });
}

// Closes the building, but keeps speeches that are still waiting.
void MainStreet::LeaveBuilding() {
    if (panel->IsShowing(activePanel)) {
        const std::string introduction = BuildingOffers::Of(activePanel).FindIntroduction(*TownState::Now());
        if (!introduction.empty()) {
            CampaignManager::Instance()->RecordHeardText(introduction);
            CampaignManager::Instance()->SaveDuringLevel();
        }
    }
    activePanel = awaited = BuildingType::NONE;
    panel->Hide();
    leave->GetNode().SetActive(true);
    guyManager->RemoveQueuedDialog([](const GuyDialog& dialog) { return dialog.Dialog.empty(); });
    needPointerUpdate = true;
}

void MainStreet::ShowBuilding(BuildingType type) {
    const auto town = TownState::Now();
    const BuildingOffers& offers = BuildingOffers::Of(type);
    if (type == BuildingType::UNDERGROUND && FindBuilding(type)->IsConstructed()) {
        visited.insert(type);
        OpenScreen("screens/underground");
        return;
    }
    StopReading();  // nobody speaks while the player is reading
    const BuildingType speaker = offers.GetSpeaker(*town);
    if (speaker != type || !FindBuilding(type)->IsConstructed()) {
        announced = type;
        return AddBuildingMessage({.Building = speaker, .Text = offers.GetSheetText(*town), .OnClose = [this] {
                                       announced = BuildingType::NONE;
                                   }});
    }
    activePanel = type;
    visited.insert(type);
    FindBuilding(type)->ShowPointer(false);
    GuyDialog dialog = MakeDialog(type);
    dialog.WalkGuy = !offers.FindSubstitute(*town);
    dialog.OnOpenCallback = [this, type] {
        if (activePanel != type) return;
        panel->Show(type);
        leave->GetNode().SetActive(false);  // the panel has its own button for leaving
    };
    guyManager->QueueGuyDialog(std::move(dialog));
}

}  // namespace Gushmere::Client
