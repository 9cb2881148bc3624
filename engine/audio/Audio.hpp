#pragma once
#include <cstdint>
#include <filesystem>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/maths/Random.hpp"

namespace Engine {

class Resources;
class SoundClip;

// A sound by its path without ending, as the table of the build describes it (data/sounds/README.md).
struct Sound {
    std::string Path;
    float Seconds = 0;  // of its longest take
    float Volume = 1;   // its share in the mix
    std::string Group = "effects";
    bool Loops = false;
    bool IsStreamed = false;  // read while it plays, never whole
    std::vector<std::filesystem::path> Takes;

private:
    friend class Audio;
    std::vector<std::shared_ptr<SoundClip>> clips;
    mutable size_t lastTake = SIZE_MAX;
};

struct PlayOptions {
    float Volume = 1;  // 0 to 1
    float Pitch = 1;
    float Delay = 0;              // seconds
    std::optional<bool> Loops{};  // unless set, as the sound was made
    std::string_view Group = {};  // unless set, the sound's own
    bool PlaysWhilePaused = true;
};

// A playing sound. 0 is none; what is done to one that has ended does nothing.
using VoiceId = uint64_t;

// The mixer. Any number of voices may play; of one loop only the four loudest are heard, begun at different moments, so
// that a row of machines sounds like a crowd and not like one loud machine. A sound with several takes plays any of
// them, never the same twice running.
//
// Sounds run out after their length without an audio device, too: screens wait for them. Until OpenDevice, time passes
// by Step alone, so scripted runs are silent and always the same.
class Audio {
public:
    explicit Audio(Resources& resources);
    ~Audio();
    Audio(const Audio&) = delete;

    // Never null; a missing one is logged once and silent.
    const Sound* GetSound(std::string_view path);
    bool HasSound(std::string_view path) const { return sounds.contains(path); }
    std::vector<std::string> GetSoundPaths() const;

    VoiceId Play(const Sound* sound, const PlayOptions& options = {});
    void Stop(VoiceId voice, float fadeSeconds = 0);
    void LetEnd(VoiceId voice);  // stops looping and plays to the end
    bool IsPlaying(VoiceId voice) const;
    void SetVolume(VoiceId voice, float volume, float fadeSeconds = 0);
    void SetPitch(VoiceId voice, float pitch);

    void SetGroupDecibels(std::string_view group, float decibels);  // -80 is silent
    void SetPaused(bool paused);

    // The app, when it begins to run by the real clock. Without a device: one line in the log, and all goes on.
    bool OpenDevice();
    void Step(float realSeconds);  // the app, once a frame
    // What would be heard next, left and right in turn: for tests and tools, instead of a device.
    std::vector<float> Render(float seconds);
    static constexpr int Rate = 44100;

private:
    struct Output;
    void LoadTable();
    Resources& resources;
    std::map<std::string, std::unique_ptr<Sound>, std::less<>> sounds, missing;
    std::vector<VoiceId> playing;  // ascending
    VoiceId last = 0;
    Random random{7};
    std::unique_ptr<Output> output;
};

}  // namespace Engine
