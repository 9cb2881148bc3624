/*
 * Declares the level's object types and event arguments by name only. A header that merely
 * mentions them in references, pointers or event signatures can include this instead of the
 * definitions with all their dependencies. Code that creates arguments or reads their members
 * needs core/level/EventArgs.hpp as well.
 */
#pragma once

namespace Gushmere {

// The keyword should match the definition: some compilers warn about a mix of class and struct,
// and Microsoft's encodes it in symbol names.
class Level;
struct Company;
struct DeepModeGem;
struct Diamond;
struct Dowser;
struct Dynamite;
struct Elbow;
struct LavaWell;
struct LevelArtifact;
struct Mole;
struct Pipe;
struct Refinery;
struct Rig;
struct RockWell;
struct Scanner;
struct ScannerGhost;
struct Silo;
struct SuperSilo;
struct Wagon;
struct Well;

namespace EventArgs {
struct PositionedObjectBoughtEventArgs;
struct DiamondEventArgs;
struct GemEventArgs;
struct ArtifactEventArgs;
struct ThermalEventArgs;
struct ThermalEndedEventArgs;
struct WellEventArgs;
struct GrowthPossibleEventArgs;
struct LoanEventArgs;
struct CalendarEventArgs;
struct FogRemoverEventArgs;
struct MoleEventArgs;
struct CompanyEventArgs;
struct CompanyDealEventArgs;
struct WagonEventArgs;
struct WagonsUpgradedEventArgs;
struct ScannerGhostEventArgs;
struct ScannerEventArgs;
struct GroundEventArgs;
struct PipeEventArgs;
struct PipePurchaseEventArgs;
struct PipeCollisionEventArgs;
struct ElbowEventArgs;
struct ElbowConverterToggledEventArgs;
struct RigEventArgs;
struct DynamiteEventArgs;
struct DynamitePurchaseEventArgs;
struct DynamiteExplodedEventArgs;
struct RigPurchaseEventArgs;
struct RigOilSpillageEventArgs;
struct RigGasSpillageEventArgs;
struct RigWaterSpillageEventArgs;
struct PipeProgressedEventArgs;
struct SiloEventArgs;
struct DowserEventArgs;
struct SuperSiloEventArgs;
struct UsedDiamondEventArgs;
struct DiamondAcquiredEventArgs;
struct ArtifactAcquiredEventArgs;
struct GemAcquiredEventArgs;
struct CheckpointEventArgs;
struct RefineryEventArgs;
struct RefineryPurchaseEventArgs;
}  // namespace EventArgs

}  // namespace Gushmere
