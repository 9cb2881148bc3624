#pragma once
#include <string>

#include "client/app/TimeManager.hpp"
#include "engine/scene/Component.hpp"

namespace Gushmere::Client {

// During a level of an online campaign, tells the player when the year's time limit has expired and the result no
// longer counts.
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
