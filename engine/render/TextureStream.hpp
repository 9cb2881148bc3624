#pragma once
#include <chrono>
#include <deque>
#include <future>
#include <limits>
#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/render/Picture.hpp"

namespace Engine {

class Texture;

// Uploads textures to the graphics card. Files are read by other threads and uploaded in pieces when there is time. All
// other textures are read on the main thread.
class TextureStream {
public:
    using Clock = std::chrono::steady_clock;

    explicit TextureStream(int largestSide) : largestSide(largestSide) {}

    // Creates a texture of OpenGL with the filters of this one, still without pixels, and binds it.
    static uint32_t Create(const Texture& texture);

    // The largest mip level of a file is as large as four times all others, and a small window doesn't use it. So it is
    // left out if pictures on a canvas don't need it in a window of this height.
    void SetWindowHeight(int pixels);
    // Returns true if levels of this texture are or will be left out, so that NoteUse has to be told how it is drawn.
    bool IsMeasured(const Texture& texture) const;
    void NoteUse(const Texture& texture, float texelsPerPixel);
    // Returns true if the texture is drawn so large that it needs a level that was left out. It should be read again.
    bool IsLacking(const Texture& texture) const;
    // Returns how many of the largest mip levels aren't on the card.
    int CountSkippedLevels(const Texture& texture) const;

    void Begin(const Texture& texture);       // starts reading it now, parallel to others
    void Queue(const Texture& texture);       // reads it once the queue before it is done
    void QueueFirst(const Texture& texture);  // reads it before the rest of the queue
    // Uploads a texture until the given time. Returns true once it is complete.
    bool Upload(const Texture& texture, Clock::time_point until);
    void UploadCompletely(const Texture& texture) { Upload(texture, Clock::time_point::max()); }
    void UploadQueued(Clock::time_point until);
    void Forget(const Texture& texture);

private:
    // All mip levels of a picture, with premultiplied alpha.
    using Levels = std::vector<std::shared_ptr<const Picture>>;
    struct Coming {
        std::future<Levels> Reading;
        Levels Read;
        int SkippedLevels = 0;
        uint32_t Id = 0;  // of the new texture
        size_t Level = 0;
        int Row = 0;
    };
    // For each texture, the number of large mip levels that aren't on the card, and of those that haven't been needed
    // yet.
    struct Detail {
        int Skipped = 0, Unused = std::numeric_limits<int>::max();
        bool IsLacking() const { return Skipped > Unused; }
    };
    static Levels Read(const Texture& texture, int largestSide, int skippedLevels);
    static Levels Take(std::future<Levels>& reading);  // returns a placeholder if reading failed

    int largestSide;
    int usuallySkipped = 0;
    std::unordered_map<const Texture*, Detail> details;
    std::unordered_map<const Texture*, Coming> coming;
    std::deque<const Texture*> queue;
};

}  // namespace Engine
