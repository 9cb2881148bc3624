#pragma once
#include "client/town/TownState.hpp"
#include "engine/render/Image.hpp"
#include "engine/scene/Component.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// A building of the street: grows with the years, bobs an arrow when it wants to be visited, opens its door for its
// keeper. What it offers stands in offers/BuildingOffers.hpp; what a click does, the MainStreet decides.
class MainStreetBuilding : public Engine::Component {
public:
#define MAIN_STREET_BUILDING_FIELDS(F)                                                          \
    F(BuildingType, type, BuildingType::NONE)                                                   \
    F(Engine::Handle<Engine::Node>, body, {})                                                   \
    F(Engine::Handle<Engine::Node>, door, {}) /* the open door */                               \
    F(Engine::Handle<Engine::Node>, doorClosed, {})                                             \
    F(Engine::Handle<Engine::Node>, underConstruction, {})                                      \
    F(Engine::Handle<Engine::Node>, plate, {})                                                  \
    F(Engine::Handle<Engine::Node>, shadow, {}) /* where it is a thing of the street */         \
    F(Engine::Handle<Engine::Label>, buildingNameText, {})                                      \
    F(Engine::Handle<Engine::Label>, yearText, {})                                              \
    F(Engine::Handle<Engine::Node>, buildingPointer, {})                                        \
    F(Engine::Handle<Engine::Node>, walkClamp1, {}) /* two corners of where its keeper stops */ \
    F(Engine::Handle<Engine::Node>, walkClamp2, {})
    GUSHMERE_FIELDS(MAIN_STREET_BUILDING_FIELDS)
#undef MAIN_STREET_BUILDING_FIELDS

    void Start() override;

    bool IsConstructed() const { return stage == BuildingStage::Open; }
    void SetConstructionState(BuildingStage next);
    void ShowName(bool show);  // of a new building: once its keeper has introduced himself
    void SetDoor(bool open);
    bool IsPointerShowing() const { return buildingPointer && buildingPointer->IsActive(); }
    void ShowPointer(bool show);

private:
    void Refresh();
    BuildingStage stage = BuildingStage::Open;
    bool hasName = true;
};

// An arrow that bobs above what wants to be visited.
class BuildingPointer : public Engine::Component {
public:
#define BUILDING_POINTER_FIELDS(F)   \
    F(float, animationAmplitude, 14) \
    F(float, animationPeriod, 1.2f) /* seconds */
    GUSHMERE_FIELDS(BUILDING_POINTER_FIELDS)
#undef BUILDING_POINTER_FIELDS

    void Created() override;
    void Update() override;

private:
    Engine::Vec2 startingPos;
};

}  // namespace Gushmere::Client
