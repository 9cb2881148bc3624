"""What the towns share: people, inventions and the saloon's deals. Values are those that the level rules were balanced
with (see the README there)."""
from records import building, change, more, offer, tenant, tier, times, upgrade, edit

COLOURS = dict(joshua='#c8643c', ricardo='#7a4a78', daisy='#3f8f8a', blanche='#b98f3c', otto='#46628c', mei='#5e9a62',
               hamish='#8c5a3c', ingrid='#6f8fb4', amara='#c4842e', silas='#565a66', rosita='#b4485a', barnabas='#7c6a4a',
               yusuf='#8a3a4a', pearl='#5069a0')


def people(**powers):
    return [tenant(name, COLOURS[name], *power) for name, power in powers.items()]


def town(factory=1, stable=1, workshop=1, saloon=1, **others):
    base = [building('townhall', 'mayor', 1), building('bank', 'william', 1), building('factory', 'fred', factory),
            building('stable', 'zirozi', stable), building('workshop', 'edward', workshop),
            building('saloon', 'barney', saloon)]
    keepers = dict(shed='boyd', saloon2='barney', underground='miner', balloon='boyd', water='waterperson', saloon3='dale')
    return base + [building(name, keepers[name], occasion) for name, occasion in others.items()]


# For each name: the seller, the changes to the level's rules, the effect for rivals, and the required upgrades.
INVENTIONS = dict(
    # upgrades that help to find oil and gas
    mole=('workshop', [edit('MolePrice', 40)], [more('OilFoundFactorAdd', 0.03)]),
    scanner=('workshop', [edit('ScannerBasePrice', 30), times('ScannerRadiusPrice', 0.5)], [more('OilFoundFactorAdd', 0.03)]),
    old_maps=('workshop', [edit('PipeFogUncoverRange', 65)], [more('OilFoundFactorAdd', 0.05)]),
    mole_diamond=('workshop', [edit('MolePickupDiamond', 1)], [more('BonusMoney', 250)]),
    mole_gas=('workshop', [edit('MoleGasRadiusSquared', 10000)],
              [more('GasFoundFactorAdd', 0.2), more('OilSalePriceAdd', 0.14)]),
    mole_lava=('workshop', [edit('MoleLavaRadiusSquared', 10000)], [more('OilFoundFactorAdd', 0.03)]),
    mole_water=('workshop', [edit('MoleWaterRadiusSquared', 10000)], [more('OilRefinedFactorAdd', 0.05)]),
    mole_artefact=('workshop', [edit('MolePickupArtifact', 1)], [more('BonusMoney', 300)]),
    mole_legs=('workshop', [times('MoleSpeedMultiplier', 1.6), times('MoleSearchRangeMultiplier', 1.35)],
               [more('OilFoundFactorAdd', 0.04)]),
    # drilling
    rig_speed_2=('factory', tier('RigSpeedPrice', 80, first=1) + tier('PipeDrillSpeed', 20, 42, 80),
                 [more('OilMinedFactorAdd', 0.03)]),
    rig_kit=('factory', [times('RigPrice', 0.5), times('RigOilCapacity', 2)], [more('OilMinedFactorAdd', 0.04)]),
    rig_rocks=('factory', [edit('RigDrillPrice', 200)], [more('OilFoundFactorAdd', 0.06)]),
    pipe_yard=('factory', tier('PipeUnitPrice', 0.5, 0.4, 0.6), [more('OilFoundFactorAdd', 0.05)]),
    pipe_bore=('factory', tier('PipeOilTransfer', 28, 46, 68), [more('OilMinedFactorAdd', 0.05)]),
    pipe_reveal_range_1=('factory', [edit('PipeFogUncoverRange', 65)], [more('OilFoundFactorAdd', 0.04)]),
    # upgrades for storing and selling
    supersilo=('factory', [edit('SuperSiloPrice', 500)], [more('OilSalePriceAdd', 0.07)]),
    elbow_right=('factory', tier('CompanyElbowAvailable', 1, first=1), [more('OilSalePriceAdd', 0.06)]),
    elbow_thermal=('factory', [edit('ThermalGasGrowth', 40)], [more('GasGrowthBase', 1000)]),
    company_switch_left=('stable', tier('CompanyMinPrices', 0.8), [more('OilSalePriceAdd', 0.07)]),
    # Upgrades for the wagons
    wagon_2=('stable', tier('WagonUpgradePrice', 300, 450) + tier('WagonOilStorage', 150, 230, 330)
             + tier('WagonTransfer', 90, 130, 180) + tier('WagonMaxSpeed', 115, first=2)
             + tier('WagonAcceleration', 70, first=2) + tier('WagonDeceleration', 80, first=2),
             [more('OilSoldFactorAdd', 0.04), more('OilMinedFactorAdd', 0.03)]),
    wagon_3=('stable', tier('WagonUpgradePrice', 300, 450, 450) + tier('WagonOilStorage', 150, 230, 330, 450)
             + tier('WagonTransfer', 90, 130, 180, 230) + tier('WagonMaxSpeed', 120, first=3)
             + tier('WagonAcceleration', 80, first=3) + tier('WagonDeceleration', 90, first=3),
             [more('OilSoldFactorAdd', 0.04), more('OilMinedFactorAdd', 0.03)]),
    wagon_used=('stable', [times('WagonPrice', 0.5)], [more('BonusMoney', 250)]),
    wagon_oats=('stable', tier('WagonMaxSpeed', 130, 150, 170, 190) + tier('WagonAcceleration', 110, 125, 140, 155)
                + tier('WagonDeceleration', 110, 125, 140, 155), [more('OilSoldFactorAdd', 0.05)]),
    # upgrades related to heat
    heat_growth_1=('shed', [edit('HeatGasGrowth', 6), edit('HeatResistance', 1)], [more('GasGrowthFactor', 1.1)]),
    heat_growth_2=('shed', [edit('HeatGasGrowth', 11)], [more('GasGrowthFactor', 0.8)], ['heat_growth_1']),
    heat_conversion_1=('shed', [edit('HeatConversionAmount', 3), edit('HeatResistance', 1)], [more('OilConversion', 0.03), more('OilSalePriceAdd', 0.08)]),
    heat_blanket=('shed', [times('PipeHeatCooldownFactorPerLength', 0.4), times('ElbowHeatCooldownFactor', 0.5)],
                  [more('GasGrowthFactor', 0.6)]),
    deal_right=('shed', [more('CompanyDealStart', 900)], [more('BonusMoney', 1600)]),
    # upgrades for petrol and water; selling petrol requires a buyer for it
    refinery=('factory', [edit('SiloConversionPrice', 350), edit('RefineryPrice', 350)] + tier('CompanySwitchAvailable', 1, 1),
              [more('PetrolSoldFactorAdd', 0.02)]),
    refinery_booster=('factory', [edit('RefineryBoostProductionMultiplier', 1.5)], [more('OilRefinedFactorAdd', 0.05)],
                      ['refinery']),
    refinery_thrift=('factory', [edit('RefineryWaterConsumption', 1.5)], [more('OilRefinedFactorAdd', 0.04)], ['refinery']),
    water_drill_1=('water', [edit('DrillWaterConsumption', 0.25), times('DrillWaterCostMultiplier', 0.7),
                             times('DrillWaterSpeedMultiplier', 1.5)], [more('OilMinedFactorAdd', 0.04)]),
    water_pressure=('water', tier('PipeWaterTransfer', 11, 17, 26), [more('OilRefinedFactorAdd', 0.03)]),
)


