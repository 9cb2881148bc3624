/*
 * Turns a seed and the rules into a filled LevelData: rocks, lava, wells, finds and buyers.
 * GenerateLevelData runs the steps in a fixed order, and they share one LevelData and one random
 * generator, so a step that is added, dropped or moved changes what is drawn after it. The order
 * also follows from geometry: lava melts rock that already lies there, then wells and the artefact
 * look for room beside the existing lava and wells. The replay version decides which steps run,
 * which keeps the land of older replays the same.
 */
#include <algorithm>
#include <stdexcept>

#include "core/level/LevelConfig.hpp"
#include "core/level/LevelGen.hpp"
#include "core/level/PlayableRules.hpp"
#include "core/level/RuleVersions.hpp"
#include "core/maths/Collision.hpp"
#include "core/maths/Seeds.hpp"
#include "core/maths/TMath.hpp"

namespace Gushmere::LevelGen {

namespace {

// Throws if the land would contain too many objects. The limits are far above what any usual land contains.
void Limit(int64_t amount, int64_t most, const char* what) {
    // The limit itself is still allowed: 20000 nodes pass, 20001 throw. Callers multiply in 64
    // bits before the call, so a huge product can't wrap around and slip under the limit.
    if (amount > most) throw UnplayableRules(std::string("the land has too many ") + what);
}
// These bounds hold for one call or one check each, not for the sum over a level. Rocks and hard
// rocks, for instance, may each have up to mostNodes nodes.
constexpr int64_t mostNodes = 20000;
constexpr int64_t mostWells = 1000;
constexpr int64_t mostArtifactTries = 10000;
constexpr int mostPositionTries = 1000;  // limits the search, since a narrow field may have no free place

void CheckInput(const LevelConfig& config, const LevelGenConfig& genConfig, const LevelGenInput& input) {
    // The worst case counts, in which each pool uses all its attempts. A negative number of
    // attempts counts as zero, since the loop in GenerateLava wouldn't run either.
    Limit(int64_t{input.LavaAmount} * std::max(genConfig.LavaMaxAttempts, 0), mostNodes, "lava pools");
    Limit(genConfig.ArtifactGenAttempts, mostArtifactTries, "tries for an artefact");
    Limit(genConfig.CompanyNumFluctuators, 1000, "waves in a price");
    // A lava formation without a growth step is a single node and has no triangles.
    // GenerateSlither would drop it, and GenerateLava would find no first shape to take.
    if (input.LavaAmount > 0 && genConfig.LavaSegmentSize < 1)
        throw std::invalid_argument("The size of lava must be positive.");
    // GenerateCompanies reads CompanySwitchAvailable at the index of each buyer, so the list needs
    // at least as many entries as there are buyers.
    if (genConfig.CompanyAmount > config.CompanySwitchAvailable.Count()) {
        throw std::invalid_argument("The ground has more buyers than the rules.");
    }
}

// Declared here because GenerateLevelData calls it, while its definition stands with the other
// price functions further down.
void RedrawPrices(LevelData& data, const LevelGenConfig& genConfig, uint64_t seed);

}  // namespace

// Returns the state of the generator after the last draw, or the input's own seed for an empty
// level. The same input, rules and replay version give the same land, as long as the number and
// order of the draws stay the same.
uint64_t GenerateLevelData(LevelData& data, const LevelConfig& config, const LevelGenConfig& genConfig,
                           const LevelGenInput& input, int replayVersion) {
    data.SourceLevelGenConfig = genConfig;
    data.SourceLevelGenInput = input;
    // An empty level skips the checks and all generation. It keeps its source data and counts as
    // initialized, but its money isn't set from the input.
    if (input.Empty) {
        data.Initialized = true;
        return input.Seed;
    }
    RequirePlayable(input);
    CheckInput(config, genConfig, input);
    // Bonus wells, hard rocks and water wells all take random draws. Older replays must skip these
    // steps entirely, since even one extra draw would shift the rest of their land.
    const bool modern = Includes(replayVersion, RuleChange::LandHoldsWater);
    const LayerInput layer = LayerInput::FromTopLayer(genConfig, input, config);
    LCPrng random = LCPrng::GushmereClassic(input.Seed);
    data.Money = Fix64(input.StartingMoney);
    // Must stay the first step that draws, because BonusWellOil repeats exactly these draws from a
    // fresh generator. Besides, the bonus well is placed without a look at other wells; the later
    // ones keep clear of it.
    if (modern && input.BonusOilWell) GenerateBonusWell(data, config, genConfig, random, layer, ResourceType::Oil);
    GenerateRocks(data, config, genConfig, random, layer);
    if (modern) GenerateHardRocks(data, config, genConfig, random, layer);
    // Comes after both kinds of rock, so that it can melt them, and before the wells, which test
    // their circles against the finished lava.
    GenerateLava(data, config, genConfig, random, layer);
    GenerateOilWells(data, config, genConfig, random, layer);
    GenerateGasWells(data, config, genConfig, random, layer);
    if (modern) GenerateWaterWells(data, config, genConfig, random, layer);
    GenerateDiamonds(data, config, genConfig, random, input);
    GenerateArtifacts(data, config, genConfig, random, input, layer);
    GenerateCompanies(data, config, genConfig, random, replayVersion);
    // Replaces the prices that GenerateCompanies has just drawn. Those first draws still take
    // place, and the new ones come from a separate generator, so the returned seed doesn't depend
    // on this rule.
    if (Includes(replayVersion, RuleChange::OwnPricesEachYear)) RedrawPrices(data, genConfig, input.Seed);
    // Has to wait until the lava has melted its share, since it makes one flag for each triangle
    // that is left in a hard rock.
    PrepareHardRocksFound(data);
    data.Initialized = true;
    return random.Seed;
}

// Builds one list for each hard rock, in the order of HardRockWells, with one flag for each of its
// triangles, all false at first. Removing rocks or triangles afterwards would break this match of
// indices.
void PrepareHardRocksFound(LevelData& data) {
    data.HardRockWellsFound.emplace();
    for (const auto& rock : data.HardRockWells) data.HardRockWellsFound->emplace_back(rock->Rocks.size(), false);
}

// --- Rocks and lava

void CheckRockCount(int amount, const FormationShape& shape) {
    // A formation has its first node and, on average, SegmentSize grown ones. With 10 formations
    // and a SegmentSize of 4, that makes 10 * (4 + 1) = 50 nodes.
    Limit(int64_t{amount} * (int64_t{std::max(shape.SegmentSize, 0)} + 1), mostNodes, "rocks");
}

// Creates rock formations. Each is a chain of nodes that grows in both directions from its first node. A node has a top
// and a bottom point, and two triangles connect each pair of neighbours.
Formations GenerateSlither(const LevelConfig& config, LCPrng& random, int amount, const FormationShape& shape) {
    // Runs before anything is allocated. It also keeps the product of amount and SegmentSize in
    // the loop below within the range of an int.
    CheckRockCount(amount, shape);
    struct Node {
        GamePosition Position;
        Fix32 Thickness;
        // The index of the formation to which the node belongs. Grown nodes inherit it, and it
        // later selects the entry in Shapes.
        int Owner;
        int Beside[2] = {-1, -1};  // the indices of the left and right neighbours; -1 if none
        GamePosition Top{};
        GamePosition Bottom{};
    };
    std::vector<Node> nodes;
    const Fix32 reach = config.LevelHalfWidth - shape.GameEdgePadding;
    // Lays down the first node of each formation, so that node k belongs to formation k. All later
    // nodes are appended behind these.
    for (int owner = 0; owner < amount; ++owner) {
        const Fix32 i = random.Range(-reach, reach);
        const Fix32 j = random.Range(shape.MinDepth, shape.MaxDepth - shape.GameEdgePadding);
        const Fix32 thickness = random.Range(shape.ThicknessMin, shape.ThicknessMax);
        nodes.push_back({{i, j}, thickness, owner});
    }

    constexpr std::array directions = {-1, 1};
    // The steps are shared by all formations. Each step picks any node so far and extends the
    // chain that contains it, so long chains tend to grow further, and some first nodes may stay
    // alone.
    for (int step = 0; step < amount * shape.SegmentSize; ++step) {
        int end = random.IntRange(Fix32::Zero(), Fix32(static_cast<int>(nodes.size()) - 1));
        const int direction = random.ChooseFromArray(directions);
        // Maps the direction -1 to index 0, the left neighbour, and 1 to index 1, the right one.
        // The loop below then follows the links to the end of the chain on that side, so a node
        // never gets two neighbours on one side.
        const int side = direction > 0;
        while (nodes[static_cast<size_t>(end)].Beside[side] >= 0) end = nodes[static_cast<size_t>(end)].Beside[side];
        // This reference is valid only until the push_back below, which may move the nodes. For
        // this reason the link to the new node is written first, with the current size as its
        // future index.
        Node& last = nodes[static_cast<size_t>(end)];
        // Only the horizontal offset is mirrored by the direction. The vertical one has the same
        // range on both sides.
        const Fix32 i = last.Position.I + direction * random.Range(shape.DeltaIMin, shape.DeltaIMax);
        const Fix32 j = last.Position.J + random.Range(shape.DeltaJMin, shape.DeltaJMax);
        Node grown = {{i, j}, random.Range(shape.ThicknessMin, shape.ThicknessMax), last.Owner};
        grown.Beside[1 - side] = end;
        last.Beside[side] = static_cast<int>(nodes.size());
        nodes.push_back(grown);
    }

    // The outline points are drawn after all chains are complete. Depth grows downwards, so the
    // top point has the smaller J. Moving these draws into the growth loop would change the land
    // of every seed.
    for (Node& node : nodes) {
        node.Top.I = node.Position.I + random.Range(shape.SidesIMin, shape.SidesIMax);
        node.Top.J = node.Position.J - random.Range(shape.ThicknessMin2, node.Thickness);
        node.Bottom.I = node.Position.I + random.Range(shape.SidesIMin, shape.SidesIMax);
        node.Bottom.J = node.Position.J + random.Range(shape.ThicknessMin2, node.Thickness);
    }

    Formations result;
    result.Shapes.resize(static_cast<size_t>(std::max(amount, 0)));
    for (const Node& node : nodes) {
        // Looks only to the right, so each pair of neighbours is joined once. The right end of a
        // chain has nothing to add.
        if (node.Beside[1] < 0) continue;
        const Node& right = nodes[static_cast<size_t>(node.Beside[1])];
        auto& triangles = result.Shapes[static_cast<size_t>(node.Owner)];
        // The two triangles share the diagonal from the right node's bottom to this node's top and
        // together fill the area between the nodes. A chain of 3 nodes has 2 pairs, which give 4
        // triangles and 4 outline segments. The outline runs along top and bottom and leaves the
        // two ends open.
        triangles.push_back({right.Bottom, node.Top, node.Bottom});
        triangles.push_back({right.Bottom, node.Top, right.Top});
        result.OutlineSegments.push_back({right.Bottom, node.Bottom});
        result.OutlineSegments.push_back({right.Top, node.Top});
    }
    // Drops the formations that never grew. Fewer shapes than asked for may remain, and from here
    // on an index in Shapes no longer equals the node's Owner.
    std::erase_if(result.Shapes, [](const auto& triangles) { return triangles.empty(); });
    return result;
}

// Soft and hard rocks share all these settings and differ only in the minimum depth that the
// caller passes. VerticalFactor isn't set here; callers that use GenerateCross must fill it in.
FormationShape RockShape(const LevelGenConfig& genConfig, Fix32 minDepth, const LayerInput& layer) {
    FormationShape shape;
    shape.SegmentSize = genConfig.RockSegmentSize;
    shape.GameEdgePadding = genConfig.RockGameEdgePadding;
    shape.DeltaIMin = genConfig.RockDeltaIMin;
    shape.DeltaIMax = genConfig.RockDeltaIMax;
    shape.DeltaJMin = genConfig.RockDeltaJMin;
    shape.DeltaJMax = genConfig.RockDeltaJMax;
    shape.SidesIMin = genConfig.RockSidesIMin;
    shape.SidesIMax = genConfig.RockSidesIMax;
    shape.ThicknessMin = genConfig.RockThicknessMin;
    shape.ThicknessMax = genConfig.RockThicknessMax;
    shape.ThicknessMin2 = genConfig.RockThicknessMin2;
    // The deeper of the two bounds wins. If a layer starts at 300 and the minimum depth is 100,
    // the first nodes start at 300 or below.
    shape.MinDepth = std::max(layer.StartingDepth, minDepth);
    shape.MaxDepth = layer.EndingDepth;
    return shape;
}

namespace {
// The counterpart of RockShape for lava. The minimum depth comes from the rules here, as there is
// only one kind of lava.
FormationShape LavaShape(const LevelGenConfig& genConfig, const LayerInput& layer) {
    FormationShape shape;
    shape.SegmentSize = genConfig.LavaSegmentSize;
    shape.GameEdgePadding = genConfig.LavaGameEdgePadding;
    shape.DeltaIMin = genConfig.LavaDeltaIMin;
    shape.DeltaIMax = genConfig.LavaDeltaIMax;
    shape.DeltaJMin = genConfig.LavaDeltaJMin;
    shape.DeltaJMax = genConfig.LavaDeltaJMax;
    shape.SidesIMin = genConfig.LavaSidesIMin;
    shape.SidesIMax = genConfig.LavaSidesIMax;
    shape.ThicknessMin = genConfig.LavaThicknessMin;
    shape.ThicknessMax = genConfig.LavaThicknessMax;
    shape.ThicknessMin2 = genConfig.LavaThicknessMin2;
    shape.MinDepth = std::max(layer.StartingDepth, genConfig.LavaMinDepth);
    shape.MaxDepth = layer.EndingDepth;
    return shape;
}
}  // namespace

// A hard rock enters both lists as the same shared object, so a change to its triangles shows in
// both. The triangles are moved out of the formations, and the outline segments aren't kept for
// rocks.
void AddRocks(LevelData& data, Formations formations, bool hard) {
    for (auto& triangles : formations.Shapes) {
        data.RockWells.push_back(std::make_shared<RockWell>(std::move(triangles), hard));
        if (hard) data.HardRockWells.push_back(data.RockWells.back());
    }
}

void GenerateRocks(LevelData& data, const LevelConfig& config, const LevelGenConfig& genConfig, LCPrng& random,
                   const LayerInput& layer) {
    const FormationShape shape = RockShape(genConfig, genConfig.RockMinDepth, layer);
    // Without rocks, nothing is drawn and the generator stays where it is.
    if (layer.RockAmount > 0) AddRocks(data, GenerateSlither(config, random, layer.RockAmount, shape), false);
}

void GenerateHardRocks(LevelData& data, const LevelConfig& config, const LevelGenConfig& genConfig, LCPrng& random,
                       const LayerInput& layer) {
    const FormationShape shape = RockShape(genConfig, genConfig.HardRockMinDepth, layer);
    if (layer.HardRockAmount > 0) AddRocks(data, GenerateSlither(config, random, layer.HardRockAmount, shape), true);
}

namespace {

template <class A, class B>
bool BoxesMeet(const A& a, const B& b) {
    // A cheap first test before triangles are compared pair by pair. It works for any two types
    // with Left, Right, Top and Bottom, such as lava and rock.
    return Collision::AABBIntersection(a.Left, a.Right, a.Top, a.Bottom, b.Left, b.Right, b.Top, b.Bottom);
}

bool MeetsAny(const Triangle& triangle, const std::vector<Triangle>& others) {
    return std::any_of(others.begin(), others.end(),
                       [&](const Triangle& other) { return Collision::TrianglesIntersect(triangle, other); });
}

bool MeetsLava(const LevelData& data, const LavaWell& pool) {
    return std::any_of(data.LavaWells.begin(), data.LavaWells.end(), [&](const LavaWell& other) {
        // Pools whose boxes are apart skip the comparison of each triangle with each other one,
        // which is the costly part.
        return BoxesMeet(pool, other) && std::any_of(pool.Lavas.begin(), pool.Lavas.end(),
                                                     [&](const Triangle& part) { return MeetsAny(part, other.Lavas); });
    });
}

// Removes the rock that the lava touches. The remaining rock keeps its bounding box.
void MeltRocks(LevelData& data, const LavaWell& pool) {
    for (const auto& rock : data.RockWells) {
        if (!BoxesMeet(pool, *rock)) continue;
        // Changes the shared rock itself, so a hard rock loses the same triangles in HardRockWells
        // without a second pass.
        std::erase_if(rock->Rocks, [&](const Triangle& part) { return MeetsAny(part, pool.Lavas); });
    }
    const auto molten = [](const auto& rock) { return rock->Rocks.empty(); };
    // Both lists must drop the rocks that have melted completely. If only one did, a hard rock
    // without triangles would stay behind in the other.
    std::erase_if(data.RockWells, molten);
    std::erase_if(data.HardRockWells, molten);
}

// Cuts each triangle in two, at the middle of its longest side.
std::vector<Triangle> Halved(const std::vector<Triangle>& triangles) {
    std::vector<Triangle> halves;
    halves.reserve(triangles.size() * 2);
    // Take the corners (0,0), (4,0) and (0,3). The squared sides are 16, 25 and 9, so the second
    // is the longest. Its middle is (2,1.5), and the halves are (0,0), (4,0), (2,1.5) and (0,0),
    // (0,3), (2,1.5). Squares are enough to compare lengths, which saves the roots.
    for (const auto& [p1, p2, p3] : triangles) {
        const Fix64 side1 = p1.DistanceToSquared(p2);
        const Fix64 side2 = p2.DistanceToSquared(p3);
        const Fix64 side3 = p3.DistanceToSquared(p1);
        // Starts with the third side as the longest; the tests below replace it if another side is
        // at least as long. On a tie the earlier side wins, so the result is always the same.
        GamePosition a = p3, b = p1, opposite = p2;
        if (side1 >= side2 && side1 >= side3) {
            a = p1, b = p2, opposite = p3;
        } else if (side2 >= side3) {
            a = p2, b = p3, opposite = p1;
        }
        const GamePosition middle = (a + b) / Fix32::Two();
        halves.push_back({opposite, a, middle});
        halves.push_back({opposite, b, middle});
    }
    return halves;
}

}  // namespace

void GenerateLava(LevelData& data, const LevelConfig& config, const LevelGenConfig& genConfig, LCPrng& random,
                  const LayerInput& layer) {
    // Each pool has LavaMaxAttempts tries to find a place apart from the earlier pools. If all of
    // them fail, the level simply has one pool fewer. Failed tries use up random draws too.
    const FormationShape shape = LavaShape(genConfig, layer);
    for (int k = 0; k < layer.LavaAmount; ++k) {
        for (int attempt = 0; attempt < genConfig.LavaMaxAttempts; ++attempt) {
            Formations formations = GenerateSlither(config, random, 1, shape);
            // Taking the first shape relies on a LavaSegmentSize of at least 1, which CheckInput
            // demands. This pool serves only for the tests and the melting, so it needs no
            // outline.
            const LavaWell pool(std::move(formations.Shapes.at(0)), {});
            if (MeetsLava(data, pool)) continue;
            MeltRocks(data, pool);
            // The stored pool covers the same area with twice as many triangles. Halving only now
            // keeps the tests above on the smaller number of triangles.
            data.LavaWells.emplace_back(Halved(pool.Lavas), std::move(formations.OutlineSegments));
            break;
        }
    }
}

bool LavaIntersectsCircle(const LevelData& data, GamePosition position, Fix32 radius) {
    return std::any_of(data.LavaWells.begin(), data.LavaWells.end(), [&](const LavaWell& pool) {
        // Compares the circle with the pool's box first, and with the single triangles only if
        // that succeeds. The caller chooses the radius, so wells and artefacts share this test.
        return Collision::CircleAABBIntersection(position.I, position.J, radius, pool.Left, pool.Right, pool.Top,
                                                 pool.Bottom) &&
               std::any_of(pool.Lavas.begin(), pool.Lavas.end(), [&](const Triangle& part) {
                   return Collision::TriangleCircleIntersect(part, position, radius);
               });
    });
}

// --- Wells

namespace {

// Returns a pointer to a member, with which AddWell can fill any fluid through the same code.
// Resources without a case of their own count as oil.
Fix64 Container::*FluidOf(ResourceType resource) {
    switch (resource) {
        case ResourceType::Gas:
            return &Container::Gas;
        case ResourceType::Water:
            return &Container::Water;
        case ResourceType::Petrol:
            return &Container::Petrol;
        default:
            return &Container::Oil;
    }
}

Well& AddWell(LevelData& data, const LevelConfig& config, const LevelGenConfig& genConfig, LCPrng& random,
              GamePosition position, Fix32 radius, Fix64 Container::*fluid) {
    // Counts the wells before adding one, so a runaway search stops here with an exception.
    Limit(data.Wells.Count(), mostWells, "wells");
    Well& well = data.Wells.Add(config, position, radius);
    // The well starts full with this one fluid: its supply equals what its storage can hold.
    // PreviousSupply is copied afterwards, so that the two agree at the start.
    well.Supply.*fluid = well.Storage.*fluid;
    well.PreviousSupply = well.Supply;
    GenerateWellShape(well, genConfig, random);
    return well;
}

// Tells GenerateWells what to place: the fluid, the total supply to reach and the range of radii.
// FirstIsVisible asks for a first well near the surface, which only oil does here.
struct WellKind {
    Fix64 Container::*Fluid;
    Fix64 Target;
    Fix32 MinRadius;
    Fix32 MaxRadius;
    bool FirstIsVisible = false;
};

GamePosition DrawWellPosition(const LevelData& data, const LevelConfig& config, const LevelGenConfig& genConfig,
                              LCPrng& random, const LayerInput& layer, bool firstIsVisible) {
    const Fix32 padding = genConfig.WellGameEdgePadding;
    const Fix32 reach = config.LevelHalfWidth - padding;
    GamePosition position;
    for (int attempt = 0; attempt < mostPositionTries; ++attempt) {
        position.I = random.Range(-reach, reach);
        // Applies only while the level has no well at all, so a bonus well placed earlier switches
        // it off. The depth then ranges from the padding to the part of the level that is visible
        // at the start, whatever the layer's bounds are.
        if (firstIsVisible && genConfig.GuaranteeVisibleWell && data.Wells.Empty()) {
            const Fix32 visible = config.GroundVisibilityStartFactor * config.LevelHeight;
            position.J = random.Range(padding, std::min(config.LevelHeight - padding, visible));
        } else {
            position.J = random.Range(layer.StartingDepth + padding, layer.EndingDepth - padding);
        }
        // Rejects the two upper corners, where the buyers stand. With a half width of 400 and
        // paddings of 100 and 50, the position (350, 40) is drawn again, since 350 > 300 and 40 <
        // 50, while (350, 60) is kept. After the last try, the position is returned even if it
        // lies there.
        const bool underCompany = Fix32::Abs(position.I) > config.LevelHalfWidth - genConfig.WellCompanyIPadding &&
                                  position.J < genConfig.WellCompanyJPadding;
        if (!underCompany) break;
    }
    return position;
}

void GenerateWells(LevelData& data, const LevelConfig& config, const LevelGenConfig& genConfig, LCPrng& random,
                   const LayerInput& layer, const WellKind& kind) {
    // The target shrinks on successful attempts as well. A target of 1000 is 999.5 after one
    // attempt and about 606 after a thousand. The wells may therefore hold less than the supply
    // asked for, or more, since the last one counts in full.
    const Fix64 shrink(0.9995f);  // shrinks the well after each attempt, so that the search always ends
    Fix64 target = kind.Target;
    Fix64 generated;
    while (generated < target) {
        target = target * shrink;
        const GamePosition position = DrawWellPosition(data, config, genConfig, random, layer, kind.FirstIsVisible);
        const Fix32 room = MaxWellRadiusAt(data, config, genConfig, position, layer);
        // Too little room costs one attempt but no draw for a radius. Past this test, the radius
        // is also capped by the room, so the well can't overlap another one or leave the layer.
        if (room < kind.MinRadius) continue;
        const Fix32 radius = random.Range(kind.MinRadius, std::min(kind.MaxRadius, room));
        // Has to follow the draw of the radius, since MaxWellRadiusAt knows nothing of lava.
        if (LavaIntersectsCircle(data, position, radius)) continue;
        generated += AddWell(data, config, genConfig, random, position, radius, kind.Fluid).Supply.*kind.Fluid;
    }
}

// Throws if the factor isn't positive, since the number of wells would then grow without limit.
void CheckFactor(const char* name, Fix32 factor, Fix64 supply) {
    if (supply <= 0 || factor > 0) return;
    throw std::invalid_argument(std::string(name) + " must be positive.");
}

Fix32 RadiusForSupply(Fix64 supply, Fix32 wellFactor, Fix32 factor, Fix32 exponent) {
    // The largest radius grows with a power of the supply. For a supply of 800, a wellFactor of 2,
    // an exponent of 0.5 and a factor of 1.5, it is 1.5 * 20 = 30.
    return factor * Fix32::Pow(Fix32(supply / Fix64(wellFactor)), exponent);
}

}  // namespace

void GenerateOilWells(LevelData& data, const LevelConfig& config, const LevelGenConfig& genConfig, LCPrng& random,
                      const LayerInput& layer) {
    const Fix64 supply(layer.OilSupply);
    // Comes before the division by the same factor below, so a supply with a factor of zero ends
    // in a clear message.
    CheckFactor("WellOilFactor", config.WellOilFactor, supply);
    // Oil uses a square root where gas and water have an exponent from the rules. A supply of 900
    // with a WellOilFactor of 1 and a WellMaxOilFactor of 0.5 allows radii up to 15.
    const Fix32 largest = genConfig.WellMaxOilFactor * Fix64::Sqrt32(supply / Fix64(config.WellOilFactor));
    GenerateWells(data, config, genConfig, random, layer,
                  {&Container::Oil, supply, layer.OilWellMinRadius, largest, true});
}

void GenerateGasWells(LevelData& data, const LevelConfig& config, const LevelGenConfig& genConfig, LCPrng& random,
                      const LayerInput& layer) {
    const Fix64 supply(layer.GasSupply);
    CheckFactor("WellGasFactor", config.WellGasFactor, supply);
    const Fix32 largest =
        RadiusForSupply(supply, config.WellGasFactor, genConfig.WellMaxGasFactor, genConfig.WellMaxGasExponent);
    GenerateWells(data, config, genConfig, random, layer, {&Container::Gas, supply, layer.GasWellMinRadius, largest});
}

void GenerateWaterWells(LevelData& data, const LevelConfig& config, const LevelGenConfig& genConfig, LCPrng& random,
                        const LayerInput& layer) {
    const Fix64 supply(layer.WaterSupply);
    CheckFactor("WellWaterFactor", config.WellWaterFactor, supply);
    const Fix32 largest =
        RadiusForSupply(supply, config.WellWaterFactor, genConfig.WellMaxWaterFactor, genConfig.WellMaxWaterExponent);
    GenerateWells(data, config, genConfig, random, layer,
                  {&Container::Water, supply, layer.WaterWellMinRadius, largest});
}

namespace {

// Shared by BonusWellOil and GenerateBonusWell, whose results would differ if they used separate
// ranges.
constexpr int leastBonusOil = 20, mostBonusOil = 45;  // the range of the bonus oil well's radius

struct BonusWell {
    GamePosition Position;
    Fix32 Radius;
};

BonusWell DrawBonusWell(LCPrng& random, Fix32 least, Fix32 most) {
    // Draws I, J and the radius in this order and tests nothing, so the well may lie on anything
    // that already exists. Callers place it before everything else.
    const Fix32 i = random.Range(Fix32(-250), Fix32(250));
    const Fix32 j = random.Range(Fix32(70), Fix32(115));
    return {{i, j}, random.Range(least, most)};
}

}  // namespace

// Tells how much oil the bonus well of a seed will hold, without generating the level. It repeats
// the first draws of GenerateLevelData and reads the storage, which AddWell would fill completely.
// A draw inserted before the bonus well would make the answer wrong.
Fix64 BonusWellOil(const LevelConfig& config, uint64_t seed) {
    LCPrng random = LCPrng::GushmereClassic(seed);
    const BonusWell well = DrawBonusWell(random, Fix32(leastBonusOil), Fix32(mostBonusOil));
    return Well(config, well.Position, well.Radius).Storage.Oil;
}

void GenerateBonusWell(LevelData& data, const LevelConfig& config, const LevelGenConfig& genConfig, LCPrng& random,
                       const LayerInput& layer, ResourceType resource) {
    Fix32 least(leastBonusOil);
    Fix32 most(mostBonusOil);
    // Gas and water take their radii from the layer. Every other resource keeps the fixed range,
    // the one that BonusWellOil assumes.
    if (resource == ResourceType::Gas) least = layer.GasWellMinRadius, most = layer.GasWellMaxRadius;
    if (resource == ResourceType::Water) least = layer.WaterWellMinRadius, most = layer.WaterWellMaxRadius;
    const BonusWell well = DrawBonusWell(random, least, most);
    AddWell(data, config, genConfig, random, well.Position, well.Radius, FluidOf(resource));
}

void GenerateWellShape(Well& well, const LevelGenConfig& genConfig, LCPrng& random) {
    if (!well.Corners.empty()) throw std::logic_error("Well already has corners.");
    const int corners = random.ChooseFromArray(genConfig.WellNumCorners.Values());
    const Fix32 start = random.Range(genConfig.WellMinStartingAngle, genConfig.WellMaxStartingAngle);
    // Corners are spread around a full turn and then shifted. With 4 corners, a start of 0 and no
    // shift, the angles are -180, -90, 0 and 90 degrees. An offset factor below 0.5 keeps
    // neighbouring corners in order.
    const Fix32 step = Fix32::Pi2() / corners;
    Limit(corners, 1000, "corners of a well");
    for (int c = 0; c < corners; ++c) {
        const Fix32 offset = c + random.Range(-genConfig.WellAngleOffsetFactor, genConfig.WellAngleOffsetFactor);
        const Fix32 angle = start + offset * step - Fix32::Pi();
        // The corners lie at most one radius from the centre, given a WellEdgeLengthFactor of at
        // most 1. The outline then stays inside the circle with which overlaps are tested.
        const Fix32 length = random.Range(genConfig.WellEdgeLengthFactor, Fix32::One()) * well.Radius;
        // Fixed-point sine and cosine are rounded, so the direction is normalized before it is
        // scaled.
        const GamePosition direction = {Fix32::Cos(angle), Fix32::Sin(angle)};
        well.Corners.push_back(well.Position + direction.Normalized() * length);
    }
    well.BorderThickness = genConfig.WellMinBorderThickness;
    // Looks at the storage and not at the supply, so it depends on the well's capacity, whichever
    // fluid it holds. Smaller wells keep the minimum thickness.
    if (well.Storage.Oil >= 150 && well.Storage.Gas >= 150) {
        well.BorderThickness =
            Fix32(random.IntRange(genConfig.WellMinBorderThickness, genConfig.WellMaxBorderThickness));
    } else {
        random.Next();  // keeps the number of random draws the same in both branches
    }
}

Fix32 MaxWellRadiusAt(const LevelData& data, const LevelConfig& config, const LevelGenConfig& genConfig,
                      GamePosition position, const LayerInput& layer) {
    // Takes the shortest way to a side of the level or to the top or bottom of the layer, scaled
    // by the fit factor, and then the gap to each well. With distances of 50, 200, 750 and 800 and
    // a factor of 0.9, the room is 45; a well of radius 30 at distance 60 lowers it to 30. Inside
    // another well the result is negative, which callers reject as too small.
    Fix32 room = std::min({position.I + config.LevelHalfWidth, config.LevelHalfWidth - position.I,
                           position.J - layer.StartingDepth, layer.EndingDepth - position.J}) *
                 genConfig.WellMaxRadiusFitFactor;
    for (const Well& well : data.Wells) room = std::min(room, well.Position.DistanceTo(position) - well.Radius);
    return room;
}

// --- Collectables and buyers

namespace {
GamePosition DrawFindPosition(const LevelConfig& config, LCPrng& random, Fix32 padding) {
    const Fix32 reach = config.LevelHalfWidth - padding;
    const Fix32 i = random.Range(-reach, reach);
    return {i, random.Range(padding, config.LevelHeight - padding)};
}
}  // namespace

void GenerateDiamonds(LevelData& data, const LevelConfig& config, const LevelGenConfig& genConfig, LCPrng& random,
                      const LevelGenInput& input) {
    // Without a diamond nothing is drawn, so this flag also shifts the artefact and the buyers'
    // first prices.
    if (!input.HasDiamond) return;
    data.Diamonds.Add().Position = DrawFindPosition(config, random, genConfig.DiamondGameEdgePadding);
}

void GenerateArtifacts(LevelData& data, const LevelConfig& config, const LevelGenConfig& genConfig, LCPrng& random,
                       const LevelGenInput& input, const LayerInput& layer) {
    if (input.Artifact.empty()) return;
    GamePosition position;
    // The search ends at the first place that is clear of lava and has more room than the
    // artefact's radius. If no attempt succeeds, the last position drawn is used, so an artefact
    // named in the input always appears.
    for (int attempt = 0; attempt < genConfig.ArtifactGenAttempts; ++attempt) {
        position = DrawFindPosition(config, random, genConfig.ArtifactGameEdgePadding);
        if (LavaIntersectsCircle(data, position, config.ArtifactRadius)) continue;
        if (MaxWellRadiusAt(data, config, genConfig, position, layer) > config.ArtifactRadius) break;
    }
    LevelArtifact& artifact = data.Artifacts.Add();
    artifact.Position = position;
    artifact.Name = input.Artifact;
}

namespace {

// Chooses a buyer's price curves at random. Up to version 13 of the rules, there are no curves for petrol and water.
void DrawPrices(Company& company, const LevelGenConfig& genConfig, LCPrng& random, bool modern) {
    // The levels around which the prices move are drawn first, then the waves one by one. Replays
    // depend on this order.
    company.OilEquilibrium = random.Range(genConfig.CompanyOilMinEquilibrium, genConfig.CompanyOilMaxEquilibrium);
    if (modern) {
        company.PetrolEquilibrium =
            random.Range(genConfig.CompanyPetrolMinEquilibrium, genConfig.CompanyPetrolMaxEquilibrium);
        company.WaterEquilibrium =
            random.Range(genConfig.CompanyWaterMinEquilibrium, genConfig.CompanyWaterMaxEquilibrium);
    }
    // The oil list sets the number of waves for all three products, so the lists of petrol and
    // water must be at least as long.
    for (size_t f = 0; f < company.OilAmplitudes.size(); ++f) {
        company.OilAmplitudes[f] = random.Range(genConfig.CompanyOilMinAmplitude, genConfig.CompanyOilMaxAmplitude);
        company.OilPeriods[f] = random.Range(genConfig.CompanyOilMinPeriod, genConfig.CompanyOilMaxPeriod);
        company.OilPhases[f] = random.Range(genConfig.CompanyOilMinPhase, genConfig.CompanyOilMaxPhase);
        // Older rules must skip these draws and not just ignore their results, or the next wave of
        // oil would get other numbers.
        if (!modern) continue;
        company.PetrolAmplitudes[f] =
            random.Range(genConfig.CompanyPetrolMinAmplitude, genConfig.CompanyPetrolMaxAmplitude);
        company.PetrolPeriods[f] = random.Range(genConfig.CompanyPetrolMinPeriod, genConfig.CompanyPetrolMaxPeriod);
        company.PetrolPhases[f] = random.Range(genConfig.CompanyPetrolMinPhase, genConfig.CompanyPetrolMaxPhase);
        company.WaterAmplitudes[f] =
            random.Range(genConfig.CompanyWaterMinAmplitude, genConfig.CompanyWaterMaxAmplitude);
        company.WaterPeriods[f] = random.Range(genConfig.CompanyWaterMinPeriod, genConfig.CompanyWaterMaxPeriod);
        company.WaterPhases[f] = random.Range(genConfig.CompanyWaterMinPhase, genConfig.CompanyWaterMaxPhase);
    }
}

// Creates a generator from an estate's seed. Mixes the seed first: the seeds of a campaign's estates are so similar
// that buyers would otherwise repeat the prices of earlier years.
LCPrng MakePriceGenerator(uint64_t seed) {
    constexpr uint64_t modulus = 2147483647;
    // The increment is zero, so a state of 0 would never change again. The remainder lies between
    // 0 and modulus - 2, and adding 1 gives a start between 1 and modulus - 1.
    return {uint64_t{48271}, uint64_t{0}, modulus, 1 + Scramble(seed) % (modulus - 1)};
}

void RedrawPrices(LevelData& data, const LevelGenConfig& genConfig, uint64_t seed) {
    // One generator serves all buyers in turn, so each gets prices of its own. Their positions and
    // switches stay as GenerateCompanies set them.
    LCPrng random = MakePriceGenerator(seed);
    for (Company& company : data.Companies) DrawPrices(company, genConfig, random, true);
}

}  // namespace

void GenerateCompanies(LevelData& data, const LevelConfig& config, const LevelGenConfig& genConfig, LCPrng& random,
                       int replayVersion) {
    for (int k = 0; k < genConfig.CompanyAmount; ++k) {
        // The number of waves is fixed when the buyer is added, and DrawPrices then fills the
        // lists.
        Company& company = data.Companies.Add(genConfig.CompanyNumFluctuators);
        DrawPrices(company, genConfig, random, Includes(replayVersion, RuleChange::LandHoldsWater));
        company.AllowProductSwitch = config.CompanySwitchAvailable[k] > Fix32::Zero();
    }
    // The first two buyers stand at the left and right ends, moved inwards by half their width:
    // half widths of 400 and 50 give -350 and 350. With fewer buyers the checks skip the missing
    // ones, and any further buyers aren't placed here.
    const Fix32 edge = config.LevelHalfWidth - config.CompanyHalfWidth;
    if (Company* first = data.Companies.Find(0)) first->Position = -edge;
    if (Company* second = data.Companies.Find(1)) second->Position = edge;
}

}  // namespace Gushmere::LevelGen
