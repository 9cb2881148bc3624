#pragma once
#include <cstdint>
#include <vector>

#include "engine/render/GraphicsDevice.hpp"

namespace Engine {

// What lies in both; without width or height if nothing does.
PixelRect GetShared(const PixelRect& a, const PixelRect& b);

// Finds the parts of the window that differ from its last picture, so that only they are drawn: in a menu or a street
// that's a twentieth of it. The window is a board of squares, each of which remembers what was drawn there, in order.
class Changes {
public:
    // They may overlap: each is drawn from the ground up.
    const std::vector<PixelRect>& Find(const FrameData& frame);
    // Whether a command of that frame draws anything there.
    bool Reaches(size_t command, const PixelRect& area) const;
    void Forget() { known.clear(); }  // the last picture is lost: the next one is drawn whole

private:
    void Note(const PixelRect& pixels, uint64_t what);
    PixelRect NoteTriangles(const FrameData& frame, const DrawCommand& command, const PixelRect& limits, uint64_t look);
    void Gather();

    int columns = 0, rows = 0;
    std::vector<uint64_t> known, now;  // what each square shows, and will
    std::vector<PixelRect> areas, reaches;
};

}  // namespace Engine
