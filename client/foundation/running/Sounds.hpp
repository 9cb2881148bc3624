#pragma once
#include <string_view>

#include "engine/app/App.hpp"
#include "engine/audio/Audio.hpp"
#include "engine/scene/Component.hpp"

namespace Gushmere::Client {

// Plays a sound once at its default volume: PlaySound(*this, "town/buy");
inline void PlaySound(const Engine::Component& from, std::string_view path, const Engine::PlayOptions& options = {}) {
    Engine::Audio& audio = from.GetApp().Audio;
    audio.Play(audio.GetSound(path), options);
}

// Plays what a person says, and stops what the same person said before. `voice` must be kept for their next words.
inline void Speak(const Engine::Component& from, Engine::VoiceId& voice, const Engine::Sound* words,
                  const Engine::PlayOptions& options = {}) {
    Engine::Audio& audio = from.GetApp().Audio;
    audio.Stop(voice, 0.1f);
    voice = audio.Play(words, options);
}

}  // namespace Gushmere::Client
