#include "engine/render/Picture.hpp"

#include "base/Files.hpp"

#include <png.h>

#include <cstdlib>
#include <fstream>
#include <stdexcept>

namespace Engine {
namespace {

constexpr uint32_t LargestSide = 16384;

struct PngImage : png_image {
    PngImage() : png_image{} { version = PNG_IMAGE_VERSION; }
    PngImage(const PngImage&) = delete;
    ~PngImage() { png_image_free(this); }
};

}  // namespace

Picture Picture::FromPng(const std::vector<uint8_t>& bytes) {
    PngImage image;
    const auto require = [&](bool isGood) {
        if (!isGood) throw std::runtime_error(std::string("the picture can't be read: ") + image.message);
    };
    require(png_image_begin_read_from_memory(&image, bytes.data(), bytes.size()));
    if (image.width > LargestSide || image.height > LargestSide) throw std::runtime_error("the picture is too large");
    image.format = PNG_FORMAT_RGBA;
    Picture picture(static_cast<int>(image.width), static_cast<int>(image.height));
    require(png_image_finish_read(&image, nullptr, picture.Pixels.data(), 0, nullptr));
    return picture;
}

Picture Picture::Load(const std::filesystem::path& file) {
    try {
        return FromPng(Base::ReadBytes(file));
    } catch (const std::exception& error) {
        throw std::runtime_error(file.string() + ": " + error.what());
    }
}

std::vector<uint8_t> Picture::ToPng() const {
    if (Pixels.empty()) throw std::runtime_error("an empty picture can't be saved");
    PngImage image;
    image.width = static_cast<uint32_t>(Width);
    image.height = static_cast<uint32_t>(Height);
    image.format = PNG_FORMAT_RGBA;
    png_alloc_size_t length = PNG_IMAGE_PNG_SIZE_MAX(image);
    std::vector<uint8_t> bytes(length);
    if (!png_image_write_to_memory(&image, bytes.data(), &length, 0, Pixels.data(), 0, nullptr)) {
        throw std::runtime_error(std::string("the picture can't be written: ") + image.message);
    }
    bytes.resize(length);
    return bytes;
}

void Picture::Save(const std::filesystem::path& file) const {
    const std::vector<uint8_t> bytes = ToPng();
    if (file.has_parent_path()) std::filesystem::create_directories(file.parent_path());
    std::ofstream stream(file, std::ios::binary | std::ios::trunc);
    stream.write(reinterpret_cast<const char*>(bytes.data()), static_cast<std::streamsize>(bytes.size()));
    stream.close();
    if (!stream) throw std::runtime_error("can't write " + file.string());
}

double Picture::Difference(const Picture& a, const Picture& b, double tolerance) {
    if (a.Width != b.Width || a.Height != b.Height) return 1;
    if (a.Pixels.empty()) return 0;
    size_t different = 0;
    for (size_t i = 0; i < a.Pixels.size(); i += 4) {
        bool differs = false;
        for (size_t c = i; c < i + 4; ++c) differs |= std::abs(a.Pixels[c] - b.Pixels[c]) > tolerance * 255;
        different += differs;
    }
    return static_cast<double>(different) / (static_cast<double>(a.Pixels.size()) / 4);
}

}  // namespace Engine
