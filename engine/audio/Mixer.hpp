#pragma once
#include <array>
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/audio/SoundClip.hpp"

namespace Engine {

struct Voice {
    uint64_t Id = 0;
    const void* Sound = nullptr;  // identifies the sound; equal for all voices that play it
    std::shared_ptr<SoundClip> Clip;
    size_t Group = 0;
    double Position = 0;  // in frames since the start, including all repetitions of a loop
    double Pitch = 1;
    int64_t Laps = 1;  // number of repetitions; 0 for an endless loop
    int64_t Delay = 0;
    float Volume = 1, VolumeGoal = 1, VolumeStep = 0;  // VolumeStep is added to Volume in each frame
    float Share = 1;                                   // the sound's own volume, by which Volume is multiplied
    bool PlaysWhilePaused = true, EndsAfterFade = false;
    float Heard = -1;  // volume at the end of the last block; -1 before the first one
    bool ExceedsVoiceLimit = false, Ended = false;
};

// Mixes all voices into one signal. Audio takes care of locking and of the device.
class Mixer {
public:
    Mixer() { voices.reserve(256), ended.reserve(256); }

    void Add(Voice voice) { voices.push_back(std::move(voice)); }
    Voice* Find(uint64_t id);
    size_t FindOrAddGroup(std::string_view name);
    void SetGroupGain(std::string_view name, float gain) { groups[FindOrAddGroup(name)].Gain = gain; }
    void SetPaused(bool next) { paused = next; }
    // Returns whether a voice hasn't begun yet or is paused.
    bool IsWaiting(const Voice& voice) const { return voice.Delay > 0 || (paused && !voice.PlaysWhilePaused); }
    std::vector<Voice>& GetVoices() { return voices; }
    std::vector<uint64_t>& GetEnded() { return ended; }

    void Mix(std::span<Frame> frames);
    void Pass(int64_t frames);  // advances all voices without mixing them

private:
    static constexpr size_t Block = 128;  // block size in frames; volumes are interpolated over a block
    static constexpr double HighestPitch = 8;

    void MarkExcessLoops();
    void Sweep();
    bool Waits(Voice& voice, int64_t& frames) const;
    void Advance(Voice& voice, int64_t frames) const;
    void AddVoice(Voice& voice, std::span<Frame> mix);
    void Resample(const Voice& voice, std::span<Frame> frames);
    bool Fetch(const Voice& voice, size_t count);
    void Limit();

    struct Group {
        std::string Name;
        float Gain = 1;
    };
    std::vector<Voice> voices;
    std::vector<uint64_t> ended;
    std::vector<Group> groups;
    bool paused = false;
    std::array<Frame, Block> mix{}, coming{}, resampled{}, limited{};
    std::array<Frame, static_cast<size_t>(Block* HighestPitch) + 8> window{};
    size_t left = 0;  // frames in `limited` that Mix hasn't returned yet
    float peak = 0, gain = 1;
};

}  // namespace Engine
