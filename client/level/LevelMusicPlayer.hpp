#pragma once
#include "client/level/LevelView.hpp"
#include "engine/audio/Audio.hpp"

namespace Gushmere::Client {

// Plays a random piece of music repeatedly, and a special one in the last month. Deep mode has no music.
class LevelMusicPlayer : public LevelComponent {
public:
    void Start() override;
    void Disabled() override;

private:
    Engine::Routine WaitForLastMonth();
    void Play(std::string_view path, bool loops);
    Engine::VoiceId voice = 0;
};

// Plays the ambient sounds of the land.
class LevelAmbiencePlayer : public LevelComponent {
public:
    void Start() override;
    void Disabled() override;

private:
    Engine::VoiceId voice = 0;
};

}  // namespace Gushmere::Client