def shop(**goods):
    """Returns the upgrades that a building sells. Each argument is named like the upgrade and contains its price, the first
    occasion, and how much rivals want it. The wish has no effect in campaigns with AIUpgradeProfiles."""
    sold = []
    for name, (price, occasion, wish) in goods.items():
        where, rules, rivals, *after = INVENTIONS[name]
        sold.append(upgrade(name, where, price, occasion, rules, rivals, after[0] if after else (), wish))
    return sold


# The saloon's deals, each valid for the next level only. Deals with two price ranges have a small and a large variant.
DEALS = dict(
    offer_saloon_interest=('tarquil', 0.25, 4, [(50, 100), (100, 200)],
                           [change('interest', 'LoanMonthlyInterest', (0.5, 0.7), (0.15, 0.35), way='multiplier', percent=True)]),
    offer_saloon_price=('selmo', 0.3, 5, [(200, 700), (900, 2600)],
                        [change('left', 'CompanyMinPrices', (0.8, 0.9), (0.95, 1.15), way='settier'),
                         change('right', 'CompanyMinPrices', (0.8, 0.9), (0.95, 1.15), way='settier', tier=1)]),
    offer_saloon_wagons=('gundric', 0.3, 4, [(80, 350)],
                         [change('wagons', 'WagonPrice', (0.35, 0.65), way='multiplier', percent=True)]),
    offer_saloon_pipes=('morrel', 0.3, 5, [(80, 400)],
                        [change('pipes', 'PipeUnitPrice', (0.35, 0.65), way='settier')]),
    offer_saloon_lamps=('dravik', 0.3, 4, [(300, 1200)],
                        [change('lamps', 'PipeFogUncoverRange', (1.4, 1.9), way='multiplier', percent=True)]),
    offer_saloon_rigs=('gundric', 0.25, 7, [(80, 400)],
                       [change('rigs', 'RigPrice', (0.3, 0.6), way='multiplier', percent=True)]),
    offer_saloon_spill=('zephan', 0.25, 6, [(50, 200)],
                        [change('fine', 'SpillageFineFactor', (0, 0.3), way='multiplier', percent=True)]),
    # This deal has no smaller variant, since its bonus must exceed the price on any land.
    offer_saloon_leave=('tarquil', 0.2, 9, [(100, 300)],
                        [change('bonus', 'EarlyWithdrawalBonus', (3.5, 6), way='multiplier', percent=True)]),
)


def saloon(*names, areas=(), later=0):
    return [offer(name, who, chance, occasion + later, prices, changes, areas)
            for name, (who, chance, occasion, prices, changes) in DEALS.items() if name in names]
