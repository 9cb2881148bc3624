"""The first campaign: four provinces, forty occasions, from a free field to the last stock. See the README."""
from land import gushmere as draw
from records import area, campaign, edit, island, more, point, stocks, times
from rivals import model, rising
from town import ADVISORS, people, saloon, shop, town

LAND = draw()
SURPRISES = [0.45, 0.6, 0.7, 1.4, 1.6, 1.9]
LENGTHS = [3, 6, 6, 6] + [12] * 36


def definition(name='gushmere', **changes):
    return campaign(**dict(
        Name=name,
        TenantStartingMoney=6000,
        LevelConfigName='classic',
        LevelLengths=LENGTHS,
        AIConfigName=name,
        AIUpgradePreferences=['wagon', 'mole', 'elbow'],
        AIUpgradePreferenceAdd=60,
        Areas=[
            area(LAND, 'fertile', (8000, 13000), rock=(0, 1), surprises=SURPRISES, clamp=(6000, 22000)),
            area(LAND, 'desert', (11000, 18000), rock=(2, 6), hard=(0, 0.6), diamonds=0.2, surprises=SURPRISES,
                 clamp=(8000, 30000)),
            area(LAND, 'plains', (14000, 23000), gas=(500, 1600), rock=(1, 4), hard=(0, 0.8), diamonds=0.2,
                 surprises=SURPRISES, clamp=(10000, 38000)),
            area(LAND, 'snow', (17000, 28000), gas=(700, 1900), rock=(2, 5), hard=(0, 1.5), lava=(1, 3.5), diamonds=0.25,
                 surprises=SURPRISES, clamp=(12000, 45000)),
        ],
        ShouldGiftBonusIslandWhenWon=True,
        BonusIslandInput=island(36000, gas=3000, rock=3),
        BonusIslandProvince='island',
        BonusIslandLocation=point((1120, 1010)),
        PossibleTenants=people(
            joshua=([times('DowserPrice', 0.5)],),
            ricardo=([times('WagonPrice', 0.75)],),
            daisy=([more('InstantStartingDowsers', 1)],),
            blanche=([times('SpillageFineFactor', 0.25)],),
        ),
        Guys=ADVISORS,
        Buildings=town(stable=4, workshop=3, saloon=5),
        Upgrades=shop(
            mole=(1500, 3, 60),
            wagon_2=(3000, 4, 70),
            dowser_2=(2000, 5, 60),
            rig_speed_2=(2500, 6, 60),
            scanner=(2000, 8, 50),
            pipe_bore=(5000, 9, 80),
            mole_diamond=(2500, 11, 40),
            rig_rocks=(3000, 11, 80),
            company_switch_left=(5000, 13, 60),
            wagon_used=(2500, 15, 50),
            old_maps=(5000, 17, 60),
            wagon_oats=(4500, 19, 60),
            mole_gas=(3000, 21, 50),
            elbow_right=(4000, 21, 70),
            silo_tin=(3000, 23, 40),
            supersilo=(6000, 26, 60),
            mole_lava=(3000, 31, 40),
            elbow_thermal=(6000, 31, 70),
        ),
        StockExchange='clock',
        StockGeneratorConfig=stocks('Random', first=15),
        SaloonOffers=saloon('offer_saloon_interest', 'offer_saloon_price', 'offer_saloon_wagons', 'offer_saloon_pipes',
                            'offer_saloon_dowsers', 'offer_saloon_rigs', 'offer_saloon_spill', 'offer_saloon_leave',
                            'offer_saloon_map', areas=(1, 1.1, 1.2, 1.3), later=1),
        HigherLowerCosts=[200, 400, 700, 1000],
        HigherLowerPrizes=[700, 1400, 2400, 3500],
        DiceGameCosts=[100, 200, 400, 600],
        DiamondPricesMin=[500, 1200],
        DiamondPricesMax=[1600, 2600],
        DiamondPriceVarietyFactors=[0.5, 0.3, 0.2],
        DiamondPriceRounding=0.01,
    ) | changes)


DEFINITIONS = dict(
    gushmere=definition(),
    gushmere_expert=definition('gushmere_expert', TenantStartingMoney=5000, MaxBankruptOccasions=2, LoanInterest=0.08),
)
RIVALS = dict(
    gushmere=model(rising(40, 1, 1)),
    gushmere_expert=model(rising(40, 1.2, 1.2)),
)
