#pragma once
#include <string>
#include <vector>

#include "engine/audio/Audio.hpp"
#include "engine/scene/Component.hpp"
#include "engine/scene/Fields.hpp"

namespace Gushmere::Client {

// What the street sounds like. Behind a full screen it falls silent; its tune plays on, unless the screen has its own.
class StreetSounds : public Engine::Component {
public:
    GUSHMERE_MEMBERS((const Engine::Sound*, music), (float, loudness, 0.6f))  // of what isn't music

    void Start() override;
    void Update() override;
    void Disabled() override;
    void SetMuted(bool muted);
    void PlayMusic(std::string_view path);                     // in place of the tune; empty: the street's own again
    void PlayOnce(std::string_view path);                      // and then the street's own
    const std::string& GetPlaying() const { return playing; }  // the tune's path

private:
    void Change(const Engine::Sound* tune, bool loops);

    Engine::VoiceId musicVoice = 0;
    std::string playing;
    bool playsOnce = false;
    std::vector<Engine::VoiceId> ambience;
};

}  // namespace Gushmere::Client
