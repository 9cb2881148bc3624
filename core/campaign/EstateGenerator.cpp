/*
 * Turns the provinces of a map into estates with resources. Resource values are first spread at
 * random over the corner vertices, then every estate interpolates its own from the triangle around
 * it, and at last the oil is redistributed among the estates. Both generators share these steps
 * and pass one Draws object through them, so without a seed source the result depends on the exact
 * order of the draws. The classic generator draws separate corners for each province and scales
 * the oil to totals; the multiplayer one works on one vertex list for the whole map and appends
 * the starting estates last.
 */
#include "core/campaign/EstateGenerator.hpp"

#include <algorithm>
#include <stdexcept>

#include "core/maths/Collision.hpp"
#include "core/maths/TMath.hpp"

namespace Gushmere::Campaign {
namespace {

using Vertices = std::vector<CampaignAreaVertex>;

// The random generators that are used to create a map.
struct Draws {
    LCPrng Random;
    // Only a reference, so the seed source has to live as long as the Draws object, which is a
    // local of GenerateEstates.
    const SeedSource& DrawNewSeed;
    // Begins the next part of the map. With a seed source, the generator restarts from a fresh
    // seed; without one, it simply continues its sequence, so adding, removing or swapping calls
    // changes everything drawn later. The result is a reference so that draws advance the shared
    // state.
    LCPrng& Part() {
        if (DrawNewSeed) Random = LCPrng::GushmereClassic(DrawNewSeed());
        return Random;
    }
};

// ---- Interpolation between the corners around an estate

struct Corners {
    // The corners are referenced, not copied, so this object must not outlive the vertex list.
    const CampaignAreaVertex& A;
    const CampaignAreaVertex& B;
    const CampaignAreaVertex& C;
    Fix64 WeightA;
    Fix64 WeightB;
    Fix64 WeightC;

    // Computes barycentric weights. In a triangle without area, C has all the weight.
    Corners(const CampaignAreaVertex& a, const CampaignAreaVertex& b, const CampaignAreaVertex& c, GamePosition p)
        : A(a), B(b), C(c) {
        const auto [xA, yA] = a.Position;
        const auto [xB, yB] = b.Position;
        const auto [xC, yC] = c.Position;
        const auto area = [](Fix32 x1, Fix32 y1, Fix32 x2, Fix32 y2) {
            return Fix32::Mul64(x1, y1) + Fix32::Mul64(x2, y2);
        };
        // For A (0, 0), B (4, 0), C (0, 4) and the point (1, 1), the determinant is 16. WeightA
        // becomes 8 / 16 = 0.5 and WeightB 4 / 16 = 0.25, which leaves 0.25 for C.
        const Fix64 determinant = area(yB - yC, xA - xC, xC - xB, yA - yC);
        if (determinant != 0) {
            WeightA = area(yB - yC, p.I - xC, xC - xB, p.J - yC) / determinant;
            WeightB = area(yC - yA, p.I - xC, xA - xC, p.J - yC) / determinant;
        }
        // C takes the remainder instead of a division of its own, so rounding in the other two
        // weights can't move the sum away from 1.
        WeightC = Fix64::One() - WeightA - WeightB;
    }

