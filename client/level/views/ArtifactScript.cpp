#include "client/level/views/ArtifactScript.hpp"

#include "base/Log.hpp"
#include "client/foundation/content/Mappings.hpp"
#include "client/level/PickupEffect.hpp"
#include "engine/render/Image.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(ArtifactScript);

void ArtifactScript::Bound() {
    if (Shown().PickedUp) return GetNode().Destroy();
    Image& image = GetNode().Require<Image>();
    if (const Sprite* picture = SpriteMapping::OfArtefacts().Find(Shown().Name)) {
        image.Picture = picture;
    } else {
        constexpr Base::Log log("ArtifactScript");
        log.Error("Missing sprite for artifact {}", Shown().Name);
    }
    const float radius = ToWorld(GetLevel().Config().ArtifactRadius);
    GetNode().SetScale(radius / (image.GetNaturalSize().X / 2));
    Listen(Shown().ArtifactPickedUp, &ArtifactScript::OnPickUp);
}

void ArtifactScript::OnPickUp() {
    if (!GetLevelScript().isReplaySkipping) {
        PickupEffect::Show(GetLevelScript().GetNode(), GetNode().GetWorldPosition(),
                           GetNode().Require<Image>().Picture);
        PlaySound("level/artefact_picked");
    }
    GetNode().Destroy();
}

}  // namespace Gushmere::Client
