#pragma once
#include <string>

#include "engine/render/Image.hpp"
#include "engine/scene/Component.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// A place in the cabinet. What is still to be found has left its outline on the velvet.
class ArtifactUI : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Image>, image), (Engine::Child<Engine::Label>, nameText),
                     (Engine::Child<Engine::Node>, amountPlate), (Engine::Child<Engine::Label>, amountText),
                     (Engine::Child<Engine::Node>, sparkleObject),
                     (Engine::Child<Engine::Node>, halo),  // behind what is looked at
                     (Engine::Color, emptyTint, {0.07f, 0.02f, 0.06f, 0.62f}), (float, selectedScale, 1.14f))

    void Setup(const std::string& artifact, int area);
    void SetAmount(int held);
    void Select(bool isSelected);
    void Land();  // one more has just been put there

    void Update() override;

    std::string name;
    int amount = 0, availableInArea = 0;

private:
    bool isSelected = false;
    float pop = 0;  // fades away
};

}  // namespace Gushmere::Client
