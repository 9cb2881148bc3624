#pragma once
#include <string>

#include "client/app/TimeManager.hpp"
#include "engine/scene/Component.hpp"
#include "engine/scene/Fields.hpp"

namespace Gushmere::Client {

// Over the land of an online campaign: its year may run out while the player still digs, and what he digs from then on
// counts for nothing. He hears it there, and not after another hour.
class YearWatch : public Engine::Component {
public:
    GUSHMERE_MEMBERS((float, pollSeconds, 10))
    void Start() override;

private:
    Engine::Routine Watch();
    void Tell(const std::string& text, void (*leave)());
    TimeManager::Pause pause;
};

}  // namespace Gushmere::Client
