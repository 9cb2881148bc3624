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

// The samples of a file. Frame numbers past the end continue at the start, for loops.
class SoundClip {
public:
    virtual ~SoundClip() = default;
    // Reads decoded frames without waiting for the decoder. Returns false if they aren't decoded yet.
    virtual bool Read(int64_t first, std::span<Frame> frames) = 0;
    // Decodes the frames that are needed next. Returns false once the whole file is decoded.
    virtual bool Decode() = 0;
    int64_t GetLength() const { return length; }  // in frames; an estimate until the file is decoded

protected:
    explicit SoundClip(float seconds);
    std::atomic<int64_t> length;
};

// Returns a clip that is decoded completely and shared by all voices that play it.
std::shared_ptr<SoundClip> MakeWholeClip(std::filesystem::path file, float seconds);
// Returns a clip that only one voice can play. It is decoded while it plays, about a second in advance.
std::shared_ptr<SoundClip> MakeStreamedClip(std::filesystem::path file, float seconds);

}  // namespace Engine
