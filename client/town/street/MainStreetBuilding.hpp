#pragma once
#include "client/campaign/TownState.hpp"
#include "engine/render/Image.hpp"
#include "engine/scene/Component.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// A building of the street. Its look changes over the years, an arrow shows if the player should visit it, and its door
// opens for its keeper. Its offers are in offers/BuildingOffers.hpp; MainStreet handles clicks.
class MainStreetBuilding : public Engine::Component {
public:
    GUSHMERE_MEMBERS((BuildingType, type, BuildingType::NONE), (Engine::Handle<Engine::Node>, body),
                     (Engine::Handle<Engine::Node>, door),  // the picture of the open door
                     (Engine::Handle<Engine::Node>, doorClosed), (Engine::Handle<Engine::Node>, underConstruction),
                     (Engine::Handle<Engine::Node>, plate),
                     // These members are only set for buildings that stand on the street as separate objects.
                     (Engine::Handle<Engine::Node>, shadow), (Engine::Handle<Engine::Label>, buildingNameText),
                     (Engine::Handle<Engine::Label>, yearText), (Engine::Handle<Engine::Node>, buildingPointer),
                     // walkClamp1, walkClamp2: two corners of the area in which the shopkeeper stops.
                     (Engine::Handle<Engine::Node>, walkClamp1), (Engine::Handle<Engine::Node>, walkClamp2))

    void Start() override;
    void Update() override;

    bool IsConstructed() const { return stage == BuildingStage::Open; }
    void SetConstructionState(BuildingStage next);
    void ShowName(bool show);  // shows or hides the name above the building
    void SetDoor(bool open);
    bool IsPointerShowing() const { return buildingPointer && buildingPointer->IsActive(); }
    void ShowPointer(bool show);

private:
    void Refresh();
    BuildingStage stage = BuildingStage::Open;
    bool hasName = true, isUnderMouse = false;
};

}  // namespace Gushmere::Client
