#pragma once
#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>

namespace Engine {

class Resources;

// A sound of data/sounds, by its path without ending.
struct Sound {
    std::string Path;
    float Seconds = 0;
};

struct PlayOptions {
    float Volume = 1;  // 0 to 1
    float Pitch = 1;
    float Delay = 0;  // seconds
    bool Loops = false;
    std::string_view Group = "effects";
    bool PlaysWhilePaused = true;
};

// A playing sound. 0 is none; what is done to one that has ended does nothing.
using VoiceId = uint64_t;

// The mixer. Sounds run out after their length without an audio device, too: screens wait for them.
class Audio {
public:
    explicit Audio(Resources& resources) : resources(resources) {}

    const Sound* GetSound(std::string_view path);  // never null; a missing one is logged once and silent
    bool HasSound(std::string_view path) const;

    VoiceId Play(const Sound* sound, const PlayOptions& options = {});
    void Stop(VoiceId voice);
    void LetEnd(VoiceId voice);  // stops looping and plays to the end
    bool IsPlaying(VoiceId voice) const;
    void SetVolume(VoiceId voice, float volume);
    void SetPitch(VoiceId voice, float pitch);
    void SetGroupDecibels(std::string_view group, float decibels);  // -80 is silent
    void SetPaused(bool paused);

    void Step(float realSeconds);  // the app, once a frame

private:
    struct Voice {
        float Left;
        bool Loops, PlaysWhilePaused;
        float Pitch, Length;
    };
    Resources& resources;
    std::map<std::string, std::unique_ptr<Sound>, std::less<>> sounds;
    std::map<VoiceId, Voice> voices;
    VoiceId last = 0;
    bool paused = false;
};

}  // namespace Engine