    // Supplies are mixed in Fix64 and converted to int without the Round that the overload for
    // amounts applies.
    int Mix(Fix64 CampaignAreaVertex::*supply) const {
        return static_cast<int>(WeightA * A.*supply + WeightB * B.*supply + WeightC * C.*supply);
    }
    // Each product is computed in single precision and turned back into Fix32 before the sum is
    // rounded. Other types or another order of these steps could change the resulting amounts, and
    // with them the map of a given seed.
    int Mix(Fix32 CampaignAreaVertex::*amount) const {
        const auto term = [amount](Fix64 weight, const CampaignAreaVertex& vertex) {
            return Fix32(static_cast<double>(weight.Float() * (vertex.*amount).Float()));
        };
        return static_cast<int>(Fix32::Round(term(WeightA, A) + term(WeightB, B) + term(WeightC, C)));
    }
    // The threshold is strict. If only A has an attractiveness of 1 and its weight is 0.5, there
    // is no diamond; if B has 1 as well and a weight of 0.25, the sum is 0.75 and there is one. A
    // corner drawn twice counts double.
    bool HasDiamond() const {
        const float a = WeightA.Float() * A.DiamondAttractiveness.Float();
        const float b = WeightB.Float() * B.DiamondAttractiveness.Float();
        const float c = WeightC.Float() * C.DiamondAttractiveness.Float();
        return (a + b) + c > 0.5f;
    }
};

const CampaignAreaVertex& VertexAt(const Vertices& vertices, int index) {
    // The cast turns a negative index into a huge one, so this one test covers both ends of the
    // range.
    if (static_cast<size_t>(index) >= vertices.size())
        throw std::out_of_range("A triangle refers to a vertex that doesn't exist.");
    return vertices[static_cast<size_t>(index)];
}

bool Uses(const CampaignArea& area, size_t vertex) {
    return std::ranges::find(area.TriangleIndices, static_cast<int>(vertex)) != area.TriangleIndices.end();
}

// Sets an estate's resources. Estates of multiplayer maps get neither water nor lava.
void FillEstate(Estate& estate, const CampaignArea& area, const Vertices& vertices, bool isClassic) {
    const GamePosition p = estate.Position;
    // Takes one reader for the Fix64 supplies and one for the Fix32 amounts, so that interpolation
    // and the nearest corner fill the same fields through the same code.
    const auto fill = [&](const auto& oil, const auto& amount, bool diamond) {
        estate.OilSupply = oil(&CampaignAreaVertex::OilSupply);
        estate.GasSupply = oil(&CampaignAreaVertex::GasSupply);
        estate.RockAmount = amount(&CampaignAreaVertex::RockAmount);
        estate.HardRockAmount = amount(&CampaignAreaVertex::HardRockAmount);
        if (isClassic) {
            estate.WaterSupply = oil(&CampaignAreaVertex::WaterSupply);
            estate.LavaAmount = amount(&CampaignAreaVertex::LavaAmount);
        }
        estate.HasDiamond = diamond;
    };
    // Three successive indices form a triangle, and the first triangle that contains the position
    // decides. Left-over indices are ignored: with seven of them, the loop stops after two
    // triangles.
    for (size_t i = 0; i + 2 < area.TriangleIndices.size(); i += 3) {
        const CampaignAreaVertex& a = VertexAt(vertices, area.TriangleIndices[i]);
        const CampaignAreaVertex& b = VertexAt(vertices, area.TriangleIndices[i + 1]);
        const CampaignAreaVertex& c = VertexAt(vertices, area.TriangleIndices[i + 2]);
        if (!Collision::PointInTriangle(p, Triangle{a.Position, b.Position, c.Position}, false, false)) continue;
        const Corners corners(a, b, c, p);
        const auto mix = [&corners](auto field) { return corners.Mix(field); };
        fill(mix, mix, corners.HasDiamond());
        return;
    }
    // A position outside all triangles, or on an edge, takes the values of the nearest corner of this province. If
    // several are equally near in single precision, it takes those of the first one.
    const CampaignAreaVertex* nearest = nullptr;
    // Dereferences `nearest`, so it may only be called once a first candidate is set. The strict
    // comparison keeps the earlier vertex in a tie.
    const auto nearer = [&](const CampaignAreaVertex& vertex) {
        const Fix32 distance = vertex.Position.DistanceTo(p);
        const Fix32 least = nearest->Position.DistanceTo(p);
        return isClassic ? distance < least : distance.Float() < least.Float();
    };
    for (size_t i = 0; i < vertices.size(); ++i) {
        // In multiplayer, the list holds the corners of the whole map, so those of other provinces
        // must be skipped. A classic list belongs to a single province.
        if (!isClassic && !Uses(area, i)) continue;
        if (!nearest || nearer(vertices[i])) nearest = &vertices[i];
    }
    // Also reached in multiplayer if the list has vertices but the triangles of this province use
    // none of them.
    if (!nearest) throw std::invalid_argument("CampaignArea needs at least one vertex to generate estates.");
    // The nearest corner is used as if its weight were 1, with the same rounding of amounts and
    // the same diamond threshold as in Corners.
    fill([&](auto supply) { return static_cast<int>(nearest->*supply); },
         [&](auto amount) { return static_cast<int>(Fix32::Round(nearest->*amount)); },
         nearest->DiamondAttractiveness.Float() > 0.5f);
}

// ---- Redistributing oil

// Adds the estates of one province, in the order of its EstatePositions.
void AddEstates(std::vector<Estate>& estates, const CampaignArea& area, int areaIndex, const Vertices& vertices,
                bool multiplayer, Draws& draws) {
    // The vector already holds the estates of earlier provinces; the pool below must start after
    // them.
    const size_t first = estates.size();
    for (const GamePosition position : area.EstatePositions) {
        Estate estate;
        estate.Position = position;
        // Taken before the push, so that the ID equals the index the estate is about to get.
        estate.ID = static_cast<int>(estates.size());
        estate.AreaIndex = areaIndex;
        estate.Province = area.Province;
        estate.Seed = draws.Part().NextULong();
        if (multiplayer) estate.IsStartingEstate = false;
        FillEstate(estate, area, vertices, !multiplayer);
        estates.push_back(std::move(estate));
    }
    // Holds indices of estates that haven't been randomized yet. A chosen one is removed, so no
    // estate gets two factors: with three estates and two factors, one estate keeps its oil.
    std::vector<size_t> pool;
    for (size_t i = first; i < estates.size(); ++i) pool.push_back(i);
    for (const Fix32 factor : area.OilRandomizations) {
        if (pool.empty()) throw std::invalid_argument("A province has more oil randomizations than estates.");
        const size_t chosen = draws.Part().ChooseFromList(pool);
        // An oil supply of 200 and a factor of 1.5 give 300.
        estates[chosen].OilSupply = static_cast<int>(estates[chosen].OilSupply * Fix64(factor));
        std::erase(pool, chosen);
    }
}

// Moves the oil of each estate part of the way to the target of its province: 100 with a target of
// 200 and a factor of 0.5 becomes 150. The lookup needs the AreaIndex that AddEstates has set.
void PullTowardsTarget(std::vector<Estate>& estates, const std::vector<CampaignArea>& areas) {
    for (Estate& estate : estates) {
        const CampaignArea& area = areas[static_cast<size_t>(estate.AreaIndex)];
        estate.OilSupply =
            static_cast<int>(TMath::Lerp(Fix64(estate.OilSupply), area.OilLerpTarget, area.OilLerpFactor));
    }
}

// Evens out the oil: each estate gets the weighted mean of all estates within the radius, itself included. If all
// weights are 0, the estate keeps its oil.
void Smooth(std::vector<Estate>& estates, Fix32 radius, Fix32 distanceWeight, bool clampWeight) {
    // The results are collected apart, so that every mean reads the oil from before this pass.
    // Writing them straight into the estates would make the outcome depend on their order.
    std::vector<int> smoothed;
    smoothed.reserve(estates.size());
    for (const Estate& estate : estates) {
        Fix64 sum;
        Fix64 total;
        for (const Estate& other : estates) {
            const Fix32 distance = estate.Position.DistanceTo(other.Position);
            // An estate exactly at the radius is left out. With a radius of 0 this even skips the
            // estate itself, before the division by the radius.
            if (distance >= radius) continue;
            // The weight falls linearly with the distance. At half the radius it is 0.5 for a
            // distanceWeight of 1, and 0.75 for 2. For 0.25 it would be -1, which the clamp raises
            // to 0.
            Fix32 weight = Fix32::One() - distance / radius / distanceWeight;
            if (clampWeight) weight = TMath::Clamp(weight, Fix32::Zero(), Fix32::One());
            sum += other.OilSupply * Fix64(weight);
            total += Fix64(weight);
        }
        // An estate with oil 100 and one neighbour with oil 40 and weight 0.5 gets (100 + 20) /
        // 1.5 = 80.
        smoothed.push_back(total == 0 ? estate.OilSupply : static_cast<int>(sum / total));
    }
    for (size_t i = 0; i < estates.size(); ++i) estates[i].OilSupply = smoothed[i];
}

void ClampOil(std::vector<Estate>& estates, const std::vector<CampaignArea>& areas) {
    for (Estate& estate : estates) {
        const CampaignArea& area = areas[static_cast<size_t>(estate.AreaIndex)];
        estate.OilSupply = static_cast<int>(TMath::Clamp(Fix64(estate.OilSupply), area.MinOilClamp, area.MaxOilClamp));
    }
}

// Multiplies the oil of a province by one common factor, which keeps the proportions between its
// estates. A desired total of 0 or less turns this off for the province.
void ScaleToTotals(std::vector<Estate>& estates, const std::vector<CampaignArea>& areas) {
    for (size_t index = 0; index < areas.size(); ++index) {
        const CampaignArea& area = areas[index];
        if (area.DesiredTotalOil <= 0) continue;
        const auto ofArea = [index](const Estate& estate) { return estate.AreaIndex == static_cast<int>(index); };
        int64_t sum = 0;
        for (const Estate& estate : estates) sum += ofArea(estate) ? estate.OilSupply : 0;
        // If 600 is desired and the estates have 400 together, the factor is 1.5. As every product
        // is converted to int on its own, the new sum can differ slightly from the desired one.
        const Fix64 factor = area.DesiredTotalOil / Raw::Wrap32(sum);
        for (Estate& estate : estates) {
            if (ofArea(estate)) estate.OilSupply = static_cast<int>(estate.OilSupply * factor);
        }
    }
}

// The smoothing radius is a fraction of this value: a map of 100 by 60 has a mean of 80, which
// gives a classic radius of about 8.
Fix32 MeanMapSize(const Campaign& campaign) {
    const Fix32 sizes[] = {campaign.MapWidth(), campaign.MapHeight()};
    return TMath::Mean(sizes);
}

template <class T>
void Spread(Draws& draws, T min, T average, const std::vector<CampaignAreaVertex*>& vertices,
            T CampaignAreaVertex::*field) {
    // One value per vertex, drawn as a single part of the map. They are written through the
    // pointers, so the caller's vertex list changes.
    std::vector<T> values = draws.Part().DistributedArray(min, average, static_cast<int>(vertices.size()));
    // Shuffles with unpredictable random numbers: the usual generator has so few seeds that a player could try them
    // all.
    for (size_t left = draws.DrawNewSeed ? values.size() : 0; left > 1; --left) {
        // A Fisher-Yates shuffle from the back: the last open place swaps with a random one up to
        // and including itself. Without a seed source, `left` starts at 0 and the values keep
        // their order.
        std::swap(values[left - 1], values[draws.DrawNewSeed() % left]);
    }
    for (size_t i = 0; i < vertices.size(); ++i) vertices[i]->*field = values[i];
}

// ---- The two generators

class ClassicEstateGenerator : public IEstateGenerator {
public:
    explicit ClassicEstateGenerator(const Campaign& campaign) : campaign(campaign) {}

