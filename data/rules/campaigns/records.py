"""The records of the rule texts with all their keys; what an author leaves out gets its plain value here."""


def edit(rule, value, tier=0, way=None):
    """Replaces the rule's value, unless another way is named."""
    return dict(Type=way or 'replacement', Name=rule, Value=value, Tier=tier)


def tier(rule, *values, first=0):
    return [edit(rule, value, first + n, 'settier') for n, value in enumerate(values)]


# Rules with tiers can only be replaced, so `more` and `times` don't work for them. Use `tier` instead.
def more(rule, value):
    return edit(rule, value, way='additive')


def times(rule, value):
    return edit(rule, value, way='multiplier')


def point(p):
    return dict(I=p[0], J=p[1])


def corner(p):
    return dict(Position=point(p), OilSupply=0, GasSupply=0, WaterSupply=0, RockAmount=0, HardRockAmount=0, LavaAmount=0,
                DiamondAttractiveness=0)


def area(land, province, oil, gas=(0, 0), water=(0, 0), rock=(0, 0), hard=(0, 0), lava=(0, 0), diamonds=0.0, total=0,
         clamp=(3000, 32000), pull=0.0, surprises=(), deep=None, corners=None, net=None):
    """Pairs are the least and the average; `surprises` multiply the oil of single estates; `deep` holds the least and most
    rock and water of a deep level's stages."""
    rocks, waters = deep or ((0, 0), (0, 0))
    return dict(
        Province=province,
        Vertices=[corner(p) for p in land.corners[province]] if corners is None else corners,
        TriangleIndices=land.net[province] if net is None else net,
        EstatePositions=[point(p) for p in land.estates[province]],
        WaterMapBorderVertices=[point((round(x), round(y))) for x, y in land.outlines[province][::2]],
        MinOilSupply=oil[0], AvgOilSupply=oil[1],
        MinGasSupply=gas[0], AvgGasSupply=gas[1],
        MinWaterSupply=water[0], AvgWaterSupply=water[1],
        MinRockAmount=rock[0], AvgRockAmount=rock[1],
        MinHardRockAmount=hard[0], AvgHardRockAmount=hard[1],
        MinLavaAmount=lava[0], AvgLavaAmount=lava[1],
        AvgDiamonds=diamonds,
        OilRandomizations=list(surprises),
        OilLerpTarget=oil[1], OilLerpFactor=pull,
        MinOilClamp=clamp[0], MaxOilClamp=clamp[1],
        DesiredTotalOil=total,
        DeepModeProvince='deepmode' if deep else '',
        MinRockSupplyPerCheckpoint=rocks[0], MaxRockSupplyPerCheckpoint=rocks[1],
        MinWaterSupplyPerCheckpoint=waters[0], MaxWaterSupplyPerCheckpoint=waters[1],
    )


def patchy(average, poorest=0.35, richest=3):
    """Oil that lies in a few rich regions, with little between them: what was found next door is worth a bidding war. The
    pull leads away from the average. `poorest` and `richest` are the shares of it that estates have at least and at most:
    the last year of a province is played on what nobody wanted, and the first year of a campaign on land that nobody
    chose."""
    return dict(oil=(average * 0.05, average), pull=-1.5, clamp=(average * poorest, average * richest))


def island(oil, gas=0, water=0, rock=0, hard=0, lava=0, province='island'):
    return dict(Seed=0, Empty=False, StartingMoney=0, OilSupply=oil, GasSupply=gas, WaterSupply=water, RockAmount=rock,
                HardRockAmount=hard, LavaAmount=lava, HasDiamond=True, Artifact='', BonusOilWell=False, Province=province)


def upgrade(name, building, price, occasion, rules, rivals=(), after=(), wish=50):
    """`rules` edits the owner's levels, `rivals` the model of a rival who owns it, `wish` is how much rivals want it."""
    return dict(Name=name, Price=price, Building=building, UpgradeRequirements=list(after),
                LevelConfigModifiers=list(rules), AIConfigModifiers=list(rivals), AIPriority=wish, Occasion=occasion)


def profile(name, *upgrades):
    """Who buys these, the first ones first, and nothing else."""
    return dict(Upgrades=[dict(Name=u, Priority=100 - n) for n, u in enumerate(upgrades)], Name=name)


def guy(name, color=''):
    return dict(Name=name, Color=color)


def tenant(name, color, rules=(), campaign=()):
    return dict(Name=name, Guy=guy(name, color), LevelConfigModifiers=list(rules), CampaignConfigModifiers=list(campaign),
                SpecialPowerLocTag=f'special_power_{name}' if rules or campaign else '')


