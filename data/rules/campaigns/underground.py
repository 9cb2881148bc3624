"""Petrol, water, and a race into the depths. See the README."""
from land import underground as draw
from records import area, campaign, edit, more, patchy, profile, stocks, target, times
from rivals import luck, model
from town import people, saloon, shop, town
from records import change, offer

LAND = draw()
SURPRISES = [0.4, 0.6, 1.6, 2, 2.4]
DEEP = [4, 8, 12, 15]


# Returns the saloon's deals about oil and petrol. The dealers in these products always appear together.
def petrol_deals():
    return [
        offer('offer_saloon_oilprice', 'selmo', 0.45, 3, [(300, 700), (700, 1300)],
              [change('oilprice', 'CompanyMinPrices', (0.65, 0.8), (0.85, 1.05), way='settier')], (1, 1.3)),
        offer('offer_saloon_petrolprice', 'tarquil', 0.45, 3, [(100, 400), (400, 1100)],
              [change('petrolprice', 'CompanyMinPetrolPrices', (1.9, 2.2), (2.3, 2.7), way='settier', tier=1)], (1, 1.3)),
        offer('offer_saloon_refinery', 'gundric', 0.3, 3, [(100, 300)],
              [change('refinery', 'SiloConversionPrice', (0.5, 0.5), way='multiplier', percent=True),
               change('refinery2', 'RefineryPrice', (0.5, 0.5), way='multiplier', percent=True)], (1, 1.3)),
    ]


def targets(deeper=15):
    """`deeper` is how much further down rivals get."""
    ranges = [((110, 190), (130, 200), (90, 210)), ((160, 250), (180, 260), (130, 275)),
              ((220, 310), (240, 320), (180, 340)), ((270, 370), (290, 385), (220, 410))]
    rivals = [[(low + deeper, high + deeper) for low, high in three] for three in ranges]
    return [
        target(185, 3000, 10, 240, 2000, 6, *rivals[0]),
        target(235, 4500, 10, 290, 3000, 6, *rivals[1]),
        target(275, 6500, 12, 340, 4500, 8, *rivals[2]),
        target(315, 9000, 12, 390, 6000, 8, *rivals[3]),
    ]


def definition(name='underground', **changes):
    return campaign(**dict(
        Name=name, Story='underground', Map=LAND.name,
        TenantStartingMoney=9000,
        DeepModeStartingMoney=2100,
        LevelConfigName='underground',
        DeepModeLevelConfigName='levelconfig_deep_mode',
        DeepModeTargets=targets(),
        DeepmodeOccassions=DEEP,
        LevelLengths=[6] + [12] * 15,
        AIConfigName=name,
        AIUpgradeProfiles=[
            profile('refiner', 'refinery', 'wagon_3', 'refinery_booster', 'mole_water', 'refinery_thrift', 'water_pressure'),
            profile('plumber', 'water_drill_1', 'mole_water', 'refinery', 'water_pressure', 'pipe_bore'),
            profile('carter', 'wagon_3', 'refinery', 'wagon_used', 'pipe_bore', 'wagon_oats'),
            profile('digger', 'pipe_reveal_range_1', 'scanner', 'pipe_bore', 'wagon_oats', 'rig_kit'),
        ],
        Areas=[
            area(LAND, 'valley', **patchy(17000, 0.8, 1.9), water=(2000, 4000), rock=(1, 3), surprises=SURPRISES,
                 deep=((3, 6), (700, 1100))),
            area(LAND, 'cliffs', **patchy(19000), water=(1500, 3800), rock=(2, 5), hard=(1, 3),
                 surprises=SURPRISES, deep=((4, 8), (600, 1000))),
        ],
        PossibleTenants=people(
            amara=([times('RefineryWaterEvaporationRate', 0.4), times('RefineryRepairCost', 0.4)],),
            silas=([times('PipeCollisionUncoverRange', 1.5)], [more('FreeDynamitePerLevel', 1)]),
            rosita=([times('MolePrice', 0.5)],),
            barnabas=([times('WagonPrice', 0.7)], [times('WaterTestDrillPriceMultiplier', 0.5)]),
        ),
        Buildings=town(water=3, balloon=4, saloon3=6),
        Upgrades=shop(
            refinery=(2400, 2, 80),
            mole_water=(4500, 3, 60),
            wagon_3=(3000, 3, 60),
            water_drill_1=(4500, 4, 60),
            refinery_booster=(3500, 5, 60),
            pipe_bore=(5500, 6, 70),
            scanner=(2800, 7, 50),
            pipe_reveal_range_1=(2200, 8, 50),
            rig_kit=(4500, 9, 50),
            refinery_thrift=(800, 9, 50),
            wagon_used=(2600, 10, 40),
            water_pressure=(1000, 10, 40),
            wagon_oats=(2000, 11, 40),
        ),
        StockExchange='sealed',
        StockGeneratorConfig=stocks('DeepMode', tiers=[(4, 0), (4, 4), (4, 5), (4, 5)]),
        SaloonOffers=petrol_deals() + saloon('offer_saloon_interest', 'offer_saloon_wagons', 'offer_saloon_rigs',
                                             'offer_saloon_lamps', areas=(1.1, 1.4)),
        HigherLowerCosts=[300, 700],
        HigherLowerPrizes=[1000, 2400],
        DiceGameCosts=[200, 500],
        DiamondPricesMin=[700, 1400],
        DiamondPricesMax=[1800, 3000],
        DiamondPriceVarietyFactors=[0.5, 0.3, 0.2],
        DiamondPriceRounding=0.01,
        StartingDynamiteOfferOccasion=6,
        DynamiteOfferMinPrice=100,
        DynamiteOfferMaxPrice=220,
        DynamiteOffetPriceIncrease=60,
        DynamiteOfferMinAmount=1,
        DynamiteOfferMaxAmount=4,
        FirstWaterMapOccasion=3,
        WaterTestDrillMaxCount=3,
        WaterTestDrillPrices=[100, 250, 500],
        CompanySwitchAvailableOccasion=2,
    ) | changes)


DEFINITIONS = dict(
    underground=definition(HasExclusiveOffers=True),
    underground_expert=definition('underground_expert', IsExpert=True, DeepModeTargets=targets(50), DeepModeStartingMoney=1950,
                                  TenantStartingMoney=7000, MaxBankruptOccasions=2, LoanInterest=0.05),
)
# Factors for the rivals' income by year, determined by simulated campaigns. Early on, they decide how often the player
# is outbid for land; from the first share auction on, how many campaigns the player wins.
LUCK = {1: 1.18, 3: 1.2, 4: 1, 16: 0.65}
# New players learn in the first three years, so rivals earn less then.
NEWCOMERS_LUCK = {1: 0.28, 2: 0.28, 3: 0.46, 4: 0.8, 5: 0.92, 7: 0.66, 16: 0.6}
# Adds a fixed amount to the rivals' income. The lands of this campaign differ so much that the rivals' income would
# otherwise vary far more than that of human players.
EVEN = dict(BonusMoney=8000)
# Petrol is so valuable that rivals refine little of it, and upgrades for it have a large effect.
PETROL = dict(OilRefinedFactorMin=0.04, OilRefinedFactorMax=0.12)
RIVALS = dict(
    underground=model(luck(16, NEWCOMERS_LUCK), **EVEN, **PETROL),
    underground_expert=model(luck(16, LUCK), **EVEN, **PETROL),
)
