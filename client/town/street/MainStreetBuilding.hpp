#pragma once
#include "client/campaign/TownState.hpp"
#include "engine/render/Image.hpp"
#include "engine/scene/Component.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// A building of the street: grows with the years, bobs an arrow when it wants to be visited, opens its door for its
// keeper. What it offers stands in offers/BuildingOffers.hpp; what a click does, the MainStreet decides.
class MainStreetBuilding : public Engine::Component {
public:
    GUSHMERE_MEMBERS((BuildingType, type, BuildingType::NONE), (Engine::Handle<Engine::Node>, body),
                     (Engine::Handle<Engine::Node>, door),  // the open door
                     (Engine::Handle<Engine::Node>, doorClosed), (Engine::Handle<Engine::Node>, underConstruction),
                     (Engine::Handle<Engine::Node>, plate),
                     (Engine::Handle<Engine::Node>, shadow),  // where it is a thing of the street
                     (Engine::Handle<Engine::Label>, buildingNameText), (Engine::Handle<Engine::Label>, yearText),
                     (Engine::Handle<Engine::Node>, buildingPointer),
                     (Engine::Handle<Engine::Node>, walkClamp1),  // two corners of where its keeper stops
                     (Engine::Handle<Engine::Node>, walkClamp2))

    void Start() override;
    void Update() override;

    bool IsConstructed() const { return stage == BuildingStage::Open; }
    void SetConstructionState(BuildingStage next);
    void ShowName(bool show);  // of a new building: once its keeper has introduced himself
    void SetDoor(bool open);
    bool IsPointerShowing() const { return buildingPointer && buildingPointer->IsActive(); }
    void ShowPointer(bool show);

private:
    void Refresh();
    BuildingStage stage = BuildingStage::Open;
    bool hasName = true, isUnderMouse = false;
};

// An arrow that bobs above what wants to be visited.
class BuildingPointer : public Engine::Component {
public:
    GUSHMERE_MEMBERS((float, animationAmplitude, 14), (float, animationPeriod, 1.2f))  // seconds

    void Created() override;
    void Update() override;

private:
    Engine::Vec2 startingPos;
};

}  // namespace Gushmere::Client
