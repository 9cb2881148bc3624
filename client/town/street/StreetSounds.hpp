#pragma once
#include "engine/audio/Audio.hpp"
#include "engine/scene/Component.hpp"
#include "engine/scene/Fields.hpp"

namespace Gushmere::Client {

// What the street sounds like. Behind a full screen it falls silent; its tune plays on, unless the screen has its own.
class StreetSounds : public Engine::Component {
public:
#define STREET_SOUNDS_FIELDS(F)             \
    F(const Engine::Sound*, music, nullptr) \
    F(const Engine::Sound*, ambience, nullptr)
    GUSHMERE_FIELDS(STREET_SOUNDS_FIELDS)
#undef STREET_SOUNDS_FIELDS

    void Start() override;
    void Disabled() override;
    void SetMuted(bool muted);
    void PlayMusic(std::string_view path);  // in place of the tune; empty: the street's own again

private:
    Engine::VoiceId musicVoice = 0, ambienceVoice = 0;
};

}  // namespace Gushmere::Client
