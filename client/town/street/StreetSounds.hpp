#pragma once
#include <string>
#include <vector>

#include "engine/audio/Audio.hpp"
#include "engine/scene/Component.hpp"

namespace Gushmere::Client {

// The sounds and the music of the street. Full screens silence the sounds, but the music continues unless the screen
// has its own.
class StreetSounds : public Engine::Component {
public:
    // loudness: the volume of the sounds, not of the music
    GUSHMERE_MEMBERS((const Engine::Sound*, music), (float, loudness, 0.6f))

    void Enabled() override;
    void Update() override;
    void Disabled() override;
    void SetMuted(bool muted);
    // Replaces the street's music. If the path is empty, the street's music continues where it was interrupted.
    void PlayMusic(std::string_view path);
    void PlayOnce(std::string_view path);  // plays the music once, then continues with the street's music
    const std::string& GetPlaying() const { return playing; }  // the path of the current music

private:
    void Change(const Engine::Sound* tune, const Engine::PlayOptions& options);
    void StopMusic();

    Engine::VoiceId musicVoice = 0;
    std::string playing;
    bool isOwn = false;  // whether the street's own music is playing
    float leftAt = 0;    // the position at which it was interrupted
    bool playsOnce = false;
    std::vector<Engine::VoiceId> ambience;
};

}  // namespace Gushmere::Client
