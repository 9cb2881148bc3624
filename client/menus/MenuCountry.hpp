#pragma once
#include "engine/render/Image.hpp"
#include "engine/scene/Component.hpp"
#include "engine/scene/Fields.hpp"

namespace Gushmere::Client {

// The landscape behind the start screen and the menu, which shows the campaign that was played last.
class MenuCountry : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Image>, left), (Engine::Child<Engine::Image>, right))

    void Created() override;
};

}  // namespace Gushmere::Client
