#include "client/level/views/ScannerViews.hpp"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "client/foundation/pools/PoolManager.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/level/ParticleManager.hpp"
#include "core/maths/TMath.hpp"
#include "engine/motion/Particles.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(ScannerGhostDrawer);

void ScannerGhostDrawer::SetRadius(float gameUnits) {
    if (gameUnits == radius) return;
    radius = gameUnits;
    const float scale = GushmereHelper::Of(GetScene()).WorldScale();
    const float inner = radius * scale, outer = inner + outlineThickness * scale;
    // Uses enough segments for a nearly perfect circle, but at least eight, so that small circles look round as well.
    const float share = std::clamp(1 - segmentError / std::max(inner, segmentError), 0.f, 1.f);
    const int count = std::max(8, static_cast<int>(std::ceil(std::numbers::pi_v<float> / std::acos(share))));
    Mesh.Clear();
    const uint32_t middle = Mesh.AddPoint({}, centerColor);
    uint32_t before[3]{};
    for (int i = 0; i <= count; ++i) {
        const float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(i) / static_cast<float>(count);
        const Vec2 way{std::cos(angle), std::sin(angle)};
        const uint32_t now[] = {Mesh.AddPoint(way * inner, color), Mesh.AddPoint(way * inner, outlineColor),
                                Mesh.AddPoint(way * outer, outlineColor)};
        if (i > 0) {
            Mesh.AddTriangle(middle, before[0], now[0]);
            Mesh.AddTriangle(before[1], before[2], now[1]);
            Mesh.AddTriangle(now[1], before[2], now[2]);
        }
        std::copy(std::begin(now), std::end(now), before);
    }
}

Routine ScannerGhostDrawer::Fade(float seconds) {
    for (float time = 0; time < seconds; time += GetClock().Delta) {
        GetNode().SetOpacity(1 - time / seconds);
        co_await NextFrame{};
    }
    PoolManager::ReturnToPool(GetNode());
}

// Returns whether a scan has revealed anything but earth.
static bool HasFound(const LevelData& land, const Scanner& scan) {
    const auto isSeen = [&](GamePosition at, Fix32 radius) {
        return at.DistanceTo(scan.Position) < scan.Radius + radius / 2;  // less than half of a well may go unnoticed
    };
    const auto isFind = [&](const auto& find) { return !find.PickedUp && isSeen(find.Position, Fix32::Zero()); };
    const auto isWell = [&](const Well& well) { return isSeen(well.Position, well.Radius); };
    // Returns whether an area of rock or lava reaches into the circle.
    const auto isInside = [&](const auto& area) {
        const GamePosition at = scan.Position;
        return isSeen({TMath::Clamp(at.I, area.Left, area.Right), TMath::Clamp(at.J, area.Top, area.Bottom)},
                      Fix32::Zero());
    };
    return std::ranges::any_of(land.Wells, isWell) || std::ranges::any_of(land.Diamonds, isFind) ||
           std::ranges::any_of(land.Artifacts, isFind) || std::ranges::any_of(land.DeepModeGems, isFind) ||
           std::ranges::any_of(land.LavaWells, isInside) ||
           std::ranges::any_of(land.RockWells, [&](const auto& rock) { return isInside(*rock); });
}

// Shows a pulse at each new scanner, and its circle until the scanner has finished.
class ScannerParticleSubscriber : public LevelComponent {
public:
    void Created() override {
        const auto show = [this](const Scanner& scanner) {
            Node& node = PoolManager::Of(GetScene()).SpawnObject("level/scanner", {}, 0, &GetNode());
            node.SetPosition(ToWorld(scanner.Position));
            auto& circle = node.Require<ScannerGhostDrawer>();
            circle.SetRadius(scanner.Radius.Float());
            const LevelConfig& rules = GetLevel().Config();
            circle.FadeAway((rules.ScannerLifetime - rules.TickDelay * scanner.Age).Float());
        };
        for (const auto& scanner : GetLevel().Data().Scanners) show(*scanner);
        Listen(GetLevel().ScannerBought, [this, show](Level&, const EventArgs::ScannerEventArgs& args) {
            if (GetLevelScript().isReplaySkipping) return;
            show(args.Scanner);
            StartRoutine(Pulse(ToWorld(args.Scanner.Position)));
            PlaySound("level/scanner_placed");
        });
        Listen(GetLevel().ScannerDestroyed, [this](Level& land, const EventArgs::ScannerEventArgs& args) {
            if (GetLevelScript().isReplaySkipping || HasFound(land.Data(), args.Scanner)) return;
            ParticleManager::Of(GetScene())
                .Explain(Localization::GetString("scanner_found_nothing"), args.Scanner.Position);
        });
    }

private:
    Engine::Routine Pulse(Engine::Vec2 place) {
        // Must be placed at once, because the first ring appears immediately.
        Node& pulse = PoolManager::Of(GetScene()).SpawnObject("level/scanner_pulse", place, 0, &GetNode());
        co_await Seconds{10};
        PoolManager::ReturnToPool(pulse);
    }
};
ENGINE_COMPONENT(ScannerParticleSubscriber);

// In recordings, shows the growing circle that preceded each purchase of a scanner.
class ScannerReplayHandler : public LevelComponent {
public:
    GUSHMERE_MEMBERS((Engine::Child<ScannerGhostDrawer>, replayedScanner))

    void Created() override {
        replayedScanner->GetNode().SetActive(false);
        if (!GetLevel().IsReplay || !GetLevel().Replay) return;
        for (const LevelCommand& command : GetLevel().Replay->Commands) {
            if (command.CommandID == CommandIDs::BUYSCANNER && command.Arguments.size() > 2 &&
                command.Arguments[2] > Fix32::Zero()) {
                scannerBuyCommands.push_back(command);
            }
        }
    }

    void Update() override {
        const int now = GetLevel().Data().CurrentTick;
        std::erase_if(scannerBuyCommands, [&](const LevelCommand& command) { return command.Age < now; });
        // If several scanners are active at the same time, only the latest one is shown.
        const auto begun =
            std::find_if(scannerBuyCommands.rbegin(), scannerBuyCommands.rend(), [&](const LevelCommand& command) {
                return static_cast<float>(command.Age) - command.Arguments[2].Float() <= static_cast<float>(now);
            });
        replayedScanner->GetNode().SetActive(begun != scannerBuyCommands.rend());
        if (begun == scannerBuyCommands.rend()) return;
        const Fix32 held = begun->Arguments[2] + Fix32(now - begun->Age);
        replayedScanner->GetNode().SetPosition(ToWorld({begun->Arguments[0], begun->Arguments[1]}));
        replayedScanner->SetRadius(ScannerTimeRadius(GetLevel().Config(), held).Float());
    }

private:
    std::vector<LevelCommand> scannerBuyCommands;
};
ENGINE_COMPONENT(ScannerReplayHandler);

}  // namespace Gushmere::Client
