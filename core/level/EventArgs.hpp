/*
 * Bundles what an event has to tell its handlers into one plain struct per kind of event. The game
 * objects are only forward declared, since the structs refer to them without needing their size; a
 * handler that reads their members must include their definitions. Ground.hpp includes this
 * header, so including Ground.hpp here for GroundPanel would close a circle. Many structs contain
 * references, so they can't be assigned and are best built with braces right where the event is
 * raised.
 */
#pragma once
#include <vector>

#include "core/level/Container.hpp"
#include "core/maths/GamePosition.hpp"

namespace Gushmere {
class Level;
struct Company;
struct DeepModeGem;
struct Diamond;
struct Dowser;
struct Dynamite;
struct Elbow;
struct GroundPanel;
struct LevelArtifact;
struct Mole;
struct Pipe;
struct Refinery;
struct Rig;
struct Scanner;
struct ScannerGhost;
struct Silo;
struct SuperSilo;
struct Wagon;
struct Well;
}  // namespace Gushmere

// The arguments of the level's events. References point to the live objects and are only valid during the handler.
namespace Gushmere::EventArgs {

struct PositionedObjectBoughtEventArgs {
    GamePosition Position;
    Fix64 MoneySpent;
};
struct DiamondEventArgs {
    // The namespace has to be spelled out, here and below, because the member has the same name as
    // its type and would otherwise hide it.
    Gushmere::Diamond& Diamond;
};
struct GemEventArgs {
    DeepModeGem& Gem;
};
struct ArtifactEventArgs {
    LevelArtifact& Artifact;
};
struct ThermalEventArgs {
    // The list belongs to the arguments, but the pipes don't: it only holds pointers to them.
    std::vector<Gushmere::Pipe*> EnclosingPipes;
    Gushmere::Well& TargetWell;
};
struct ThermalEndedEventArgs {
    Gushmere::Well& TargetWell;
};
struct WellEventArgs {
    Gushmere::Well& Well;
    Container Conversion{};
    Fix64 GrowthFactor{};
};
struct GrowthPossibleEventArgs {
    Gushmere::Well& Well;
    // Both states are passed so that a handler can tell the direction of a change without having
    // remembered the earlier state.
    bool PreviousGrowthPossible;
    bool NewGrowthPossible;
};
struct LoanEventArgs {};
struct CalendarEventArgs {};
struct FogRemoverEventArgs {};
struct MoleEventArgs {
    Gushmere::Mole& Mole;
    Fix64 MoneySpent{};
};
struct CompanyEventArgs {
    Gushmere::Company& Company;
    Fix32 MoneyEarned{};
};
struct CompanyDealEventArgs {
    Fix32 DealAmount;
};
struct WagonEventArgs {
    Gushmere::Wagon& Wagon;
    Fix64 MoneySpent{};
};
struct WagonsUpgradedEventArgs {
    Fix64 MoneySpent;
};
struct ScannerGhostEventArgs {
    Gushmere::ScannerGhost& ScannerGhost;
};
struct ScannerEventArgs {
    Gushmere::Scanner& Scanner;
    Fix64 MoneySpent{};
};
struct GroundEventArgs {
    // Refers to a list that Ground builds just for the call. Copying the arguments doesn't copy
    // it, so a handler that needs the panels later must copy the vector.
    const std::vector<GroundPanel>& GroundPanels;
};
struct PipeEventArgs {
    Gushmere::Pipe& Pipe;
};
struct PipePurchaseEventArgs {
    Gushmere::Pipe& Pipe;
    Fix64 MoneySpent;
};
struct PipeCollisionEventArgs {
    Gushmere::Pipe& Pipe;
    GamePosition CollisionPosition;
    Fix64 Refund;
};
struct ElbowEventArgs {
    Gushmere::Elbow& Elbow;
    Fix64 MoneySpent{};
};
struct ElbowConverterToggledEventArgs {
    Gushmere::Elbow& Elbow;
    bool PreviousValue;
    bool CurrentValue;
};
struct RigEventArgs {
    Gushmere::Rig& Rig;
};
struct DynamiteEventArgs {
    Gushmere::Dynamite& Dynamite;
};
struct DynamitePurchaseEventArgs {
    Gushmere::Dynamite& Dynamite;
    Fix64 MoneySpent;
};
struct DynamiteExplodedEventArgs {
    Gushmere::Dynamite& Dynamite;
    GamePosition Position;
    const std::vector<int>& AffectedRockWellIndices;
    bool HitHardRock;
};
struct RigPurchaseEventArgs {
    Gushmere::Rig& Rig;
    Fix64 MoneySpent;
};
struct RigOilSpillageEventArgs {
    Gushmere::Rig& Rig;
    // Oil is counted in Fix32 but gas and water below in Fix64, so code shared by the three must
    // mind the type.
    Fix32 OilSpilled;
};
struct RigGasSpillageEventArgs {
    Gushmere::Rig& Rig;
    Fix64 GasSpilled;
};
struct RigWaterSpillageEventArgs {
    Gushmere::Rig& Rig;
    Fix64 WaterSpilled;
};
struct PipeProgressedEventArgs {
    Gushmere::Rig* Rig;  // null if no rig powers the drill
    Gushmere::Elbow& Elbow;
    Gushmere::Pipe& Pipe;
    Fix32 ProgressedLength;
    // Separate flags, so that several can be set at once. Those left out of the initializer stay
    // false.
    bool DrillingRock = false;
    bool DrillingHardRock = false;
    bool DrillingLava = false;
    bool ConsumingWater = false;
};
struct SiloEventArgs {
    Gushmere::Silo& Silo;
    Fix64 MoneySpent{};
};
struct DowserEventArgs {
    Gushmere::Dowser& Dowser;
    Fix64 MoneySpent{};
};
struct SuperSiloEventArgs {
    Gushmere::SuperSilo& SuperSilo;
    Fix64 MoneySpent{};
};
struct UsedDiamondEventArgs {};
struct DiamondAcquiredEventArgs {
    Gushmere::Diamond& Diamond;
};
struct ArtifactAcquiredEventArgs {
    LevelArtifact& Artifact;
};
struct GemAcquiredEventArgs {
    DeepModeGem& Gem;
};
struct CheckpointEventArgs {
    int Checkpoint;
};
struct RefineryEventArgs {
    Gushmere::Refinery& Refinery;
};
struct RefineryPurchaseEventArgs {
    Gushmere::Refinery& Refinery;
    Fix64 MoneySpent;
};

}  // namespace Gushmere::EventArgs
