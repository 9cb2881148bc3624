"""Four people, or fewer and machines, on one continent. See the README."""
import gushmere
import vantrel
from land import HOMES
from land import online as draw
from records import area, campaign, corner, point, stocks
from rivals import luck, model
from town import people, saloon, shop, town

LAND = draw()
TASTES = dict(AIUpgradePreferences=['wagon', 'mole', 'pipe', 'rig'], AIUpgradePreferenceAdd=60)
GAMES = dict(
    HigherLowerCosts=[200, 400, 700, 1000],
    HigherLowerPrizes=[700, 1400, 2400, 3500],
    DiceGameCosts=[100, 200, 400, 600],
    DiamondPricesMin=[500, 1200],
    DiamondPricesMax=[1600, 2600],
    DiamondPriceVarietyFactors=[0.5, 0.3, 0.2],
    DiamondPriceRounding=0.01,
)


def provinces(land, numbers):
    """All share one list of corners; each names its own."""
    shared, areas = [], []
    for province, own in numbers.items():
        net = [index + len(shared) for index in land.net[province]]
        shared += [corner(p) for p in land.corners[province]]
        areas.append(area(land, province, surprises=[0.6, 1.5, 1.8], pull=0.15, corners=[], net=net, **own))
    return shared, areas


def estates(shared, homes, least, average, province):
    return dict(
        Type='Multiplayer', EstateDistanceFactor=0.12, EstateDistanceWeight=1, NumAveragingRounds=1,
        MultiplayerConfig=dict(
            AreaVertices=shared, StartingEstates=[point(p) for p in homes], MinOilSupply=least, AvgOilSupply=average,
            StartingRockAmount=1, StartingHardRockAmount=0, StartingProvince=province),
    )


