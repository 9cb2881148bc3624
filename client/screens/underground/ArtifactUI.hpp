#pragma once
#include <string>

#include "engine/render/Image.hpp"
#include "engine/scene/Component.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// The place of an artefact in the cabinet. Shows only an outline while the artefact is missing.
class ArtifactUI : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Image>, image), (Engine::Child<Engine::Label>, nameText),
                     (Engine::Child<Engine::Label>, amountText), (Engine::Child<Engine::Node>, sparkleObject),
                     (Engine::Child<Engine::Node>, halo),  // highlights the artefact that is being looked at
                     (Engine::Color, emptyTint, {0.07f, 0.02f, 0.06f, 0.62f}), (float, selectedScale, 1.14f))

    void Setup(const std::string& artifact, int area);
    void SetAmount(int held);
    void Select(bool isSelected);
    void Land() { pop = 0.5f; }  // plays an animation after another copy of the artefact was added

    void Update() override;

    std::string name;
    int amount = 0, availableInArea = 0;

private:
    bool isSelected = false;
    float pop = 0;  // how much the picture is enlarged when an artefact arrives; fades to 0
};

}  // namespace Gushmere::Client
