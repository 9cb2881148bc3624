#include "client/screens/recaps/RecapIntro.hpp"

#include "client/foundation/running/Sounds.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(RecapIntro);

// Returns the position of the text as it crosses the screen, from 0 to 1. It moves slowly in the middle, where players
// read it.
static float Cross(float share) {
    const float side = 2 * share - 1;
    return 0.5f + 0.5f * (0.12f * side + 0.88f * side * side * side * side * side);
}

void RecapIntro::StartIntro(const std::string& words) {
    text->Text = words;
    seconds = 0;
    introRoot->SetPosition(introTextStart);
    introRoot->SetActive(true);
    PlaySound(*this, "report/banner");
}

void RecapIntro::Update() {
    seconds += GetClock().Delta;
    introRoot->SetActive(IsAnimating());
    if (!IsAnimating()) return;
    introRoot->SetPosition(introTextStart + (introTextEnd - introTextStart) * Cross(seconds / introTextSeconds));
}

}  // namespace Gushmere::Client
