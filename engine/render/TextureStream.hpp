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

// Loads textures onto the graphics card. Files are read by other threads and uploaded in pieces when there is time. All
// other textures are created on the main thread.
class TextureStream {
public:
    using Clock = std::chrono::steady_clock;

    explicit TextureStream(int largestSide) : largestSide(largestSide) {}

    // Creates an OpenGL texture with the filters of `texture`, still without pixels, and binds it.
    static uint32_t Create(const Texture& texture);

    // Sets the height of the window. In a small window, the largest mip level of pictures on a canvas isn't loaded. It
    // isn't needed there, and uses three times as much memory as all other levels together.
    void SetWindowHeight(int pixels);
    // Returns true if some mip levels of this texture aren't loaded. NoteUse must then be called with the scale at
    // which the texture is drawn.
    bool IsMeasured(const Texture& texture) const;
    void NoteUse(const Texture& texture, float texelsPerPixel);
    // Returns true if the texture is drawn so large that it needs a mip level that isn't loaded. The texture should
    // then be read again.
    bool NeedsMoreLevels(const Texture& texture) const;
    // Returns how many of the largest mip levels haven't been uploaded to the graphics card.
    int CountSkippedLevels(const Texture& texture) const;

    void Begin(const Texture& texture);       // starts reading the texture now, in parallel with others
    void Queue(const Texture& texture);       // reads the texture after those that are already in the queue
    void QueueFirst(const Texture& texture);  // reads the texture before all others in the queue
    // Uploads a texture, but stops at the given time. Returns true once the texture is complete.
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
        uint32_t Id = 0;  // OpenGL's id of the new texture
        size_t Level = 0;
        int Row = 0;
    };
    // For one texture: how many of the largest mip levels aren't on the graphics card (Skipped), and how many haven't
    // been needed so far (Unused).
    struct Detail {
        int Skipped = 0, Unused = std::numeric_limits<int>::max();
        bool NeedsMoreLevels() const { return Skipped > Unused; }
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
