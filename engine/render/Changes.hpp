#pragma once
#include <cstdint>
#include <vector>

#include "engine/render/GraphicsDevice.hpp"

namespace Engine {

// Returns the intersection of two rectangles. Its size is 0 if they don't overlap.
PixelRect GetIntersection(const PixelRect& a, const PixelRect& b);

// Finds the parts of the window that have changed since the last frame, so that only these are drawn. In menus or the
// town, this is about a twentieth of the window. The window is divided into squares, each with a hash of everything
// that is drawn in it.
class Changes {
public:
    // Returns the changed areas. They may overlap; everything in each of them has to be drawn again.
    const std::vector<PixelRect>& Find(const FrameData& frame);
    // Returns whether a draw command can change pixels in the area. `command` is its index in the frame that was last
    // passed to Find.
    bool Reaches(size_t command, const PixelRect& area) const;
    void Forget() { known.clear(); }  // makes the next frame count as completely changed

private:
    void Note(const PixelRect& pixels, uint64_t what);
    PixelRect CompareTriangles(const FrameData& frame, const DrawCommand& command, const PixelRect& limits,
                               uint64_t look);
    void MergeAreas();

    int columns = 0, rows = 0;
    std::vector<uint64_t> known, now;  // hashes of the window's squares, in the last frame and in this one
    std::vector<PixelRect> areas, reaches;
};

}  // namespace Engine