    std::vector<Estate> GenerateEstates(uint64_t seed, const SeedSource& anew) const override {
        Draws draws{LCPrng::GushmereClassic(seed), anew};
        std::vector<Estate> estates;
        for (size_t index = 0; index < campaign.Areas.size(); ++index) {
            const CampaignArea& area = campaign.Areas[index];
            // DrawVertices runs before AddEstates starts, as it is an argument of the call, so the
            // corner draws of a province precede its estate draws. The temporary list lasts until
            // the call returns.
            AddEstates(estates, area, static_cast<int>(index), DrawVertices(area, draws), false, draws);
        }
        PullTowardsTarget(estates, campaign.Areas);
        // A distanceWeight of 1 keeps the weights within the radius above 0, so they need no
        // clamp.
        Smooth(estates, Fix32(0.1f) * MeanMapSize(campaign), Fix32::One(), false);
        // Smoothing moves oil across the borders of provinces, so the totals can only be set after
        // it.
        ScaleToTotals(estates, campaign.Areas);
        // Comes last so that the limits per estate hold in the end, even if a province then misses
        // its desired total.
        ClampOil(estates, campaign.Areas);
        return estates;
    }

private:
    static Vertices DrawVertices(const CampaignArea& area, Draws& draws) {
        if (!area.Vertices.Present()) throw std::invalid_argument("CampaignArea vertices should not be null.");
        if (area.Vertices.Empty()) {
            throw std::invalid_argument("CampaignArea needs at least one vertex to generate estates.");
        }
        // A copy, because the campaign is constant. The pointers in `all` stay valid since the
        // copy isn't resized.
        Vertices vertices = area.Vertices.Values();
        std::vector<CampaignAreaVertex*> all;
        for (CampaignAreaVertex& vertex : vertices) all.push_back(&vertex);
        using Vertex = CampaignAreaVertex;
        // The order of these calls is part of the result: without a seed source, they draw from
        // one continuing sequence.
        Spread(draws, area.MinOilSupply, area.AvgOilSupply, all, &Vertex::OilSupply);
        Spread(draws, area.MinGasSupply, area.AvgGasSupply, all, &Vertex::GasSupply);
        Spread(draws, area.MinWaterSupply, area.AvgWaterSupply, all, &Vertex::WaterSupply);
        Spread(draws, area.MinRockAmount, area.AvgRockAmount, all, &Vertex::RockAmount);
        Spread(draws, area.MinHardRockAmount, area.AvgHardRockAmount, all, &Vertex::HardRockAmount);
        Spread(draws, area.MinLavaAmount, area.AvgLavaAmount, all, &Vertex::LavaAmount);
        // Rounded up, so any average above 0 gives at least one draw: five corners with an average
        // of 0.3 make 1.5, thus 2 draws. The same corner can be drawn again, which raises its
        // attractiveness further.
        const int diamonds = Fix32::CeilToInt(static_cast<int>(all.size()) * area.AvgDiamonds);
        for (int i = 0; i < diamonds; ++i) ++draws.Part().ChooseFromArray(all)->DiamondAttractiveness;
        return vertices;
    }

