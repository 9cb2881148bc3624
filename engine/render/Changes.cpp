#include "engine/render/Changes.hpp"

#include <algorithm>
#include <bit>
#include <cmath>
#include <span>

namespace Engine {
namespace {

constexpr int Side = 64;  // side length of a square, in pixels
// The estimated cost of drawing one more area, in pixels. Two areas are joined if that adds fewer pixels than this.
constexpr int ExtraAreaCost = 4 * Side * Side;

uint64_t Mix(uint64_t all, uint64_t next) {
    all = (all ^ next) * 0x9e3779b97f4a7c15;
    return all ^ all >> 32;
}
uint64_t Mix(uint64_t all, float a, float b) {
    return Mix(all, uint64_t{std::bit_cast<uint32_t>(a)} << 32 | std::bit_cast<uint32_t>(b));
}
uint64_t Mix(uint64_t all, const PixelRect& rect) {
    const auto pair = [](int a, int b) { return uint64_t{static_cast<uint32_t>(a)} << 32 | static_cast<uint32_t>(b); };
    return Mix(Mix(all, pair(rect.X, rect.Y)), pair(rect.Width, rect.Height));
}
uint64_t Mix(uint64_t all, const Color& color) { return Mix(Mix(all, color.R, color.G), color.B, color.A); }
uint64_t Mix(uint64_t all, const Rect& rect) { return Mix(Mix(all, rect.Min.X, rect.Min.Y), rect.Max.X, rect.Max.Y); }

// Returns a hash of everything in a command except its triangles.
uint64_t GetLook(const DrawCommand& command, const PixelRect& limits) {
    uint64_t look = Mix(0, limits);
    for (const void* at : {static_cast<const void*>(command.Picture), static_cast<const void*>(command.Kept),
                           static_cast<const void*>(command.Effect.Map)}) {
        look = Mix(look, reinterpret_cast<uintptr_t>(at));
    }
    for (const uint64_t revision : {command.PictureRevision, command.KeptRevision, command.MapRevision})
        look = Mix(look, revision);
    look = Mix(look, static_cast<uint64_t>(command.Effect.Kind) << 8 | static_cast<uint64_t>(command.Blend));
    for (size_t i = 0; i < command.Effect.Values.size(); i += 2)
        look = Mix(look, command.Effect.Values[i], command.Effect.Values[i + 1]);
    look = Mix(look, command.Area);
    if (!command.Kept) return look;
    const Transform& place = command.Place;
    look = Mix(Mix(Mix(look, place.X.X, place.X.Y), place.Y.X, place.Y.Y), place.Origin.X, place.Origin.Y);
    return Mix(look, command.Tint);
}

// Returns the pixels that an area touches, with a margin for smooth edges.
PixelRect ToPixels(const Rect& area, const PixelRect& limits) {
    const auto low = [](float value, int least, int size) {
        return static_cast<int>(
            std::clamp(std::floor(value) - 1, static_cast<float>(least), static_cast<float>(least + size)));
    };
    const auto high = [](float value, int least, int size) {
        return static_cast<int>(
            std::clamp(std::ceil(value) + 1, static_cast<float>(least), static_cast<float>(least + size)));
    };
    const int left = low(area.Min.X, limits.X, limits.Width), bottom = low(area.Min.Y, limits.Y, limits.Height);
    return {left, bottom, high(area.Max.X, limits.X, limits.Width) - left,
            high(area.Max.Y, limits.Y, limits.Height) - bottom};
}

int GetSize(const PixelRect& area) { return area.Width * area.Height; }

PixelRect Join(const PixelRect& a, const PixelRect& b) {
    const int left = std::min(a.X, b.X), bottom = std::min(a.Y, b.Y);
    return {left, bottom, std::max(a.X + a.Width, b.X + b.Width) - left,
            std::max(a.Y + a.Height, b.Y + b.Height) - bottom};
}

}  // namespace

PixelRect GetIntersection(const PixelRect& a, const PixelRect& b) {
    const int left = std::max(a.X, b.X), bottom = std::max(a.Y, b.Y);
    return {left, bottom, std::max(0, std::min(a.X + a.Width, b.X + b.Width) - left),
            std::max(0, std::min(a.Y + a.Height, b.Y + b.Height) - bottom)};
}

bool Changes::Reaches(size_t command, const PixelRect& area) const {
    return GetSize(GetIntersection(reaches[command], area)) > 0;
}

void Changes::Note(const PixelRect& pixels, uint64_t what) {
    if (GetSize(pixels) <= 0) return;
    const int right = (pixels.X + pixels.Width - 1) / Side, top = (pixels.Y + pixels.Height - 1) / Side;
    for (int row = pixels.Y / Side; row <= top; ++row) {
        for (int column = pixels.X / Side; column <= right; ++column) {
            uint64_t& square = now[static_cast<size_t>(row) * columns + column];
            square = Mix(square, what);
        }
    }
}

// Adds a command's triangles to the hashes. Consecutive triangles with common corners, such as the two of a picture,
// count as one shape.
PixelRect Changes::CompareTriangles(const FrameData& frame, const DrawCommand& command, const PixelRect& limits,
                                    uint64_t look) {
    const std::span<const uint32_t> indices(&frame.Indices[command.First], command.Count);
    PixelRect reach;
    for (size_t i = 0; i < indices.size();) {
        uint32_t first = indices[i], last = first;
        for (const size_t begin = i; i + 2 < indices.size(); i += 3) {
            const auto [least, most] = std::minmax({indices[i], indices[i + 1], indices[i + 2]});
            if (i > begin && least > last) break;
            first = std::min(first, least);
            last = std::max(last, most);
        }
        Rect around{{frame.Vertices[first].X, frame.Vertices[first].Y},
                    {frame.Vertices[first].X, frame.Vertices[first].Y}};
        uint64_t what = look;
        for (uint32_t at = first; at <= last; ++at) {
            const Vertex& corner = frame.Vertices[at];
            around = {{std::min(around.Min.X, corner.X), std::min(around.Min.Y, corner.Y)},
                      {std::max(around.Max.X, corner.X), std::max(around.Max.Y, corner.Y)}};
            what = Mix(Mix(Mix(what, corner.X, corner.Y), corner.U, corner.V), corner.Color);
        }
        const PixelRect pixels = ToPixels(around, limits);
        Note(pixels, what);
        if (GetSize(pixels) > 0) reach = GetSize(reach) > 0 ? Join(reach, pixels) : pixels;
    }
    return reach;
}

const std::vector<PixelRect>& Changes::Find(const FrameData& frame) {
    const PixelRect whole{0, 0, frame.Width, frame.Height};
    columns = (frame.Width + Side - 1) / Side;
    rows = (frame.Height + Side - 1) / Side;
    now.assign(static_cast<size_t>(columns) * rows, Mix(0, whole));
    reaches.assign(frame.Commands.size(), {});
    for (const DrawPass& pass : frame.Passes) {
        const PixelRect seen = GetIntersection(whole, pass.Viewport);
        if (pass.Clears) Note(seen, Mix(Mix(1, seen), pass.ClearColor));
        for (size_t i = pass.FirstCommand; i < pass.FirstCommand + pass.CommandCount; ++i) {
            const DrawCommand& command = frame.Commands[i];
            const PixelRect limits = command.Clipped ? GetIntersection(seen, command.Clip) : seen;
            if (GetSize(limits) == 0) continue;
            const uint64_t look = GetLook(command, limits);
            if (command.Kept) {
                reaches[i] = ToPixels(command.Place.Around(command.Kept->GetBounds()), limits);
                Note(reaches[i], look);
            } else {
                reaches[i] = CompareTriangles(frame, command, limits, look);
            }
        }
    }
    if (known.size() != now.size()) {
        areas.assign(1, whole);
    } else {
        MergeAreas();
        for (PixelRect& area : areas) area = GetIntersection(area, whole);
    }
    std::swap(known, now);
    return areas;
}

void Changes::MergeAreas() {
    areas.clear();
    const auto add = [&](PixelRect area) {
        for (size_t i = 0; i < areas.size();) {
            const PixelRect both = Join(areas[i], area);
            if (GetSize(both) > GetSize(areas[i]) + GetSize(area) + ExtraAreaCost) {
                ++i;
                continue;
            }
            area = both;
            areas.erase(areas.begin() + static_cast<std::ptrdiff_t>(i));
            i = 0;
        }
        areas.push_back(area);
    };
    for (int row = 0; row < rows; ++row) {
        const size_t first = static_cast<size_t>(row) * columns;
        for (int column = 0; column < columns; ++column) {
            const int begin = column;
            while (column < columns && known[first + column] != now[first + column]) ++column;
            if (column > begin) add({begin * Side, row * Side, (column - begin) * Side, Side});
        }
    }
}

}  // namespace Engine
