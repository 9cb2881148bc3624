#pragma once
#include <algorithm>
#include <optional>
#include <vector>

#include "core/level/Level.hpp"
#include "tests/client/journeys/Life.hpp"

// Simulates how people use pipes in ways that the scripted player doesn't: drills several at once, spends the last
// money on them, connects joints that are already connected, and retries where a pipe was stopped.
class Digger {
public:
    explicit Digger(Life& life) : life(life) {}

    // Starts a pipe. Returns false if there is no joint to start from, or no money.
    bool Dig(Gushmere::Level& level) {
        std::optional<Way> way;
        do {
            std::vector<int> pipes;
            const bool spendsAll = level.Data().Money < 400 || life.Once(6);
            for (int i = spendsAll ? 30 : 1 + life.Any(3); i > 0; --i) {
                if (!way) way = Plan(level);
                if (way && life.Once(3)) Stretch(level, *way);
                if (!way || !HasMoneyFor(level, *way)) break;
                if (const auto* pipe = level.BuyPipe(level.Data().Elbows[way->From], way->To))
                    pipes.push_back(pipe->index);
                if (i > 1) way.reset();
            }
            if (pipes.empty()) return false;
            const auto isUnderWay = [&](int index) {
                const auto& pipe = level.Data().Pipes[index];
                return !pipe.Done && !pipe.Destroyed;
            };
            for (int tick = 0; tick < 600 && !level.Data().Done && std::ranges::any_of(pipes, isUnderWay); ++tick) {
                level.DoTick();
            }
            if (!level.Data().Pipes[pipes.back()].Destroyed) return true;
        } while (!level.Data().Done && !life.Once(6));
        return true;
    }

private:
    using GamePosition = Gushmere::GamePosition;
    struct Way {
        int From;
        GamePosition To;
    };

    static bool HasMoneyFor(Gushmere::Level& level, const Way& way) {
        auto& from = level.Data().Elbows[way.From];
        return !from.Destroyed && CanBranchElbow(level.Config(), from) &&
               PipeBuildPrice(level.Data(), level.Config(), from, way.To) <= level.Data().Money;
    }
    std::optional<Way> Plan(Gushmere::Level& level) {
        auto& elbows = level.Data().Elbows;
        for (int tries = 0; tries < 40 && !elbows.Empty(); ++tries) {
            const auto& from = elbows[life.Any(elbows.Count())];
            const Way way{from.index, ChooseGoal(level, from.Position)};
            if (from.Destroyed || !from.Done || from.Position.DistanceTo(way.To) > 200) continue;
            if (!InBounds(level.Config(), way.To) || !HasMoneyFor(level, way)) continue;
            return way;
        }
        return {};
    }

    // Chooses a visible joint, well or gem as the pipe's goal, or a random place.
    GamePosition ChooseGoal(Gushmere::Level& level, GamePosition from) {
        auto& data = level.Data();
        const auto& joint = data.Elbows[life.Any(data.Elbows.Count())];
        if (life.Once(3) && !joint.Destroyed) return joint.Position;
        std::vector<GamePosition> seen;
        for (int i = 0; i < data.Wells.Count(); ++i) {
            const GamePosition at = data.Wells[i].Position;
            const bool isTapped = std::any_of(data.Elbows.begin(), data.Elbows.end(), [&](const auto& elbow) {
                return !elbow.Destroyed && elbow.WellIndex == i;
            });
            if (!isTapped && at.DistanceTo(from) < 200 && !data.Ground.FogAt(at)) seen.push_back(at);
        }
        for (const auto& gem : data.DeepModeGems) {
            if (!gem.PickedUp && gem.Position.DistanceTo(from) < 200 && !data.Ground.FogAt(gem.Position))
                seen.push_back(gem.Position);
        }
        if (!seen.empty()) return seen[static_cast<size_t>(life.Any(static_cast<int>(seen.size())))];
        return from + GamePosition(life.Any(200) - 100, life.Any(150) - 30);
    }
    // Extends the pipe as far as the money allows.
    static void Stretch(Gushmere::Level& level, Way& way) {
        const auto from = level.Data().Elbows[way.From].Position;
        const auto& rules = level.Config();
        const auto left = level.Data().Money - Gushmere::Fix64(rules.ElbowPrice);
        const Gushmere::Fix32 reach(left / Gushmere::Fix64(rules.PipeUnitPrice[0]) - Gushmere::Fix64::One());
        const auto length = from.DistanceTo(way.To);
        if (length > 0 && reach > rules.ElbowMinDistance && reach < 200) {
            way.To = from + (way.To - from) * (reach / length);
        }
    }

    Life& life;
};
