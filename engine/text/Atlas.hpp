#pragma once
#include <functional>
#include <memory>
#include <vector>

#include "engine/render/Texture.hpp"

namespace Engine {

// Small white pictures, side by side on large pages. It keeps the pixels, so that a lost graphics context brings them
// back.
class Atlas {
public:
    static constexpr int PageSide = 2048, LargestPicture = PageSide - 2;

    struct Place {
        const Texture* Page = nullptr;
        Rect Area;  // 0 to 1, from the top left
    };
    // `coverage` is how opaque each pixel is, row by row from the top, `pitch` bytes apart.
    Place Add(int width, int height, const uint8_t* coverage, int pitch);

    size_t PageCount() const;  // in use
    void Clear();              // the pages are used anew

private:
    struct Row {
        int Top, Height, Right;
    };
    struct Page {
        Page();
        std::shared_ptr<Picture> Pixels;
        Texture Shown;
        std::vector<Row> Rows;
        int Bottom = 1;
    };
    static Row* FindRow(Page& page, int width, int height);

    std::vector<std::unique_ptr<Page>> pages;
};

}  // namespace Engine
