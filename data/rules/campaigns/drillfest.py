"""The Drillfest's campaigns: an evening each, on land that one knows. See the README."""
import gushmere
import underground
import vantrel
from online import Shared
from records import area, patchy, stocks
from rivals import luck, model
from town import shop, town


class Fair(Shared):
    """A land with fewer estates: so many years in each province, four players a year."""

    def __init__(self, land, **years):
        super().__init__(land, {province: 4 * count for province, count in years.items()})


GUSHMERE = Fair(gushmere.LAND, fertile=3, desert=3, plains=3, snow=3)
VANTREL = Fair(vantrel.LAND, desert=3, snow=3, volcano=4)
UNDERGROUND = Fair(underground.LAND, valley=4, cliffs=5)
SURPRISES = gushmere.SURPRISES
DEEP = [3, 6, 9]

DEFINITIONS = dict(
    gushmere_drillfest=gushmere.definition(
        'gushmere_drillfest', LevelLengths=[3, 6, 6, 6] + [12] * 8, TenantStartingMoney=4000, ShouldGiftBonusIslandWhenWon=False,
        Areas=[
            area(GUSHMERE, 'fertile', **patchy(15000, 0.8, 1.9), rock=(0, 1), surprises=SURPRISES),
            area(GUSHMERE, 'desert', **patchy(18000), rock=(2, 5), diamonds=0.4, surprises=SURPRISES),
            area(GUSHMERE, 'plains', **patchy(22000), gas=(500, 1600), rock=(1, 4), diamonds=0.5, surprises=SURPRISES),
            area(GUSHMERE, 'snow', **patchy(26000), gas=(700, 1900), rock=(2, 5), hard=(0, 1), lava=(1, 3), diamonds=0.5,
                 surprises=SURPRISES),
        ],
        Buildings=town(),
        Upgrades=shop(
            wagon_2=(2500, 1, 70),
            mole=(3000, 2, 60),
            rig_speed_2=(1500, 2, 60),
            scanner=(3000, 3, 50),
            pipe_bore=(6500, 3, 80),
            mole_diamond=(2000, 4, 40),
            rig_rocks=(3700, 4, 80),
            company_switch_left=(3000, 5, 60),
            wagon_used=(4000, 5, 50),
            old_maps=(4500, 6, 60),
            rig_kit=(6000, 6, 50),
            wagon_oats=(1800, 7, 60),
            mole_gas=(9000, 7, 50),
            elbow_right=(3000, 7, 70),
            supersilo=(4000, 8, 60),
            pipe_yard=(6000, 9, 50),
            elbow_thermal=(4000, 10, 70),
        ),
        StockGeneratorConfig=stocks('Tiered', tiers=[(4, 0), (4, 8), (3, 14), (1, 26)]),
    ),
    vantrel_drillfest=vantrel.definition(
        'vantrel_drillfest', LevelLengths=[6] + [12] * 9,
        Areas=[
            area(VANTREL, 'desert', **patchy(20000, 0.75, 1.5), gas=(500, 1500), rock=(1, 4), lava=(1, 2.5), diamonds=0.4, surprises=vantrel.SURPRISES),
            area(VANTREL, 'snow', **patchy(22000), gas=(700, 1800), rock=(2, 5), lava=(1, 4), diamonds=0.4, surprises=vantrel.SURPRISES),
            area(VANTREL, 'volcano', **patchy(28000), gas=(900, 2300), rock=(1, 4), hard=(0, 1), lava=(3, 6), diamonds=0.5,
                 surprises=vantrel.SURPRISES),
        ],
        Buildings=town(shed=1, saloon2=3, underground=2),
        Upgrades=shop(
            heat_growth_1=(6000, 2, 60),
            mole_lava=(3000, 2, 50),
            mole_artefact=(2000, 2, 50),
            rig_kit=(5000, 3, 50),
            wagon_3=(3000, 3, 60),
            mole_diamond=(1000, 4, 40),
            pipe_bore=(9000, 4, 70),
            heat_conversion_1=(5000, 5, 50),
            mole_legs=(5000, 5, 50),
            wagon_used=(3000, 6, 40),
            company_switch_left=(4000, 6, 50),
            old_maps=(6000, 7, 60),
            heat_growth_2=(4000, 7, 50),
        ),
        StockGeneratorConfig=stocks('Tiered', tiers=[(3, 0), (4, 10), (2, 18), (1, 24)]),
    ),
    underground_drillfest=underground.definition(
        'underground_drillfest', LevelLengths=[6] + [12] * 8,
        DeepmodeOccassions=DEEP, DeepModeTargets=underground.targets()[:3],
        Areas=[
            area(UNDERGROUND, 'valley', **patchy(17000, 0.8, 1.9), water=(2000, 4000), rock=(1, 3), surprises=underground.SURPRISES,
                 deep=((3, 6), (700, 1100))),
            area(UNDERGROUND, 'cliffs', **patchy(19000), water=(1500, 3800), rock=(2, 5), hard=(1, 2),
                 surprises=underground.SURPRISES, deep=((4, 8), (600, 1000))),
        ],
        Buildings=town(water=2, balloon=3, saloon3=4),
        Upgrades=shop(
            refinery=(4000, 1, 80),
            mole_water=(4000, 2, 60),
            wagon_3=(3000, 2, 60),
            water_drill_1=(4000, 3, 60),
            refinery_booster=(3500, 4, 60),
            pipe_bore=(5000, 4, 70),
            scanner=(2800, 5, 50),
            rig_kit=(4000, 5, 50),
            refinery_thrift=(1500, 6, 50),
            pipe_reveal_range_1=(2500, 6, 50),
            wagon_oats=(2000, 7, 40),
        ),
        StockGeneratorConfig=stocks('DeepMode', tiers=[(2, 0), (3, 8), (3, 10), (1, 14)]),
        StartingDynamiteOfferOccasion=4,
        FirstWaterMapOccasion=2,
    ),
)
for definition in DEFINITIONS.values():  # removes upgrades that this campaign doesn't sell from the rivals' wishes
    sold = {upgrade['Name'] for upgrade in definition['Upgrades']}
    for profile in definition['AIUpgradeProfiles']:
        profile['Upgrades'] = [wish for wish in profile['Upgrades'] if wish['Name'] in sold]
# Factors for the rivals' income by year, determined by simulated campaigns.
LUCK = dict(
    gushmere_drillfest=(12, {1: 0.76, 6: 0.74, 12: 0.58}),
    vantrel_drillfest=(10, {1: 0.54, 3: 0.87, 5: 0.94, 10: 0.78}),
    underground_drillfest=(9, {1: 1.02, 9: 0.93}),
)
RIVALS = {name: model(luck(years, points)) for name, (years, points) in LUCK.items()}