class Shared:
    """The land of a campaign for one, with fewer estates: those that stay lie where its map has room for them. Four more in
    the first province are homes."""

    def __init__(self, land, counts):
        self.corners, self.net, self.outlines = land.corners, land.net, land.outlines
        first = next(iter(counts))
        self.estates = {
            province: [land.estates[province][n * len(land.estates[province]) // count] for n in range(count)]
            for province, count in counts.items()
        }
        left = [p for p in land.estates[first] if p not in self.estates[first]]
        self.homes = [left[n * len(left) // 4] for n in range(4)]


SHARED, AREAS = provinces(LAND, dict(
    fertile=dict(oil=(8000, 14000), rock=(0, 2), clamp=(6000, 24000)),
    desert=dict(oil=(8000, 15000), rock=(2, 6), hard=(0, 1), clamp=(6000, 27000)),
    plains=dict(oil=(8000, 16000), gas=(600, 1700), rock=(1, 4), clamp=(6000, 28000)),
    snow=dict(oil=(9000, 18000), gas=(800, 2000), rock=(2, 5), hard=(0, 2), clamp=(6000, 30000)),
))
GUSHMERE = Shared(gushmere.LAND, dict(fertile=16, desert=20, plains=20, snow=20))
GUSHMERE_SHARED, GUSHMERE_AREAS = provinces(GUSHMERE, dict(
    fertile=dict(oil=(8000, 13000), rock=(0, 1), clamp=(6000, 22000)),
    desert=dict(oil=(9000, 15000), rock=(2, 6), hard=(0, 0.6), clamp=(7000, 27000)),
    plains=dict(oil=(10000, 18000), gas=(500, 1600), rock=(1, 4), clamp=(8000, 32000)),
    snow=dict(oil=(12000, 21000), gas=(700, 1900), rock=(2, 5), hard=(0, 1.5), clamp=(9000, 36000)),
))
VANTREL = Shared(vantrel.LAND, dict(desert=20, snow=24, volcano=24))
VANTREL_SHARED, VANTREL_AREAS = provinces(VANTREL, dict(
    desert=dict(oil=(10000, 17000), gas=(500, 1500), rock=(1, 4), clamp=(7000, 30000)),
    snow=dict(oil=(11000, 19000), gas=(700, 1800), rock=(2, 6), hard=(0, 1.5), clamp=(7000, 33000)),
    volcano=dict(oil=(13000, 22000), gas=(900, 2300), rock=(1, 4), hard=(0, 2), clamp=(7000, 38000)),
))
DEFINITIONS = dict(gushmere_mpmap=campaign(
    Name='gushmere_mpmap', Story='gushmere', Map=LAND.name,
    TenantStartingMoney=8000,
    LevelConfigName='classic',
    LevelLengths=[6] + [12] * 15,
    AIConfigName='gushmere_mpmap',
    MaxBankruptOccasions=3,
    Areas=AREAS,
    PossibleTenants=people(joshua=(), ricardo=(), daisy=(), blanche=(), yusuf=(), pearl=()),
    Buildings=town(),
    Upgrades=shop(
        wagon_2=(3000, 1, 70),
        mole=(3000, 1, 60),
        rig_speed_2=(1300, 2, 60),
        scanner=(3200, 2, 50),
        pipe_bore=(6000, 3, 80),
        rig_kit=(7000, 4, 50),
        rig_rocks=(3700, 5, 80),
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
    EstateGeneratorConfig=estates(SHARED, HOMES, 8000, 15000, 'fertile'),
    **TASTES, **GAMES,
), gushmere_online=campaign(
    Name='gushmere_online', Story='gushmere', Map=gushmere.LAND.name,
    TenantStartingMoney=8000,
    LevelConfigName='classic',
    LevelLengths=[6] + [12] * 19,
    AIConfigName='gushmere_online',
    MaxBankruptOccasions=3,
    Areas=GUSHMERE_AREAS,
    PossibleTenants=people(joshua=(), ricardo=(), daisy=(), blanche=()),
    Buildings=town(),
    Upgrades=shop(
        wagon_2=(3000, 1, 70),
        mole=(3000, 2, 60),
        rig_speed_2=(1300, 3, 60),
        scanner=(3200, 3, 50),
        pipe_bore=(6500, 4, 80),
        rig_kit=(7000, 5, 50),
        rig_rocks=(3700, 6, 80),
        company_switch_left=(4000, 7, 60),
        wagon_used=(5000, 8, 50),
        old_maps=(4500, 9, 60),
        wagon_oats=(1700, 10, 60),
        mole_gas=(12000, 11, 50),
        elbow_right=(3000, 12, 70),
        pipe_yard=(6500, 13, 50),
        supersilo=(4000, 14, 60),
        elbow_thermal=(4500, 16, 60),
    ),
    StockExchange='sealed',
    StockGeneratorConfig=stocks('Tiered', tiers=[(8, 0), (6, 6), (4, 10), (2, 12)]),
    SaloonOffers=saloon('offer_saloon_price', 'offer_saloon_wagons', 'offer_saloon_pipes', 'offer_saloon_lamps',
                        'offer_saloon_rigs', 'offer_saloon_spill', areas=(1, 1.1, 1.2, 1.3)),
    EstateGeneratorConfig=estates(GUSHMERE_SHARED, GUSHMERE.homes, 8000, 15000, 'fertile'),
    **TASTES, **GAMES,
), vantrel_online=campaign(
    Name='vantrel_online', Story='vantrel', Map=vantrel.LAND.name,
    TenantStartingMoney=10000,
    LevelConfigName='vantrel',
    LevelLengths=[6] + [12] * 17,
    AIConfigName='vantrel_online',
    MaxBankruptOccasions=3,
    Areas=VANTREL_AREAS,
    PossibleTenants=people(otto=(), mei=(), hamish=(), ingrid=()),
    # Online land contains no lava, so upgrades that need heat from lava aren't sold.
    Buildings=town(shed=5),
    Upgrades=shop(
        rig_kit=(5000, 1, 50),
        wagon_3=(3000, 2, 60),
        pipe_bore=(10000, 4, 70),
        deal_right=(5000, 5, 50),
        mole_legs=(5500, 6, 50),
        company_switch_left=(4500, 8, 50),
        wagon_used=(3500, 9, 40),
        old_maps=(7000, 10, 60),
        pipe_yard=(6500, 11, 40),
        wagon_oats=(2500, 13, 50),
    ),
    StockExchange='sealed',
    StockGeneratorConfig=stocks('Tiered', tiers=[(7, 0), (5, 6), (4, 10), (2, 15)]),
    SaloonOffers=saloon('offer_saloon_price', 'offer_saloon_wagons', 'offer_saloon_pipes', 'offer_saloon_lamps',
                        'offer_saloon_rigs', areas=(1.1, 1.2, 1.3)),
    EstateGeneratorConfig=estates(VANTREL_SHARED, VANTREL.homes, 10000, 17000, 'desert'),
    **TASTES, **GAMES | dict(HigherLowerCosts=[300, 600, 1000], HigherLowerPrizes=[1000, 2100, 3500],
                             DiceGameCosts=[200, 400, 700]),
))
# Factors for the AIs' income by year, determined by simulated campaigns. Private games have three difficulties, named
# by a suffix: 10 for easy, 30 for hard, and none for normal.
LUCK = dict(
    gushmere_mpmap=(16, {1: 1.2, 7: 1.02, 10: 0.85, 16: 0.73}),
    gushmere_online=(20, {1: 1.3, 7: 1.08, 10: 1.05, 13: 0.92, 20: 0.75}),
    vantrel_online=(18, {1: 0.95, 4: 1.2, 7: 1.15, 18: 0.97}),
)
# The AIs' income at the normal difficulty. It is lower in the first years, in which new players are still learning, and
# higher later.
USUAL = dict(
    gushmere_mpmap=(16, {1: 0.73, 2: 0.76, 3: 0.83, 5: 0.95, 7: 1.12, 10: 1, 16: 0.85}),
    gushmere_online=(20, {1: 0.73, 2: 0.76, 3: 0.83, 5: 0.96, 7: 1.01, 10: 0.98, 13: 0.85, 20: 0.69}),
    vantrel_online=(18, {1: 0.53, 2: 0.6, 3: 0.72, 5: 0.95, 7: 1, 18: 0.84}),
)
# The easy difficulty: in most games, one of two beginners wins, although they earn only a third of an average player's
# profit.
GENTLE = dict(
    gushmere_mpmap=(16, {1: 0.21, 3: 0.25, 6: 0.29, 10: 0.25, 16: 0.22}),
    gushmere_online=(20, {1: 0.25, 3: 0.3, 6: 0.33, 10: 0.31, 13: 0.27, 20: 0.23}),
    vantrel_online=(18, {1: 0.26, 3: 0.42, 6: 0.5, 18: 0.46}),
)
RIVALS = {name: model(luck(*own)) for name, own in USUAL.items()}
RIVALS |= {name + '_10': model(luck(*own)) for name, own in GENTLE.items()}
RIVALS |= {name + '_30': model(luck(*own, 1.02)) for name, own in LUCK.items()}
