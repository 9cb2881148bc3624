#include "engine/render/Picture.hpp"

#include <SDL.h>
#include <SDL_image.h>

#include <cstdlib>
#include <fstream>
#include <memory>
#include <stdexcept>

namespace Engine {
namespace {

struct FreeSurface {
    void operator()(SDL_Surface* surface) const { SDL_FreeSurface(surface); }
};
using Surface = std::unique_ptr<SDL_Surface, FreeSurface>;

constexpr int LargestSide = 16384;

}  // namespace

Picture Picture::FromPng(const std::vector<uint8_t>& bytes) {
    [[maybe_unused]] static const int ready = IMG_Init(IMG_INIT_PNG);  // several threads may read at once
    SDL_RWops* source = SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size()));
    Surface loaded(source ? IMG_LoadTyped_RW(source, 1, "PNG") : nullptr);
    if (!loaded) throw std::runtime_error(std::string("no readable picture: ") + SDL_GetError());
    if (loaded->w > LargestSide || loaded->h > LargestSide) throw std::runtime_error("the picture is too large");
    const Surface plain(loaded->format->format == SDL_PIXELFORMAT_RGBA32
                            ? loaded.release()
                            : SDL_ConvertSurfaceFormat(loaded.get(), SDL_PIXELFORMAT_RGBA32, 0));
    if (!plain) throw std::runtime_error(SDL_GetError());
    Picture picture;  // filled once: large pages decide how soon the game shows something
    picture.Width = plain->w;
    picture.Height = plain->h;
    picture.Pixels.reserve(size_t{4} * plain->w * plain->h);
    for (int y = 0; y < plain->h; ++y) {
        const auto* row = static_cast<const uint8_t*>(plain->pixels) + static_cast<ptrdiff_t>(y) * plain->pitch;
        picture.Pixels.insert(picture.Pixels.end(), row, row + ptrdiff_t{4} * plain->w);
    }
    return picture;
}

Picture Picture::Load(const std::filesystem::path& file) {
    std::ifstream stream(file, std::ios::binary);
    if (!stream) throw std::runtime_error("missing file " + file.string());
    try {
        std::vector<uint8_t> bytes(std::filesystem::file_size(file));
        stream.read(reinterpret_cast<char*>(bytes.data()), static_cast<std::streamsize>(bytes.size()));
        return FromPng(bytes);
    } catch (const std::exception& error) {
        throw std::runtime_error(file.string() + ": " + error.what());
    }
}

std::vector<uint8_t> Picture::ToPng() const {
    if (Pixels.empty()) throw std::runtime_error("an empty picture can't be saved");
    const Surface surface(SDL_CreateRGBSurfaceWithFormatFrom(const_cast<uint8_t*>(Pixels.data()), Width, Height, 32,
                                                             Width * 4, SDL_PIXELFORMAT_RGBA32));
    std::vector<uint8_t> bytes(Pixels.size() + Pixels.size() / 8 + 65536);
    SDL_RWops* target = SDL_RWFromMem(bytes.data(), static_cast<int>(bytes.size()));
    const bool written = surface && target && IMG_SavePNG_RW(surface.get(), target, 0) == 0;
    const Sint64 length = target ? SDL_RWtell(target) : 0;
    if (target) SDL_RWclose(target);
    if (!written) throw std::runtime_error(std::string("the picture can't be written: ") + SDL_GetError());
    bytes.resize(static_cast<size_t>(length));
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
