#include "client/screens/underground/ArtifactUI.hpp"

#include <algorithm>

#include "client/foundation/content/Mappings.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(ArtifactUI);

void ArtifactUI::Setup(const std::string& artifact, int area) {
    name = artifact;
    availableInArea = area;
    image->Picture = SpriteMapping::OfArtefacts().Find(name);
    nameText->Text = Localization::GetString("artefact_name_" + name);
    SetAmount(0);
}

void ArtifactUI::SetAmount(int held) {
    amount = held;
    amountText->Text = std::to_string(held);
    sparkleObject->SetActive(held > 0);
    image->Tint = held > 0 ? Color{1, 1, 1, 1} : emptyTint;
}

void ArtifactUI::Select(bool selected) {
    isSelected = selected;
    halo->SetActive(selected);
}

void ArtifactUI::Update() {
    const float step = std::min(1.f, GetClock().RealDelta * 12);
    pop -= pop * step * 0.5f;
    const float now = image->GetNode().GetScale().X, target = (isSelected ? selectedScale : 1) + pop;
    if (now != target)
        image->GetNode().SetScale(std::abs(target - now) < 0.002f ? target : now + (target - now) * step);
}

}  // namespace Gushmere::Client
