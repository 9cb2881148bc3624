#pragma once
#include <string>

#include "client/app/TimeManager.hpp"
#include "engine/scene/Component.hpp"
#include "engine/scene/Fields.hpp"

namespace Gushmere::Client {

// Tells the player during a level of an online campaign if the year's time limit has expired, because the result
// wouldn't count any more.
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
