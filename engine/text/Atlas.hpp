#pragma once
#include <functional>
#include <memory>
#include <vector>

#include "engine/render/Texture.hpp"

namespace Engine {

// Packs small white pictures onto large pages. The pixels stay in memory, so that they can be uploaded again after the
// graphics context was lost.
class Atlas {
public:
    static constexpr int PageSide = 2048, LargestPicture = PageSide - 2;

    struct Place {
        const Texture* Page = nullptr;
        Rect Area;  // position on the page, 0 to 1 from the top left
    };
    // Adds a picture. `coverage` has the alpha of each pixel, row by row from the top. `pitch` is the number of bytes
    // per row.
    Place Add(int width, int height, const uint8_t* coverage, int pitch);

    size_t PageCount() const;  // number of pages with pictures
    void Clear();              // removes all pictures; the pages are reused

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
