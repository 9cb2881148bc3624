"""Hot ground, an open auction, old things in the earth. See the README."""
from land import vantrel as draw
from records import area, artifact, campaign, edit, island, more, patchy, point, profile, stocks, times
from rivals import luck, model
from town import people, saloon, shop, town

LAND = draw()
SURPRISES = [0.4, 0.6, 0.7, 1.6, 2, 2.4]


def definition(name='vantrel', **changes):
    return campaign(**dict(
        Name=name, Story='vantrel', Map=LAND.name,
        TenantStartingMoney=9000,
        LevelConfigName='vantrel',
        LevelLengths=[6, 6] + [12] * 28,
        AIConfigName=name,
        AIUpgradeProfiles=[
            profile('stoker', 'heat_growth_1', 'heat_conversion_1', 'heat_growth_2', 'heat_blanket', 'mole_legs', 'pipe_bore'),
            profile('haulier', 'wagon_3', 'wagon_oats', 'pipe_bore', 'wagon_used', 'rig_kit'),
            profile('collector', 'mole_lava', 'mole_artefact', 'mole_diamond', 'mole_legs', 'old_maps', 'rig_kit',
                    'wagon_3'),
            profile('haggler', 'deal_right', 'company_switch_left', 'pipe_yard', 'pipe_bore', 'old_maps'),
        ],
        Areas=[
            area(LAND, 'desert', **patchy(20000, 0.75, 1.5), gas=(500, 1500), rock=(1, 4), lava=(1, 2.5), diamonds=0.4,
                 surprises=SURPRISES),
            area(LAND, 'snow', **patchy(22000), gas=(700, 1800), rock=(2, 6), hard=(0, 1.5), lava=(1, 4), diamonds=0.4,
                 surprises=SURPRISES),
            area(LAND, 'volcano', **patchy(28000), gas=(900, 2300), rock=(1, 4), hard=(0, 2), lava=(2, 5), diamonds=0.5,
                 surprises=SURPRISES),
        ],
        BonusIslandInput=island(38000, gas=3500, rock=2, lava=4, province='island_dlc'),
        BonusIslandProvince='island_dlc',
        BonusIslandLocation=point((1090, 330)),
        PossibleTenants=people(
            otto=([times('RigPrice', 0.7)],),
            mei=([times('MolePrice', 0.4)],),
            hamish=([times('ElbowWrapPrice', 0.2), times('PipeHeatCooldownFactorPerLength', 0.7)],),
            ingrid=([more('CompanyDealStart', 300)],),
        ),
        Buildings=town(shed=1, saloon2=3, underground=2),
        Upgrades=shop(
            mole_artefact=(3000, 2, 50),
            heat_growth_1=(6500, 3, 60),
            mole_lava=(3500, 4, 50),
            pipe_bore=(8000, 5, 70),
            rig_kit=(6000, 6, 50),
            mole_diamond=(1300, 6, 40),
            wagon_3=(2800, 7, 60),
            deal_right=(4200, 8, 50),
            heat_conversion_1=(5200, 9, 50),
            mole_legs=(3000, 10, 50),
            old_maps=(7500, 12, 60),
            pipe_yard=(9000, 13, 40),
            company_switch_left=(3600, 14, 50),
            wagon_used=(2200, 15, 40),
            heat_blanket=(3600, 17, 40),
            wagon_oats=(2300, 18, 50),
            heat_growth_2=(4200, 21, 50),
        ),
        StockExchange='vantrel',
        StockGeneratorConfig=stocks('Tiered', tiers=[(7, 0), (8, 2), (8, 4), (6, 7), (1, 10)]),
        SaloonOffers=saloon('offer_saloon_interest', 'offer_saloon_price', 'offer_saloon_wagons', 'offer_saloon_pipes',
                            'offer_saloon_lamps', 'offer_saloon_rigs', areas=(1.1, 1.3, 1.5)),
        HigherLowerCosts=[300, 600, 1000],
        HigherLowerPrizes=[1000, 2100, 3500],
        DiceGameCosts=[200, 400, 700],
        DiamondPricesMin=[800, 2000],
        DiamondPricesMax=[2500, 4500],
        DiamondPriceVarietyFactors=[0.5, 0.3, 0.2],
        DiamondPriceRounding=0.01,
        Artifacts=[
            artifact('horseshoe', 'desert', 500, 1100),
            artifact('boot', 'desert', 500, 1000),
            artifact('ammonite', 'desert', 800, 1600),
            artifact('revolver', 'desert', 900, 1800),
            artifact('lantern', 'snow', 1000, 2000),
            artifact('pocket_watch', 'snow', 1200, 2400),
            artifact('skull', 'snow', 1300, 2600),
            artifact('mask', 'snow', 1500, 3000),
            artifact('amphora', 'volcano', 1700, 3400),
            artifact('idol', 'volcano', 2000, 4000),
            artifact('tablet', 'volcano', 2200, 4400),
            artifact('crown', 'volcano', 3000, 6000),
        ],
        UndergroundMarketSize=3,
        UndergroundBadOfferResetChance=0.7,
        ArtifactSellerNames=['artefact_seller_1', 'artefact_seller_2', 'artefact_seller_3', 'artefact_seller_4'],
    ) | changes)


DEFINITIONS = dict(
    vantrel=definition(),
    vantrel_expert=definition('vantrel_expert', IsExpert=True, TenantStartingMoney=7000, MaxBankruptOccasions=2, LoanInterest=0.05),
)
# Factors for the rivals' income by year, determined by simulated campaigns. They make up for poor land in the last years of
# a province and rich land in its first ones. Rivals have little money while most shares are sold, and much at the end, so
# that saving everything for the end game isn't the best plan.
LUCK = {
    1: 0.62, 2: 0.84, 3: 0.59, 4: 0.72, 5: 0.77, 6: 0.74, 7: 0.88, 8: 1, 9: 1.11, 10: 1.13, 11: 0.85, 12: 0.54, 13: 0.7,
    14: 0.73, 15: 0.81, 16: 0.84, 17: 0.97, 18: 1.38, 19: 1.85, 20: 2.79, 21: 0.71, 22: 0.48, 23: 0.61, 24: 0.76, 25: 0.88, 26: 0.79,
    27: 0.98, 28: 1.05, 29: 1.52, 30: 2.61,
}
RIVALS = dict(
    vantrel=model(luck(30, LUCK)),
    vantrel_expert=model(luck(30, LUCK, 1.36)),
)
