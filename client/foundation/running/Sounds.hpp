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

}  // namespace Gushmere::Client
