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
            mole=(2400, 3, 60),
            wagon_2=(3000, 4, 70),
            scanner=(2700, 5, 50),
            pipe_bore=(6300, 6, 80),
            wagon_oats=(1800, 7, 60),
            mole_diamond=(1600, 8, 40),
            rig_rocks=(3600, 8, 80),
            company_switch_left=(3500, 9, 60),
            wagon_used=(4500, 10, 50),
            old_maps=(6200, 11, 60),
            rig_kit=(5000, 12, 50),
            mole_gas=(15000, 15, 50),
            elbow_right=(3500, 15, 70),
            pipe_yard=(9000, 16, 50),
            supersilo=(4500, 18, 60),
            mole_lava=(2500, 22, 40),
            elbow_thermal=(5200, 22, 70),
        ),
        StockExchange='clock',
        # A lot for the opening, then as many each year of a province. Rivals bid a part of their money, whatever is for sale,
        # so a year with many more shares than others would be a bargain that everybody has to wait for.
        StockGeneratorConfig=stocks('Tiered', tiers=[(7, 0), (1, 5), (6, 3), (7, 4), (7, 7)]),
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
# Factors for the rivals' income by year, determined by simulated campaigns. They make up for poor land in the last years of
# a province and rich land in its first ones. Rivals have little money while the player can afford shares, and so much in the
# last province that neither buying them at any price nor saving everything for the end game is the best plan.
LUCK = {
    1: 1.01, 2: 1.13, 3: 1.11, 4: 1.28, 5: 1.01, 6: 1.23, 7: 1.43, 8: 0.6, 9: 0.43, 10: 0.52, 11: 0.52, 12: 0.63, 13: 0.84,
    14: 1.21, 15: 0.47, 16: 0.32, 17: 0.36, 18: 0.43, 19: 0.6, 20: 0.95, 21: 1.95, 22: 1, 23: 1.1, 24: 1.5, 25: 1.4, 26: 1.55,
    27: 2.1, 28: 3,
}
# Experienced players need no time to learn, so rivals earn more in the first years.
EXPERTS_LUCK = LUCK | {1: 1.63, 2: 1.63, 3: 1.63, 4: 1.63, 5: 1.44, 6: 1.44, 7: 1.44}
RIVALS = dict(
    gushmere=model(luck(28, LUCK)),
    gushmere_expert=model(luck(28, EXPERTS_LUCK, 1.3)),
)