    const Campaign& campaign;
};

class MultiplayerEstateGenerator : public IEstateGenerator {
public:
    // Checks the settings up front, because Config() and GenerateEstates dereference them without
    // another test.
    explicit MultiplayerEstateGenerator(const Campaign& campaign) : campaign(campaign) {
        if (!campaign.EstateGeneratorConfig || !campaign.EstateGeneratorConfig->MultiplayerConfig) {
            throw std::invalid_argument("MultiplayerConfig should not be null");
        }
        const MultiplayerEstateGeneratorConfig& config = Config();
        if (!config.AreaVertices.Present()) throw std::invalid_argument("AreaVertices should not be null.");
        if (config.AreaVertices.Empty()) {
            throw std::invalid_argument("AreaVertices needs at least one vertex to generate estates.");
        }
        if (!config.StartingEstates.Present()) throw std::invalid_argument("StartingEstates should not be null.");
        if (config.StartingEstates.Empty()) {
            throw std::invalid_argument("StartingEstates needs at least one estate to generate multiplayer map.");
        }
    }

    std::vector<Estate> GenerateEstates(uint64_t seed, const SeedSource& anew) const override {
        const EstateGeneratorConfig& settings = *campaign.EstateGeneratorConfig;
        Draws draws{LCPrng::GushmereClassic(seed), anew};
        // One working copy serves all provinces, so neighbours see the same corners.
        Vertices vertices = Config().AreaVertices.Values();
        std::vector<CampaignAreaVertex*> all;
        for (CampaignAreaVertex& vertex : vertices) all.push_back(&vertex);
        // Oil is spread once over the whole map, so a shared corner has the same oil for each
        // province that uses it. Gas and rock are drawn per province in DrawArea.
        Spread(draws, Config().MinOilSupply, Config().AvgOilSupply, all, &CampaignAreaVertex::OilSupply);

        std::vector<Estate> estates;
        for (size_t index = 0; index < campaign.Areas.size(); ++index) {
            const CampaignArea& area = campaign.Areas[index];
            // Must directly precede AddEstates for the same province, because the next call
            // overwrites the gas and rock of shared corners and resets the diamonds.
            DrawArea(area, vertices, draws);
            AddEstates(estates, area, static_cast<int>(index), vertices, true, draws);
        }
        PullTowardsTarget(estates, campaign.Areas);
        const Fix32 radius = Fix32(static_cast<double>(settings.EstateDistanceFactor)) * MeanMapSize(campaign);
        const Fix32 distanceWeight(static_cast<double>(settings.EstateDistanceWeight));
        // Each round starts from the result of the previous one, so more rounds spread oil further
        // than the radius. With 0 rounds, the oil isn't smoothed.
        for (int round = 0; round < settings.NumAveragingRounds; ++round) {
            Smooth(estates, radius, distanceWeight, true);
        }
        ClampOil(estates, campaign.Areas);
        // Appended after the oil steps: the starting estates get no AreaIndex of their own, and
        // they should neither be smoothed nor influence others.
        AddStartingEstates(estates, draws);
        return estates;
    }

private:
    const MultiplayerEstateGeneratorConfig& Config() const {
        return *campaign.EstateGeneratorConfig->MultiplayerConfig;
    }