def building(name, who, occasion):
    return dict(Name=name, Guy=who, Occasion=occasion)


def change(tag, rule, *ranges, way='replacement', tier=0, percent=False):
    """A saloon deal's edit; one range for each size of the deal."""
    return dict(LzTag=tag, Type=way, Name=rule, MinValues=[r[0] for r in ranges], MaxValues=[r[1] for r in ranges],
                Tier=tier, IsPercentage=percent)


def offer(name, who, chance, occasion, prices, changes, areas=()):
    return dict(Localization=name, Name=name, Guy=who, Chance=chance, StartingOccasion=occasion,
                AreaPriceModifiers=list(areas), MinPrices=[p[0] for p in prices], MaxPrices=[p[1] for p in prices],
                LevelModifiers=list(changes))


def artifact(name, province, low, high):
    """The trader pays a good half of what he asks."""
    return dict(Name=name, Province=province, MinBuyPrice=low * 0.5, MaxBuyPrice=high * 0.7, MinSellPrice=low,
                MaxSellPrice=high, PriceRounding=50)


def target(depth, money, stocks, second, second_money, second_stocks, *rivals):
    return dict(PrimaryDepthTarget=depth, SecondaryDepthTarget=second, PrimaryMoneyReward=money,
                PrimaryStockReward=stocks, SecondaryMoneyReward=second_money, SecondaryStockReward=second_stocks,
                AIDepthRanges=[dict(minDepth=a, maxDepth=b) for a, b in rivals])


# All fields of a definition with their default values.
PLAIN = dict(
    Name='', Story='', Map='', IsExpert=False, HasExclusiveOffers=False,
    TenantStartingMoney=0, LevelStartingMoney=2000, DeepModeStartingMoney=0, DeepModeTargets=[],
    LevelConfigName='', DeepModeLevelConfigName='', LevelLengths=[],
    AIConfigName='', AIUpgradePreferences=[], AIUpgradePreferenceAdd=0, AIUpgradeProfiles=[],
    LoanUnitSize=1000, LoanInterest=0.02, LoanInterestPerUnit=0.04, MaxBankruptOccasions=3,
    LandAuctionConfig=dict(BidStart=2000, BidThresholds=[0, 5500, 11500], BidIncrements=[1000, 2000, 3000]),
    Areas=[], BonusIslandInput=None, BonusIslandProvince='', BonusIslandLocation=point((0, 0)),
    ShouldGiftBonusIslandWhenWon=False,
    PossibleTenants=[], NumPlayers=4, Guys=[], Buildings=[], Upgrades=[], SkippedUpgradeTutorials=[],
    StockExchange='', StockGeneratorConfig=None,
    SaloonOffers=[], FirstHigherLowerOccasion=1, HigherLowerPrizes=[], HigherLowerCosts=[], NumHigherLowerCards=5,
    DiceGameCosts=[], MaxDiceGamesPerOccassion=3,
    DiamondPricesMin=[], DiamondPricesMax=[], DiamondPriceVarietyFactors=None, DiamondPriceRounding=0,
    Artifacts=[], UndergroundMarketSize=0, UndergroundBadOfferResetChance=0, ArtifactSellerNames=[],
    DeepmodeOccassions=[], DynamiteOfferMinPrice=0, DynamiteOfferMaxPrice=0, DynamiteOffetPriceIncrease=0,
    DynamiteOfferMinAmount=0, DynamiteOfferMaxAmount=0, StartingDynamiteOfferOccasion=-1,
    FirstWaterMapOccasion=0, WaterTestDrillMaxCount=0, WaterTestDrillPrices=[], WaterTestDrillPriceMultiplier=1,
    CompanySwitchAvailableOccasion=0, FreeDynamitePerLevel=0,
    EstateGeneratorConfig=dict(Type='Classic', EstateDistanceFactor=0, EstateDistanceWeight=1, NumAveragingRounds=1,
                               MultiplayerConfig=None),
)


def campaign(**said):
    unknown = said.keys() - PLAIN.keys()
    if unknown:
        raise KeyError(f'no such keys: {unknown}')
    record = {key: said.get(key, value) for key, value in PLAIN.items()}
    # The names of all people who keep a building or offer deals in the saloon, without duplicates.
    names = dict.fromkeys(one['Guy'] for one in record['Buildings'] + record['SaloonOffers'])
    return record | dict(Guys=[guy(name) for name in names])


def stocks(kind, first=0, tiers=()):
    return dict(Type=kind, FirstLevel=first, DeepModeStocks=[], TierSizes=[t[0] for t in tiers],
                StockAmounts=[t[1] for t in tiers])
