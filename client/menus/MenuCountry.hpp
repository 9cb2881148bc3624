#pragma once
#include "engine/render/Image.hpp"
#include "engine/scene/Component.hpp"
#include "engine/scene/Fields.hpp"

namespace Gushmere::Client {

// The land behind start screen and menu: that of the campaign played last.
class MenuCountry : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Image>, left), (Engine::Child<Engine::Image>, right))

    void Created() override;
};

}  // namespace Gushmere::Client
