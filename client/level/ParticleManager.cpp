#include "client/level/ParticleManager.hpp"

#include <algorithm>
#include <utility>

#include "client/foundation/looks/Palettes.hpp"
#include "client/foundation/pools/PoolManager.hpp"
#include "client/foundation/popups/GuyPanel.hpp"
#include "client/foundation/texts/Money.hpp"
#include "client/foundation/widgets/UITooltip.hpp"
#include "client/level/CameraController.hpp"
#include "client/level/LessonLocks.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(ParticleManager);
ENGINE_COMPONENT(FloatingText);

void ParticleManager::Created() {
    Listen(GetLevel().PositionedObjectBought, [this](Level&, const EventArgs::PositionedObjectBoughtEventArgs& args) {
        constexpr float Roof = 5;  // how far texts at the surface are raised, to keep joints visible
        const bool isBuried = args.Position.J > Fix32::Zero();
        EmitExpense(args.MoneySpent.Double(), ToWorld(args.Position) + Vec2{0, isBuried ? 0 : Roof});
    });
    Listen(GetLevel().GemAcquired, [this](Level& level, const EventArgs::GemAcquiredEventArgs& args) {
        EmitRefund(level.Config().DeepModeGemReward.Double(), args.Gem.Position);
    });
}

void ParticleManager::EmitExpense(double value, Vec2 at) {
    if (!LessonLocks::Of(GetScene()).Any(&LessonLock::Prices)) EmitAmount(-value, at, "ExpenseColor");
}

void ParticleManager::Explain(const std::string& text, GamePosition at) {
    EmitTextParticle(text, at, GetApp().Resources.GetColor("ink"), 0.4f);
}

bool ParticleManager::IsExplaining() const {
    return std::ranges::any_of(words, [](const Words& one) {
        return one.Node && one.Node->IsActive() && one.Node->GetOpacity() > 0 &&
               one.Node->Require<FloatingText>().IsAdvice();
    });
}

// Shows an amount of money. Earlier amounts with the same sign disappear if they are in its way, and recent ones are
// added to it.
void ParticleManager::EmitAmount(double value, Vec2 at, std::string_view color) {
    if (value == 0) return;
    constexpr double Moment = 0.8;
    std::erase_if(words, [&](const Words& one) {
        if (!one.Node || !one.Node->IsActive() || one.Amount * value <= 0) return false;
        Rect way = Rect::Around(at, one.Size);
        way.Max.Y += FloatingText::Height * one.Node->GetScale().Y;
        if (!way.Overlaps(Rect::Around(one.Node->GetPosition(), one.Size))) return false;
        if (GetClock().RealTime - one.Since < Moment) value += one.Amount;
        PoolManager::ReturnToPool(*one.Node);
        return true;
    });
    Emit(FormatMoney(value), at, Palettes::Instance()->Get("level", color), 1, value);
}

void ParticleManager::Emit(const std::string& text, Vec2 at, const Color& color, float speed, double amount) {
    if (GetLevelScript().isReplaySkipping) return;
    Node& node = PoolManager::Of(GetScene()).SpawnObject("level/floating_text", {}, 0, &GetNode());
    Label& label = *node.Find<Label>("text");
    Node& plate = *node.Find("plate");
    const bool isAdvice = speed < 1;
    const Vec2 margin = isAdvice ? Vec2{56, 36} : Vec2{};
    label.Text = text;
    label.FontSize = isAdvice ? 36 : 54;
    plate.SetActive(isAdvice);
    const CameraController& camera = CameraController::Of(GetScene());
    const float scale = camera.GetTextScale();
    node.SetScale(scale);
    plate.SetSize(label.GetPreferredSize(label.GetNode().GetSize().X) + margin);
    const Vec2 size = plate.GetSize() * scale;
    at = camera.KeepInView(at, size.X);
    // Forgets texts that have disappeared, because their nodes are reused for new texts.
    std::erase_if(words, [&](const Words& one) { return !one.Node || one.Node == &node || !one.Node->IsActive(); });
    if (isAdvice && IsBeingRead(text, at, size)) return PoolManager::ReturnToPool(node);
    const Vec2 place = isAdvice ? std::exchange(at, AvoidOtherTexts(at, size)) : at;
    words.push_back({node, size, text, place, amount, GetClock().RealTime});
    node.SetPosition(at);
    SetReadableTint(label, color);
    node.Require<FloatingText>().Speed = speed;
}

// Returns whether the same text is already visible at this position.
bool ParticleManager::IsBeingRead(const std::string& text, Vec2 at, Vec2 size) const {
    return std::ranges::any_of(words, [&](const Words& one) {
        return one.Text == text && Rect::Around(one.Place, one.Size).Overlaps(Rect::Around(at, size));
    });
}

// Moves a new text away from those that are being read. All texts rise at the same speed, so they stay apart.
Vec2 ParticleManager::AvoidOtherTexts(Vec2 at, Vec2 size) const {
    const auto covers = [&](const Words& one) {
        return one.Amount == 0 && Rect::Around(one.Node->GetPosition(), one.Size).Overlaps(Rect::Around(at, size));
    };
    for (size_t tries = words.size(); tries > 0; --tries) {
        const auto found = std::ranges::find_if(words, covers);
        if (found == words.end()) break;
        at.Y = found->Node->GetPosition().Y - (found->Size.Y + size.Y) / 2 - 0.1f;
    }
    return at;
}

void FloatingText::Enabled() {
    GetNode().SetOpacity(1);
    StartRoutine(Rise());
}

Routine FloatingText::Rise() {
    constexpr float Life = 1.8f;
    constexpr float Patience = 10;  // after this many seconds of play, a sentence that nobody could read is outdated
    float hidden = 0;
    co_await NextFrame{};
    const Vec2 from = GetNode().GetPosition();
    const float height = Height * GetNode().GetScale().Y;
    for (float time = 0; time < Life && hidden < Patience;) {
        const float part = time / Life;
        GetNode().SetPosition(from + Vec2{0, height * (1 - (1 - part) * (1 - part))});
        // A sentence that a speech covers can't be read, and waits until the speech is over.
        const bool waits = IsAdvice() && IsUnderSpeech(*GetNode().Find("plate"));
        GetNode().SetOpacity(waits ? 0.f : std::min(1.f, 3 * (1 - part)));
        co_await NextFrame{};
        if (!waits) time += GetClock().RealDelta * Speed;
        if (waits && !GetScene().IsPaused()) hidden += GetClock().RealDelta;
    }
    PoolManager::ReturnToPool(GetNode());
}

}  // namespace Gushmere::Client
