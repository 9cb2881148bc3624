#pragma once
#include "client/level/LevelView.hpp"
#include "engine/audio/Audio.hpp"

namespace Gushmere::Client {

// One of the tunes for levels, again and again, and another when the last month comes. Deep down there is none.
class LevelMusicPlayer : public LevelComponent {
public:
    void Start() override;
    void Disabled() override;

private:
    Engine::Routine WaitForLastMonth();
    void Play(std::string_view path, bool loops);
    Engine::VoiceId voice = 0;
};

// What the land sounds like.
class LevelAmbiencePlayer : public LevelComponent {
public:
    void Start() override;
    void Disabled() override;

private:
    Engine::VoiceId voice = 0;
};

}  // namespace Gushmere::Client
