#include "client/level/views/BuriedViews.hpp"

#include <algorithm>
#include <cmath>

#include "base/Log.hpp"
#include "client/foundation/content/Mappings.hpp"
#include "client/level/PickupEffect.hpp"
#include "client/saves/AchievementManager.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(ArtifactScript);
ENGINE_COMPONENT(DiamondScript);
ENGINE_COMPONENT(GemScript);

template <class T>
void BuriedView<T>::FitRadius(Fix32 radius) {
    const Vec2 pixels = this->GetNode().template Require<Image>().Picture->Size;
    const float half = std::max(pixels.X, pixels.Y) / 2 / this->GetScene().PixelsPerUnit;
    this->GetNode().SetScale(this->ToWorld(radius) / half);
}

template <class T>
void BuriedView<T>::PickUp(const char* sound, const char* achievement) {
    Node& node = this->GetNode();
    LevelScript& script = this->GetLevelScript();
    if (!script.isReplaySkipping) {
        PickupEffect::Show(script.GetNode(), node.GetWorldPosition(), node.template Require<Image>().Picture);
        this->PlaySound(sound);
        if (achievement && !script.IsReplay()) AchievementManager::Instance()->EarnAchievement(achievement);
    }
    node.Destroy();
}

void DiamondScript::Bound() {
    if (Shown().PickedUp) return GetNode().Destroy();
    FitRadius(GetLevel().Config().DiamondRadius);
    Listen(Shown().DiamondPickedUp, [this] { PickUp("level/diamond_picked", "ach_diamond_pickup"); });
}

void DiamondScript::Update() {
    const float time = static_cast<float>(std::fmod(GetClock().WorldTime, 1200.0));
    sparkle->SetAngle(std::sin(time * sparkleRotateSpeed) * 360);
    sparkle->SetScale(sparkleGrowSize * (std::sin(time * sparkleGrowSpeed) * 0.5f + 0.5f));
}

void ArtifactScript::Bound() {
    if (Shown().PickedUp) return GetNode().Destroy();
    Image& image = GetNode().Require<Image>();
    if (const Sprite* picture = SpriteMapping::OfArtefacts().Find(Shown().Name)) {
        image.Picture = picture;
    } else {
        constexpr Base::Log log("ArtifactScript");
        log.Error("Missing sprite for artifact {}", Shown().Name);
    }
    GetNode().SetScale(ToWorld(GetLevel().Config().ArtifactRadius) / (image.GetNaturalSize().X / 2));
    Listen(Shown().ArtifactPickedUp, [this] { PickUp("level/artefact_picked"); });
}

void GemScript::Bound() {
    if (Shown().PickedUp) return GetNode().Destroy();
    FitRadius(GetLevel().Config().DiamondRadius);  // gems have no radius of their own
    Listen(Shown().GemPickedUp, [this] { PickUp("level/gem_picked", "ach_ruby_get"); });
}

}  // namespace Gushmere::Client
