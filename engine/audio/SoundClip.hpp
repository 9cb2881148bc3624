#pragma once
#include <atomic>
#include <cstdint>
#include <filesystem>
#include <memory>
#include <mutex>
#include <span>
#include <vector>

namespace Engine {

struct Frame {
    float Left = 0, Right = 0;
};

// The samples of one file. Frames are counted from the start and go on past the end, which is the start again.
class SoundClip {
public:
    virtual ~SoundClip() = default;
    // False while it isn't decoded that far. Called by the mixer: never waits for a file.
    virtual bool Read(int64_t first, std::span<Frame> frames) = 0;
    // Decodes what will be needed next. False once there is nothing left to decode, ever.
    virtual bool Decode() = 0;
    int64_t GetLength() const { return length; }  // in frames; a good guess until it is decoded

protected:
    explicit SoundClip(float seconds);
    std::atomic<int64_t> length;
};

// Decoded whole, and shared by all voices that play it.
std::shared_ptr<SoundClip> MakeWholeClip(std::filesystem::path file, float seconds);
// Decoded about a second ahead, for one voice.
std::shared_ptr<SoundClip> MakeStreamedClip(std::filesystem::path file, float seconds);

}  // namespace Engine
