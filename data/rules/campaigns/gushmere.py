"""The first campaign: four provinces, seven years each, from a free field to the last stock. See the README."""
from land import gushmere as draw
from records import area, campaign, edit, island, more, patchy, point, profile, stocks, times
from rivals import luck, model
from town import people, saloon, shop, town

LAND = draw()  # the full map, which online campaigns and Drillfest use
OWN = draw(estates=28)
POOREST = 0.5  # the least oil of an estate, as a share of the average
SURPRISES = [0.4, 0.6, 1.6, 2, 2.4]
LENGTHS = [3, 6, 6, 6] + [12] * 24


def definition(name='gushmere', **changes):
    return campaign(**dict(
        Name=name, Story='gushmere', Map=LAND.name,
        TenantStartingMoney=8000,
        LevelConfigName='classic',
        LevelLengths=LENGTHS,
        AIConfigName=name,
        AIUpgradeProfiles=[
            profile('haulier', 'wagon_2', 'wagon_used', 'wagon_oats', 'pipe_bore', 'rig_kit', 'supersilo'),
            profile('prospector', 'mole', 'scanner', 'old_maps', 'mole_diamond', 'rig_rocks', 'mole_lava', 'pipe_yard'),
            profile('driller', 'rig_speed_2', 'pipe_bore', 'rig_rocks', 'rig_kit', 'pipe_yard', 'wagon_2'),
            profile('trader', 'company_switch_left', 'mole_gas', 'elbow_right', 'elbow_thermal', 'supersilo', 'wagon_2'),
        ],
        Areas=[
            area(OWN, 'fertile', **patchy(13000, 0.8, 1.9), rock=(0, 1), surprises=SURPRISES),
            area(OWN, 'desert', **patchy(18000, POOREST), rock=(2, 6), hard=(0, 0.6), diamonds=0.4, surprises=SURPRISES),
            area(OWN, 'plains', **patchy(23000, POOREST), gas=(500, 1600), rock=(1, 4), hard=(0, 0.8), diamonds=0.4,
                 surprises=SURPRISES),
            area(OWN, 'snow', **patchy(28000, POOREST), gas=(700, 1900), rock=(2, 5), hard=(0, 1.5), lava=(1, 3.5), diamonds=0.5,
                 surprises=SURPRISES),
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
        Buildings=town(factory=2, stable=4, workshop=3, saloon=5),
        Upgrades=shop(
            rig_speed_2=(1100, 2, 60),
            mole=(2000, 3, 60),
            wagon_2=(2300, 4, 70),
            scanner=(2700, 5, 50),
            pipe_bore=(6300, 6, 80),
            wagon_oats=(1800, 7, 60),
            mole_diamond=(1600, 8, 40),
            rig_rocks=(3600, 8, 80),
            company_switch_left=(2800, 9, 60),
            wagon_used=(4500, 10, 50),
            old_maps=(4500, 11, 60),
            rig_kit=(6200, 12, 50),
            mole_gas=(12000, 15, 50),
            elbow_right=(3500, 15, 70),
            pipe_yard=(7500, 16, 50),
            supersilo=(4500, 18, 60),
            mole_lava=(2500, 22, 40),
            elbow_thermal=(5200, 22, 70),
        ),
        StockExchange='clock',
        StockGeneratorConfig=stocks('Random', first=7),
        SaloonOffers=saloon('offer_saloon_interest', 'offer_saloon_price', 'offer_saloon_wagons', 'offer_saloon_pipes',
                            'offer_saloon_lamps', 'offer_saloon_rigs', 'offer_saloon_spill', 'offer_saloon_leave', areas=(1, 1.1, 1.2, 1.3), later=1),
        HigherLowerCosts=[200, 400, 700, 1000],
        HigherLowerPrizes=[700, 1400, 2400, 3500],
        DiceGameCosts=[100, 200, 400, 600],
        DiamondPricesMin=[800, 2000],
        DiamondPricesMax=[2500, 4500],
        DiamondPriceVarietyFactors=[0.5, 0.3, 0.2],
        DiamondPriceRounding=0.01,
    ) | changes)


DEFINITIONS = dict(
    gushmere=definition(),
    gushmere_expert=definition('gushmere_expert', IsExpert=True, TenantStartingMoney=5000, MaxBankruptOccasions=2, LoanInterest=0.05),
)
# Factors for the rivals' income by year, determined by simulated campaigns. Early on, they decide how often the player
# is outbid for land; from the first share auction on, how many campaigns the player wins.
LUCK = {1: 1.77, 4: 1.77, 5: 1.56, 7: 1.5, 8: 0.75, 9: 0.54, 12: 0.56, 15: 0.53, 18: 0.56, 23: 0.64, 28: 0.72}
# New players learn in the first years, so rivals earn less then.
NEWCOMERS_LUCK = LUCK | {1: 1.03, 4: 1.14, 5: 1.14, 7: 1.32, 8: 0.64, 9: 0.52, 12: 0.57}
RIVALS = dict(
    gushmere=model(luck(28, NEWCOMERS_LUCK)),
    gushmere_expert=model(luck(28, LUCK, 1.2)),
)
