#include "engine/audio/Audio.hpp"

#include <algorithm>
#include <filesystem>

#include "base/Log.hpp"
#include "engine/resources/Resources.hpp"

namespace Engine {

bool Audio::HasSound(std::string_view path) const {
    return std::filesystem::exists(resources.GetDataFolder() / "sounds" / (std::string(path) + ".ogg"));
}

const Sound* Audio::GetSound(std::string_view path) {
    const auto found = sounds.find(path);
    if (found != sounds.end()) return found->second.get();
    static const auto log = Base::GetLog("Audio");
    if (!HasSound(path)) log->error("There is no sound \"{}\"", path);
    return sounds.emplace(path, std::make_unique<Sound>(Sound{std::string(path), 0})).first->second.get();
}

VoiceId Audio::Play(const Sound* sound, const PlayOptions& options) {
    if (!sound) return 0;
    voices[++last] = {sound->Seconds + options.Delay, options.Loops, options.PlaysWhilePaused,
                      std::max(options.Pitch, 0.01f), sound->Seconds};
    return last;
}

void Audio::Stop(VoiceId voice) { voices.erase(voice); }

void Audio::LetEnd(VoiceId voice) {
    if (const auto found = voices.find(voice); found != voices.end()) found->second.Loops = false;
}

bool Audio::IsPlaying(VoiceId voice) const { return voices.contains(voice); }

void Audio::SetVolume(VoiceId, float) {}

void Audio::SetPitch(VoiceId voice, float pitch) {
    if (const auto found = voices.find(voice); found != voices.end()) found->second.Pitch = std::max(pitch, 0.01f);
}

void Audio::SetGroupDecibels(std::string_view, float) {}

void Audio::SetPaused(bool next) { paused = next; }

void Audio::Step(float realSeconds) {
    for (auto& [id, voice] : voices) {
        if (paused && !voice.PlaysWhilePaused) continue;
        voice.Left -= realSeconds * voice.Pitch;
        if (voice.Left <= 0 && voice.Loops && voice.Length > 0) voice.Left += voice.Length;
    }
    std::erase_if(voices, [](const auto& entry) { return entry.second.Left <= 0 && !entry.second.Loops; });
}

}  // namespace Engine
