#pragma once
#include <cstdint>
#include <filesystem>
#include <vector>

namespace Engine {

// A picture in memory, as RGBA without premultiplied alpha. The first row is the top one.
struct Picture {
    int Width = 0, Height = 0;
    std::vector<uint8_t> Pixels;  // 4 bytes for each pixel

    Picture() = default;
    Picture(int width, int height) : Width(width), Height(height), Pixels(static_cast<size_t>(width) * height * 4) {}
    uint8_t* At(int x, int y) { return &Pixels[(static_cast<size_t>(y) * Width + x) * 4]; }
    const uint8_t* At(int x, int y) const { return &Pixels[(static_cast<size_t>(y) * Width + x) * 4]; }

    static Picture Load(const std::filesystem::path& file);  // throws if the file is missing or damaged
    static Picture FromPng(const std::vector<uint8_t>& bytes);
    std::vector<uint8_t> ToPng() const;
    void Save(const std::filesystem::path& file) const;  // writes a PNG file; throws if it can't be written

    // Returns the share of pixels in which a channel differs by more than `tolerance` (0 to 1), or 1 if the sizes
    // differ.
    static double Difference(const Picture& a, const Picture& b, double tolerance = 0.02);
};

}  // namespace Engine
