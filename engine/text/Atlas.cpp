#include "engine/text/Atlas.hpp"

#include <algorithm>

namespace Engine {

Atlas::Page::Page()
    : Pixels(std::make_shared<Picture>(PageSide, PageSide)),
      Shown(PageSide, PageSide, [pixels = Pixels] { return pixels; }) {
    Shown.Premultiplied = true;
}

// Returns the lowest row into which the picture fits without wasting much height, or starts a new row. Null if the page
// is full. Each picture is surrounded by a transparent pixel.
Atlas::Row* Atlas::FindRow(Page& page, int width, int height) {
    Row* best = nullptr;
    for (Row& row : page.Rows) {
        const bool fits = row.Height >= height && row.Height <= height + height / 4 + 2;
        if (fits && row.Right + width + 1 <= PageSide && (!best || row.Height < best->Height)) best = &row;
    }
    if (best) return best;
    const int roomy = std::min(height + height / 8, PageSide - page.Bottom - 1);
    if (roomy < height) return nullptr;
    page.Rows.push_back({page.Bottom, roomy, 1});
    page.Bottom += roomy + 1;
    return &page.Rows.back();
}

Atlas::Place Atlas::Add(int width, int height, const uint8_t* coverage, int pitch) {
    if (width <= 0 || height <= 0 || width > LargestPicture || height > LargestPicture) return {};
    Page* page = nullptr;
    Row* row = nullptr;
    for (size_t i = 0; !row && i < pages.size(); ++i) {
        page = pages[i].get();
        row = FindRow(*page, width, height);
    }
    if (!row) {
        page = pages.emplace_back(std::make_unique<Page>()).get();
        row = FindRow(*page, width, height);
    }
    const int left = row->Right, top = row->Top;
    row->Right += width + 1;
    for (int y = 0; y < height; ++y) {
        uint8_t* pixel = page->Pixels->At(left, top + y);
        for (int x = 0; x < width; ++x, pixel += 4) std::fill_n(pixel, 4, coverage[y * pitch + x]);
    }
    page->Shown.Changed(left, top, width, height);
    const Vec2 corner{static_cast<float>(left), static_cast<float>(top)};
    const Vec2 size{static_cast<float>(width), static_cast<float>(height)};
    return {&page->Shown, {corner / PageSide, (corner + size) / PageSide}};
}

size_t Atlas::PageCount() const {
    return static_cast<size_t>(
        std::count_if(pages.begin(), pages.end(), [](const auto& page) { return !page->Rows.empty(); }));
}

void Atlas::Clear() {
    for (const auto& page : pages) {
        std::fill(page->Pixels->Pixels.begin(), page->Pixels->Pixels.end(), uint8_t{0});
        page->Rows.clear();
        page->Bottom = 1;
        page->Shown.Changed();
    }
}

}  // namespace Engine
