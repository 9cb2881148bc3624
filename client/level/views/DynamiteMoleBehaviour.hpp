/*
 * Declares the view of a dynamite mole, which keeps two highlights, one for the mole and one for
 * its charge, and owns the sound of the burning fuse.
 */
#pragma once
#include "client/level/views/PanelHighlight.hpp"
#include "engine/audio/Audio.hpp"
#include "engine/motion/Figure.hpp"

namespace Gushmere::Client {

// A mole that carries dynamite to its target and runs away before the explosion.
class DynamiteMoleBehaviour : public LevelView<Dynamite> {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Figure>, figure), (Engine::Child<Engine::Node>, charge),
                     (Engine::Child<Engine::Node>, targetIndicator), (Engine::Child<PanelHighlight>, groundHighLight),
                     (Engine::Child<PanelHighlight>, groundHighLightDynamite), (float, screenShakeIntensity, 20))

    void Update() override;
    // Clears the voice as well as stopping it, so that Update can start the sound again if the
    // node is enabled later.
    void Disabled() override { GetApp().Audio.Stop(std::exchange(fuse, 0), 0.1f); }

protected:
    void Bound() override;

private:
    void Explode(const EventArgs::DynamiteExplodedEventArgs& args);
    // 0 means that no fuse is burning.
    Engine::VoiceId fuse = 0;
};

}  // namespace Gushmere::Client
