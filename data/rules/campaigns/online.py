"""Four people, or fewer and machines, on one continent. See the README."""
from land import HOMES
from land import online as draw
from records import area, campaign, corner, point, stocks
from rivals import luck, model
from town import ADVISORS, people, saloon, shop, town

LAND = draw()
PROVINCES = ['fertile', 'desert', 'plains', 'snow']
SURPRISES = [0.6, 1.5, 1.8]


def provinces():
    """All share one list of corners; each names its own."""
    shared, areas = [], []
    numbers = dict(
        fertile=dict(oil=(8000, 14000), rock=(0, 2), clamp=(6000, 24000)),
        desert=dict(oil=(8000, 15000), rock=(2, 6), hard=(0, 1), diamonds=0.2, clamp=(6000, 27000)),
        plains=dict(oil=(8000, 16000), gas=(600, 1700), rock=(1, 4), diamonds=0.2, clamp=(6000, 28000)),
        snow=dict(oil=(9000, 18000), gas=(800, 2000), rock=(2, 5), hard=(0, 2), diamonds=0.3, clamp=(6000, 30000)),
    )
    for province in PROVINCES:
        net = [index + len(shared) for index in LAND.net[province]]
        shared += [corner(p) for p in LAND.corners[province]]
        areas.append(area(LAND, province, surprises=SURPRISES, pull=0.15, corners=[], net=net, **numbers[province]))
    return shared, areas


SHARED, AREAS = provinces()
DEFINITIONS = dict(gushmere_mpmap=campaign(
    Name='gushmere_mpmap',
    TenantStartingMoney=8000,
    LevelConfigName='classic',
    LevelLengths=[6] + [12] * 15,
    AIConfigName='gushmere_mpmap',
    AIUpgradePreferences=['wagon', 'mole', 'pipe', 'rig'],
    AIUpgradePreferenceAdd=60,
    MaxBankruptOccasions=3,
    Areas=AREAS,
    PossibleTenants=people(joshua=(), ricardo=(), daisy=(), blanche=(), yusuf=(), pearl=()),
    Guys=ADVISORS,
    Buildings=town(),
    Upgrades=shop(
        wagon_2=(3000, 1, 70),
        mole=(3000, 1, 60),
        rig_speed_2=(1300, 2, 60),
        scanner=(3200, 2, 50),
        pipe_bore=(6000, 3, 80),
        rig_kit=(7000, 4, 50),
        rig_rocks=(3700, 5, 80),
        mole_diamond=(1900, 5, 40),
        company_switch_left=(4200, 6, 60),
        wagon_used=(5000, 6, 50),
        old_maps=(4200, 7, 60),
        wagon_oats=(1300, 8, 60),
        mole_gas=(11000, 9, 50),
        elbow_right=(2700, 9, 70),
        pipe_yard=(5000, 10, 50),
        supersilo=(3200, 11, 60),
        elbow_thermal=(3700, 12, 60),
    ),
    StockExchange='sealed',
    StockGeneratorConfig=stocks('Tiered', tiers=[(6, 0), (4, 6), (4, 11), (2, 16)]),
    SaloonOffers=saloon('offer_saloon_price', 'offer_saloon_wagons', 'offer_saloon_pipes', 'offer_saloon_lamps',
                        'offer_saloon_rigs', 'offer_saloon_spill', areas=(1, 1.1, 1.2, 1.3)),
    HigherLowerCosts=[200, 400, 700, 1000],
    HigherLowerPrizes=[700, 1400, 2400, 3500],
    DiceGameCosts=[100, 200, 400, 600],
    DiamondPricesMin=[500, 1200],
    DiamondPricesMax=[1600, 2600],
    DiamondPriceVarietyFactors=[0.5, 0.3, 0.2],
    DiamondPriceRounding=0.01,
    EstateGeneratorConfig=dict(
        Type='Multiplayer', EstateDistanceFactor=0.12, EstateDistanceWeight=1, NumAveragingRounds=1,
        MultiplayerConfig=dict(
            AreaVertices=SHARED, StartingEstates=[point(p) for p in HOMES], MinOilSupply=8000, AvgOilSupply=15000,
            StartingRockAmount=1, StartingHardRockAmount=0, StartingProvince='fertile'),
    ),
))
RIVALS = dict(gushmere_mpmap=model(luck(16, {1: 1.3, 6: 1.15, 16: 0.9})))
