/*
 * Fills a deep level from top to bottom, one band at a time, with rocks, hard rocks, water wells
 * and gems. GenerateDeepModeLevelData places a bonus water well, then calls GenerateCheckpoint for
 * each band and finally prepares the flags for hard rocks. All bands share one LevelData and one
 * random generator, so a band's content depends on the draws of those above it. Rocks come from
 * GenerateCross, whose formations can branch upwards and downwards, while the wells use the same
 * code as ordinary levels.
 */
#include <algorithm>
#include <array>
#include <stdexcept>

#include "core/level/LevelConfig.hpp"
#include "core/level/LevelGen.hpp"
#include "core/level/PlayableRules.hpp"
#include "core/maths/TMath.hpp"

// Generates the ground of deep mode: one band for each checkpoint, with its own rocks, water and gems.
namespace Gushmere::LevelGen {

namespace {

// Bounds the chance for a single layer, and with it the number of rounds in GenerateFinds.
constexpr int mostGems = 100;

int CountBands(const LevelConfig& config) {
    // Divides the raw fixed-point values and rounds up, so a partial band at the bottom counts as
    // a whole one. A height of 1000 with bands of 300 gives 4, a height of 900 exactly 3. The
    // distance must be above zero. The 64-bit type leaves room for the sum.
    const int64_t height = config.LevelHeight.m_rawValue;
    const int64_t band = config.DeepModeCheckpointDist.m_rawValue;
    return static_cast<int>((height + band - 1) / band);
}

}  // namespace

uint64_t GenerateDeepModeLevelData(LevelData& data, const LevelConfig& config, const DeepModeLevelGenConfig& genConfig,
                                   const DeepModeLevelGenInput& input, int) {
    // Must come before CountBands, which divides by a value from these rules.
    RequirePlayable(config, input);
    const int bands = CountBands(config);
    data.SourceDeepModeLevelGenConfig = genConfig;
    data.SourceDeepModeLevelGenInput = input;
    LCPrng random = LCPrng::GushmereClassic(input.Seed);
    data.Money = Fix64(input.StartingMoney);
    // Needed only for the range of the bonus well's radius. GenerateCheckpoint works out the first
    // layer again for itself.
    const LayerInput top = LayerInput::FromDeepLayer(genConfig, input, config, 0);
    // The bonus well ignores other wells, so it has to come first. The water wells of the bands
    // then keep clear of it through MaxWellRadiusAt.
    GenerateBonusWell(data, config, genConfig, random, top, ResourceType::Water);
    for (int band = 0; band < bands; ++band) GenerateCheckpoint(data, band, genConfig, config, input, random);
    // Waits for the last band, since it needs the complete list of hard rocks.
    PrepareHardRocksFound(data);
    data.Initialized = true;
    return random.Seed;
}

void GenerateCheckpoint(LevelData& data, int checkpointIndex, const DeepModeLevelGenConfig& genConfig,
                        const LevelConfig& config, const DeepModeLevelGenInput& input, LCPrng& random) {
    // The order of rocks, hard rocks, water and gems is part of what a seed means. An amount of
    // zero skips its step without any draw.
    const LayerInput layer = LayerInput::FromDeepLayer(genConfig, input, config, checkpointIndex);
    if (layer.RockAmount > 0) {
        FormationShape shape = RockShape(genConfig, genConfig.RockMinDepth, layer);
        // RockShape leaves this field alone, so it is set here, with a separate value for each
        // kind of rock.
        shape.VerticalFactor = genConfig.RockVerticalFactor;
        AddRocks(data, GenerateCross(config, random, layer.RockAmount, shape), false);
    }
    if (layer.HardRockAmount > 0) {
        FormationShape shape = RockShape(genConfig, genConfig.HardRockMinDepth, layer);
        shape.VerticalFactor = genConfig.HardRockVerticalFactor;
        AddRocks(data, GenerateCross(config, random, layer.HardRockAmount, shape), true);
    }
    GenerateWaterWells(data, config, genConfig, random, layer);
    // The chance changes evenly from the first band to the last. From 0.5 at the top to 1.5 at the
    // bottom, a band halfway down has 1.0.
    const Fix32 chance = TMath::Lerp(genConfig.StartDepthGemChance, genConfig.EndDepthGemChance,
                                     LayerInput::DepthShare(config, checkpointIndex));
    GenerateGems(data, config, genConfig, chance, random, layer);
}

// Generates formations like GenerateSlither does, but some of their steps are vertical, with the horizontal and
// vertical offsets exchanged.
Formations GenerateCross(const LevelConfig& config, LCPrng& random, int amount, const FormationShape& shape) {
    CheckRockCount(amount, shape);
    // These values are the indices of Beside, Points and the table of opposites below, so all of
    // them must keep the same order.
    enum Side { Left, Right, Up, Down };
    constexpr std::array opposite = {Right, Left, Down, Up};
    struct Node {
        GamePosition Position;
        Fix32 Thickness;
        int Owner;
        std::array<int, 4> Beside = {-1, -1, -1, -1};
        std::array<GamePosition, 4> Points{};
    };
    std::vector<Node> nodes;
    // Nodes are looked up by index each time, because push_back may move them and leave a stored
    // reference invalid.
    const auto at = [&](int index) -> Node& { return nodes[static_cast<size_t>(index)]; };
    // Follows the links on one side to the last node there. A new node is attached only at such an
    // end, so no existing link is overwritten.
    const auto endOf = [&](int index, Side side) {
        while (at(index).Beside[side] >= 0) index = at(index).Beside[side];
        return index;
    };
    const Fix32 reach = config.LevelHalfWidth - shape.GameEdgePadding;
    for (int owner = 0; owner < amount; ++owner) {
        const Fix32 i = random.Range(-reach, reach);
        const Fix32 j = random.Range(shape.MinDepth, shape.MaxDepth - shape.GameEdgePadding);
        nodes.push_back({{i, j}, random.Range(shape.ThicknessMin, shape.ThicknessMax), owner});
    }

    constexpr std::array directions = {-1, 1};
    const int steps = amount * shape.SegmentSize;
    for (int step = 0; step < steps; ++step) {
        int end = random.IntRange(Fix32::Zero(), Fix32(static_cast<int>(nodes.size()) - 1));
        // The vertical steps are the last ones, so they branch off formations that have already
        // grown sideways. With 20 steps and a VerticalFactor of 0.25, steps 16 to 19 are vertical.
        const bool vertical = Fix32(step) > steps * (Fix32::One() - shape.VerticalFactor);
        const int direction = random.ChooseFromArray(directions);
        Side side = vertical ? (direction < 0 ? Up : Down) : (direction < 0 ? Left : Right);
        end = endOf(end, side);
        // The long offset points in the direction of growth; the short one below is drawn without
        // a sign of its own.
        Fix32 far = direction * random.Range(shape.DeltaIMin, shape.DeltaIMax);
        // A step that would rise above the minimum depth goes down instead, from the lower end of
        // the same column. At a depth of 120 with an offset of -50 and a minimum of 100, the node
        // would reach 70, so the offset becomes 50.
        if (side == Up && at(end).Position.J + far < shape.MinDepth) {
            side = Down;
            end = endOf(end, side);
            far = -far;
        }
        const Fix32 near = random.Range(shape.DeltaJMin, shape.DeltaJMax);
        const GamePosition delta = vertical ? GamePosition{near, far} : GamePosition{far, near};
        Node grown = {at(end).Position + delta, random.Range(shape.ThicknessMin, shape.ThicknessMax), at(end).Owner};
        // Links both nodes to each other. The size before the push_back is the index that the new
        // node will get.
        grown.Beside[opposite[side]] = end;
        at(end).Beside[side] = static_cast<int>(nodes.size());
        nodes.push_back(grown);
    }

    for (Node& node : nodes) {
        // Each call of these two helpers takes a new random number, so the eight assignments below
        // must keep their order. `aside` shifts a point along the edge, `out` moves it away from
        // the centre.
        const auto aside = [&] { return random.Range(shape.SidesIMin, shape.SidesIMax); };
        const auto out = [&] { return random.Range(shape.ThicknessMin2, node.Thickness); };
        const auto [i, j] = node.Position;
        node.Points[Up].I = i + aside();
        node.Points[Up].J = j - out();
        node.Points[Down].I = i + aside();
        node.Points[Down].J = j + out();
        node.Points[Right].I = i + out();
        node.Points[Right].J = j + aside();
        node.Points[Left].I = i - out();
        node.Points[Left].J = j + aside();
    }

    Formations result;
    result.Shapes.resize(static_cast<size_t>(std::max(amount, 0)));
    for (const Node& node : nodes) {
        // Connects this node with its neighbour in one direction. The connection consists of two triangles between the
        // nodes' points on the sides `low` and `high`.
        const auto join = [&](Side towards, Side low, Side high) {
            // Nothing is joined at the end of a chain. The two triangles share the diagonal from
            // the neighbour's `low` point to this node's `high` point.
            if (node.Beside[towards] < 0) return;
            const auto& next = at(node.Beside[towards]).Points;
            auto& triangles = result.Shapes[static_cast<size_t>(node.Owner)];
            triangles.push_back({next[low], node.Points[high], node.Points[low]});
            triangles.push_back({next[low], node.Points[high], next[high]});
            result.OutlineSegments.push_back({next[low], node.Points[low]});
            result.OutlineSegments.push_back({next[high], node.Points[high]});
        };
        // Only right and down are needed, since the left and upper links are the same pairs seen
        // from the other node. A sideways link uses the lower and upper points, a vertical one the
        // left and right points.
        join(Right, Down, Up);
        join(Down, Left, Right);
    }
    // First nodes that never grew have no triangles, so there may be fewer shapes than the amount
    // asked for.
    std::erase_if(result.Shapes, [](const auto& triangles) { return triangles.empty(); });
    return result;
}

namespace {

// Places as many objects in the layer as the chance says: 1.5 means one object, and half of the time another one.
template <class Found>
void GenerateFinds(ObjectList<Found>& finds, const LevelConfig& config, const LevelGenConfig& genConfig, Fix32 chance,
                   LCPrng& random, const LayerInput& layer) {
    if (chance > Fix32(mostGems)) throw std::invalid_argument("The level has too many gems.");
    const Fix32 padding = genConfig.DiamondGameEdgePadding;
    const Fix32 reach = config.LevelHalfWidth - padding;
    for (; chance > Fix32::Zero(); chance -= Fix32::One()) {
        // Above 1 the object is certain and no number is drawn. For a chance of 1.5, the first
        // round places one at once, and the second draws a number and places another if it is at
        // most 0.5.
        const bool placed = chance > Fix32::One() || random.Range(Fix32::One()) <= chance;
        if (!placed) continue;
        GamePosition& position = finds.Add().Position;
        position.I = random.Range(-reach, reach);
        // The depth stays inside this layer, with the padding at both ends. Rocks and wells aren't
        // considered.
        position.J = random.Range(layer.StartingDepth + padding, layer.EndingDepth - padding);
    }
}

}  // namespace

// Gems go into a list of their own, apart from the diamonds, but use the same padding.
void GenerateGems(LevelData& data, const LevelConfig& config, const LevelGenConfig& genConfig, Fix32 diamondChance,
                  LCPrng& random, const LayerInput& layer) {
    GenerateFinds(data.DeepModeGems, config, genConfig, diamondChance, random, layer);
}

// An overload of the function for ordinary levels: it takes a chance in place of the input's flag
// and keeps to the layer, where the other one uses the whole height.
void GenerateDiamonds(LevelData& data, const LevelConfig& config, const LevelGenConfig& genConfig, Fix32 diamondChance,
                      LCPrng& random, const LayerInput& layer) {
    GenerateFinds(data.Diamonds, config, genConfig, diamondChance, random, layer);
}

}  // namespace Gushmere::LevelGen
