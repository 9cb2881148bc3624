"""How rivals fare. Their levels aren't played: these shares say what they find, pump and sell, and what it costs them.
`luck` is one factor an occasion on all of it, the handle that decides how hard a campaign is."""

BASE = dict(
    OilConversion=0, GasGrowthFactor=0, GasGrowthBase=0, GasSupplyPriceFactor=0.00008,
    GasFoundFactorMin=0.3, GasFoundFactorMax=0.7, GasFoundFactorAdd=0,
    WaterFoundFactorMin=0.4, WaterFoundFactorMax=0.8, WaterFoundFactorAdd=0,
    OilFoundFactorMin=0.7, OilFoundFactorMax=0.95, OilFoundFactorAdd=0,
    OilMinedFactorMin=0.75, OilMinedFactorMax=0.95, OilMinedFactorAdd=0,
    OilSoldFactorMin=0.85, OilSoldFactorMax=1, OilSoldFactorAdd=0,
    OilRefinedFactorMin=0.3, OilRefinedFactorMax=0.6, OilRefinedFactorAdd=0,
    OilSalePriceMin=0.95, OilSalePriceMax=1.25, OilSalePriceAdd=0, OilSalePriceModifier=1,
    PetrolSoldFactorMin=0.8, PetrolSoldFactorMax=1, PetrolSoldFactorAdd=0,
    PetrolSalePriceMin=1.7, PetrolSalePriceMax=2.3, PetrolSalePriceAdd=0, PetrolSalePriceModifier=1,
    BonusMoney=300,
    DowsersMin=1, DowsersMax=4, MolesMin=0, MolesMax=3, ScannerSpendingsMin=0, ScannerSpendingsMax=250,
    RigsMin=1, RigsMax=3, RigDrillChance=0.5, RigSpeed1Chance=0.6, RigSpeed2Chance=0.4,
    SilosMin=0, SilosMax=2, RefineriesMin=0, RefineriesMax=2, WagonsMin=5, WagonsMax=10,
    PipesMin=450, PipesMax=900, PipesAdd=0, PipesModifier=1,
    UpgradedPipesMin=50, UpgradedPipesMax=250, UpgradedPipesAdd=0, UpgradedPipesModifier=1, ElbowWrapTimes=1,
    DeepModeCheckpointCostMin=150, DeepModeCheckpointCostMax=300,
    DeepModeBaseCheckpointPipeLengthMultiplierMin=1, DeepModeBaseCheckpointPipeLengthMultiplierMax=1.5,
    DeepModeBaseCheckpointElbowDistanceMin=40, DeepModeBaseCheckpointElbowDistanceMax=80,
    DeepModeBaseCheckpointRockCoverageMin=0.1, DeepModeBaseCheckpointRockCoverageMax=0.4,
    DeepModeBaseCheckpointRockCoverageAdd=0,
)


def model(luck, **other):
    modifiers = [dict(Occasion=n + 1, Modifier=round(factor, 3)) for n, factor in enumerate(luck)]
    return dict(ProfitModifiers=modifiers) | BASE | other


def luck(occasions, points, hard=1):
    """One factor an occasion, straight between the points (occasion: factor); `hard` scales them all."""
    known = sorted(points.items())
    factors = []
    for occasion in range(1, occasions + 1):
        before = max((p for p in known if p[0] <= occasion), default=known[0])
        after = min((p for p in known if p[0] >= occasion), default=known[-1])
        span = after[0] - before[0]
        factors.append(hard * (before[1] + ((after[1] - before[1]) * (occasion - before[0]) / span if span else 0)))
    return factors
