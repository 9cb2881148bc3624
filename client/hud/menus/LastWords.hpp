#pragma once
#include "engine/scene/Component.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// What people last explained in this level, beside the pause menu: for who pressed it away.
class LastWords : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Label>, words))

    void Enabled() override;
};

}  // namespace Gushmere::Client
