#pragma once
#include <string>

#include "engine/scene/Fields.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// A ribbon with the year of the recap, which moves across the screen.
class RecapIntro : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, introRoot), (Engine::Child<Engine::Label>, text),
                     (float, introTextSeconds, 2.2f), (Engine::Vec2, introTextStart, {-1900, 0}),
                     (Engine::Vec2, introTextEnd, {1900, 0}))

    void StartIntro(const std::string& words);
    bool IsAnimating() const { return seconds < introTextSeconds; }
    void Stop() { seconds = introTextSeconds; }
    void Update() override;

private:
    float seconds = 1e9f;
};

}  // namespace Gushmere::Client
