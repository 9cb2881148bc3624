#pragma once
#include <string>

#include "engine/scene/Fields.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// A ribbon that says which year a recap tells of, on its way across the screen.
class RecapIntro : public Engine::Component {
public:
#define RECAP_INTRO_FIELDS(F)                     \
    F(Engine::Child<Engine::Node>, introRoot, {}) \
    F(Engine::Child<Engine::Label>, text, {})     \
    F(float, introTextSeconds, 2.2f)              \
    F(Engine::Vec2, introTextStart, {-1900, 0})   \
    F(Engine::Vec2, introTextEnd, {1900, 0})
    GUSHMERE_FIELDS(RECAP_INTRO_FIELDS)
#undef RECAP_INTRO_FIELDS

    void StartIntro(int year, const std::string& localizationID);
    bool IsAnimating() const;
    void Stop() { seconds = introTextSeconds; }
    void Update() override;

private:
    float seconds = 1e9f;
};

}  // namespace Gushmere::Client
