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

// A sound from the table that the build makes (see data/sounds/README.md). Path has no file extension.
struct Sound {
    std::string Path;
    float Seconds = 0;  // length of the longest recording of this sound
    float Volume = 1;   // relative volume in the mix
    std::string Group = "effects";
    bool Loops = false;
    bool IsStreamed = false;  // decoded while it plays instead of in advance
    std::vector<std::filesystem::path> Takes;

private:
    friend class Audio;
    mutable std::vector<std::shared_ptr<SoundClip>> clips;
    mutable size_t lastTake = SIZE_MAX;
};

struct PlayOptions {
    float Volume = 1;  // from 0 to 1
    float Pitch = 1;
    float Delay = 0;              // seconds until the sound starts
    float From = 0;               // the position at which it starts, in seconds since its beginning
    std::optional<bool> Loops{};  // if empty, the setting in the table of sounds applies
    std::string_view Group = {};  // if empty, the sound's own group is used
    bool PlaysWhilePaused = true;
};

// Identifies a playing sound; 0 for none. Methods ignore sounds that have ended.
using VoiceId = uint64_t;

// Plays any number of sounds at a time. If the same loop is played several times, only the four loudest are audible,
// with different starting points, so that a row of machines doesn't sound like a single loud one. If there are several
// recordings of a sound, a random one is played, never the same twice in a row.
//
// Without an audio device, sounds still end after their length, since screens wait for this. Until OpenDevice is
// called, time only passes in Step, so that scripted runs are silent and reproducible.
class Audio {
public:
    explicit Audio(Resources& resources);
    ~Audio();
    Audio(const Audio&) = delete;

    // Returns the sound with this path. Never null: a missing sound is logged once and replaced by silence.
    const Sound* GetSound(std::string_view path);
    bool HasSound(std::string_view path) const { return sounds.contains(path); }
    std::vector<std::string> GetSoundPaths() const;

    VoiceId Play(const Sound* sound, const PlayOptions& options = {});
    void Stop(VoiceId voice, float fadeSeconds = 0);
    void FinishLoop(VoiceId voice);  // stops looping, but plays to the end of the sound
    bool IsPlaying(VoiceId voice) const;
    float GetPosition(VoiceId voice) const;  // in seconds since the beginning of the sound; 0 if it has ended
    void SetVolume(VoiceId voice, float volume, float fadeSeconds = 0);
    void SetPitch(VoiceId voice, float pitch);

    void SetGroupDecibels(std::string_view group, float decibels);  // in decibels; -80 is silent
    void SetPaused(bool paused);

    // Opens the audio device. Called by the app when it begins to run in real time. Logs an error and returns false if
    // there is no device.
    bool OpenDevice();
    void Step(float realSeconds);  // called by the app once a frame
    // Returns the next samples, alternating left and right, for tests and tools without a device.
    std::vector<float> Render(float seconds);
    static constexpr int Rate = 44100;

private:
    struct Output;
    void LoadTable();
    Resources& resources;
    std::map<std::string, std::unique_ptr<Sound>, std::less<>> sounds, missing;
    std::vector<VoiceId> playing;  // ids of the playing sounds, in ascending order
    VoiceId last = 0;
    Random random{7};
    std::unique_ptr<Output> output;
};

}  // namespace Engine
