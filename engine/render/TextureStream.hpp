#pragma once
#include <chrono>
#include <deque>
#include <future>
#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/render/Picture.hpp"

namespace Engine {

class Texture;

// Brings new textures to the graphics card: their pictures are read beside the main thread, and uploaded in pieces as
// there is time. Only those of files: what else gives pixels belongs to the main thread.
class TextureStream {
public:
    using Clock = std::chrono::steady_clock;

    explicit TextureStream(int largestSide) : largestSide(largestSide) {}

    void Begin(const Texture& texture);  // reads it at once, beside all others that are wanted now
    void Queue(const Texture& texture);  // when nothing else is read
    // Uploads what has been read. True when the whole texture is there.
    bool Upload(const Texture& texture, Clock::time_point until);
    void UploadWhole(const Texture& texture) { Upload(texture, Clock::time_point::max()); }
    void UploadQueued(Clock::time_point until);
    void Forget(const Texture& texture);

private:
    // The picture and its smaller copies, multiplied with their opacity.
    using Levels = std::vector<std::shared_ptr<const Picture>>;
    struct Coming {
        std::future<Levels> Reading;
        Levels Read;
        size_t Level = 0;
        int Row = 0;
    };
    static Levels Read(const Texture& texture, int largestSide);
    static Levels Take(std::future<Levels>& reading);  // a stand-in for what can't be read

    int largestSide;
    std::unordered_map<const Texture*, Coming> coming;
    std::deque<const Texture*> queue;
};

}  // namespace Engine
