#pragma once
#include "client/level/views/PanelHighlight.hpp"
#include "engine/audio/Audio.hpp"
#include "engine/motion/Figure.hpp"

namespace Gushmere::Client {

// Carries a charge to its place and runs; then it blows.
class DynamiteMoleBehaviour : public LevelView<Dynamite> {
public:
#define DYNAMITE_MOLE_FIELDS(F)                                   \
    F(Engine::Child<Engine::Figure>, figure, {})                  \
    F(Engine::Child<Engine::Node>, charge, {})                    \
    F(Engine::Child<Engine::Node>, targetIndicator, {})           \
    F(Engine::Child<PanelHighlight>, groundHighLight, {})         \
    F(Engine::Child<PanelHighlight>, groundHighLightDynamite, {}) \
    F(float, screenShakeIntensity, 1)
    GUSHMERE_FIELDS(DYNAMITE_MOLE_FIELDS)
#undef DYNAMITE_MOLE_FIELDS

    void Update() override;
    void Disabled() override;

protected:
    void Bound() override;

private:
    void Explode(const EventArgs::DynamiteExplodedEventArgs& args);
    Engine::VoiceId fuse = 0;
};

}  // namespace Gushmere::Client