    static void DrawArea(const CampaignArea& area, Vertices& vertices, Draws& draws) {
        std::vector<CampaignAreaVertex*> own;
        for (size_t i = 0; i < vertices.size(); ++i) {
            // Resets every vertex, not just those of this province, so that no diamond drawn for
            // the previous province remains.
            vertices[i].DiamondAttractiveness = Fix32::Zero();
            if (Uses(area, i)) own.push_back(&vertices[i]);
        }
        Spread(draws, area.MinGasSupply, area.AvgGasSupply, own, &CampaignAreaVertex::GasSupply);
        Spread(draws, area.MinRockAmount, area.AvgRockAmount, own, &CampaignAreaVertex::RockAmount);
        Spread(draws, area.MinHardRockAmount, area.AvgHardRockAmount, own, &CampaignAreaVertex::HardRockAmount);
        const int diamonds = Fix32::CeilToInt(static_cast<int>(own.size()) * area.AvgDiamonds);
        for (int i = 0; i < diamonds; ++i) ++draws.Part().ChooseFromList(own)->DiamondAttractiveness;
    }

    // Adds the estates with which the players start. To be fair, all of them are equal: their values are the means of
    // the map's first two estates.
    void AddStartingEstates(std::vector<Estate>& estates, Draws& draws) const {
        // With a single estate on the map, that one alone is the reference.
        const size_t references = std::min<size_t>(2, estates.size());
        if (references == 0) throw std::invalid_argument("A multiplayer map needs estates beside the starting ones.");
        // An integer mean that drops the fraction: 3 and 4 give 3.
        const auto mean = [&](int32_t Estate::*field) {
            int64_t sum = 0;
            for (size_t i = 0; i < references; ++i) sum += estates[i].*field;
            return static_cast<int>(sum / static_cast<int64_t>(references));
        };
        const auto meanSupply = [&](int32_t Estate::*field) {
            std::vector<Fix64> values;
            for (size_t i = 0; i < references; ++i) values.emplace_back(estates[i].*field);
            return static_cast<int>(TMath::Mean(values));
        };
        const MultiplayerEstateGeneratorConfig& config = Config();
        Estate model;
        model.Province = config.StartingProvince;
        model.IsStartingEstate = true;
        model.OilSupply = meanSupply(&Estate::OilSupply);
        model.GasSupply = meanSupply(&Estate::GasSupply);
        // An amount from the configuration takes precedence over the mean.
        model.RockAmount =
            config.StartingRockAmount ? static_cast<int>(*config.StartingRockAmount) : mean(&Estate::RockAmount);
        model.HardRockAmount = config.StartingHardRockAmount ? static_cast<int>(*config.StartingHardRockAmount)
                                                             : mean(&Estate::HardRockAmount);
        model.LavaAmount = mean(&Estate::LavaAmount);
        // One reference with a diamond is enough to give all starting estates one.
        for (size_t i = 0; i < references; ++i) model.HasDiamond = model.HasDiamond || estates[i].HasDiamond;
        for (const GamePosition position : config.StartingEstates) {
            // The model is reused and copied on each pass, so only ID, position and seed differ
            // between the starting estates. The IDs continue those of the ordinary estates.
            model.ID = static_cast<int>(estates.size());
            model.Position = position;
            model.Seed = draws.Part().NextULong();
            estates.push_back(model);
        }
    }

    const Campaign& campaign;
};

}  // namespace

std::unique_ptr<IEstateGenerator> EstateGeneratorBuilder::CreateClassic(const Campaign& campaign) {
    return std::make_unique<ClassicEstateGenerator>(campaign);
}

// Incomplete multiplayer settings already throw std::invalid_argument here, not only when estates
// are generated.
std::unique_ptr<IEstateGenerator> EstateGeneratorBuilder::CreateMultiplayer(const Campaign& campaign) {
    return std::make_unique<MultiplayerEstateGenerator>(campaign);
}

}  // namespace Gushmere::Campaign
