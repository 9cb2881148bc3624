#include "client/town/street/MainStreetBuilding.hpp"

#include <cmath>
#include <numbers>

#include "client/foundation/looks/ImageEffects.hpp"
#include "client/foundation/running/Sounds.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Years.hpp"
#include "client/town/street/MainStreet.hpp"
#include "engine/input/Touchable.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(MainStreetBuilding);

void MainStreetBuilding::Start() {
    const auto town = TownState::Now();
    if (!town) return;
    if (buildingNameText) buildingNameText->Text = Localization::GetString(NameOf(type));
    SetDoor(false);
    SetConstructionState(town->GetStage(type));
    ShowPointer(false);
    Touchable& place = GetNode().Require<Touchable>();
    Listen(place.Clicked, [this](Touchable&, const PointerEvent& event) {
        MainStreet& street = MainStreet::Of(GetScene());
        if (!street.Visit(type)) street.guyManager->HandleClickOutside(event);
    });
    Listen(place.Entered, [this] { isUnderMouse = true; });
    Listen(place.Left, [this] { isUnderMouse = false; });
    Listen(TownEvents::Of(GetScene()).Changed, &MainStreetBuilding::Refresh);
    Refresh();
}

// Highlights the building under the mouse pointer if it can be visited, and while it waits to be opened after a click.
void MainStreetBuilding::Update() {
    ImageGlow* light = body ? body->Get<ImageGlow>() : nullptr;
    const MainStreet& street = MainStreet::Of(GetScene());
    if (light) light->SetEnabled(street.IsAwaited(type) || (isUnderMouse && street.MayVisit(type)));
}

void MainStreetBuilding::Refresh() {
    const auto town = TownState::Now();
    if (!town) return;
    if (town->GetStage(type) != stage) SetConstructionState(town->GetStage(type));
    if (yearText) yearText->Text = FormatYear(town->GetShownOccasion());
}

void MainStreetBuilding::SetConstructionState(BuildingStage next) {
    stage = next;
    GetNode().SetActive(stage != BuildingStage::Hidden);
    if (shadow) shadow->SetActive(stage != BuildingStage::Hidden);
    const bool isOpen = stage == BuildingStage::Open;
    for (auto* part : {&body, &doorClosed}) {
        if (*part) (*part)->SetActive(isOpen);
    }
    ShowName(hasName);
    if (underConstruction) underConstruction->SetActive(stage == BuildingStage::UnderConstruction);
}

void MainStreetBuilding::ShowName(bool show) {
    hasName = show;
    if (plate) plate->SetActive(show && IsConstructed());
}

void MainStreetBuilding::SetDoor(bool open) {
    if (!door || door->IsActive() == open) return;
    door->SetActive(open);
    if (doorClosed) doorClosed->SetActive(!open && IsConstructed());
    PlaySound(*this, open ? "town/door_open" : "town/door_close");
}

void MainStreetBuilding::ShowPointer(bool show) {
    if (buildingPointer) buildingPointer->SetActive(show);
}

// A moving arrow above something that the player should visit.
class BuildingPointer : public Engine::Component {
public:
    GUSHMERE_MEMBERS((float, animationAmplitude, 14), (float, animationPeriod, 1.2f))  // animationPeriod is in seconds

    void Created() override { startingPos = GetNode().GetPosition(); }
    void Update() override {
        const float turn = static_cast<float>(GetClock().Time) / animationPeriod * 2 * std::numbers::pi_v<float>;
        GetNode().SetPosition(startingPos + Vec2{0, animationAmplitude * std::sin(turn)});
    }

private:
    Engine::Vec2 startingPos;
};
ENGINE_COMPONENT(BuildingPointer);

}  // namespace Gushmere::Client
