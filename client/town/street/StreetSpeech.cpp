#include <algorithm>
#include <utility>

#include "client/town/cards/TenantCards.hpp"
#include "client/town/street/Jill.hpp"
#include "client/town/street/MainStreet.hpp"
#include "client/town/street/MainStreetBuilding.hpp"
#include "engine/scene/Scene.hpp"

// Functions that create and show speeches in the street.
namespace Gushmere::Client {

using namespace Engine;

// Creates a speech by the building's shopkeeper, who walks out of the door and stops in front of the building.
GuyDialog MainStreet::MakeDialog(BuildingType type) {
    MainStreetBuilding& building = *buildings.at(type);
    const auto onStage = [&](const Node& node) { return guyManager->GetNode().FromPixels(node.GetPixelPosition()); };
    const Vec2 one = onStage(*building.walkClamp1), other = onStage(*building.walkClamp2);
    const Vec2 door = onStage(building.door ? *building.door : building.GetNode());
    const float way = GetScene().Random.Range(0.f, 1.f);
    GuyDialog dialog(TownState::Now()->Find(type)->Guy, {door.X, std::max(one.Y, other.Y)}, one + (other - one) * way,
                     &building);
    dialog.StartWalkCallback = [&building] { building.SetDoor(true); };
    dialog.EndWalkCallback = [&building] { building.SetDoor(false); };
    return dialog;
}

// Creates a speech by the driver, who is already standing beside the wagon.
GuyDialog MainStreet::MakeWagonDialog() {
    GuyAnimation& driver = *GetJill()->guy;
    const Vec2 place = guyManager->GetNode().FromPixels(driver.GetNode().GetPixelPosition());
    GuyDialog dialog(GetJill()->guyID, place, place, &driver);
    dialog.WalkGuy = false;
    dialog.Mouth = *driver.speechAnchor;
    return dialog;
}

void MainStreet::AddBuildingMessage(Message message) {
    const BuildingType type = message.Building;
    // Skips the message: this campaign's town has no such building.
    if (type != BuildingType::NONE && !TownState::Now()->Find(type)) {
        if (message.OnClose) message.OnClose();
        return;
    }
    AddMessage(type == BuildingType::NONE ? MakeWagonDialog() : MakeDialog(type), std::move(message));
}

void MainStreet::AddMessage(GuyDialog dialog, Message message) {
    dialog.Dialog = std::move(message.Text);
    dialog.HasOkButton = true;
    dialog.HasCancelButton = message.HasCancelButton;
    dialog.OkButtonCallback = std::move(message.OnOk);
    dialog.AlwaysLast = message.AlwaysLast;
    dialog.IsIntroduction = message.IsIntroduction;
    const BuildingType inviter = message.Invites ? message.Building : BuildingType::NONE;
    const bool needsAnswer = message.HasCancelButton || message.Invites;
    dialog.OnOpenCallback = [this, next = std::move(message.OnOpen), needsAnswer, inviter] {
        isAnswerNeeded = needsAnswer;
        host = inviter;
        StopReading();  // open scrolls would cover the speaker
        if (next) next();
    };
    dialog.IsStillRelevant = [isTrue = std::move(message.IsTrue), invites = message.Invites] {
        const auto town = TownState::Now();
        return (!isTrue || isTrue()) && (!invites || (town && town->IsDue(*invites)));
    };
    dialog.CloseDialogCallback = [this, next = std::move(message.OnClose), invites = message.Invites,
                                  isRelevant = dialog.IsStillRelevant] {
        needPointerUpdate = true;
        if (next) next();
        if (invites && isRelevant()) OpenDueScreen(*invites);
    };
    guyManager->QueueGuyDialog(std::move(dialog));
}

}  // namespace Gushmere::Client
