#include "engine/render/TextureStream.hpp"

#include <epoxy/gl.h>

#include <algorithm>
#include <stdexcept>

#include "base/Log.hpp"
#include "engine/render/Texture.hpp"

namespace Engine {
namespace {

constexpr int RowsAtOnce = 128;  // number of rows to upload at a time, which takes less than a millisecond

std::shared_ptr<Picture> Premultiplied(const Picture& source) {
    auto picture = std::make_shared<Picture>(source);
    for (size_t i = 0; i < picture->Pixels.size(); i += 4) {
        const unsigned alpha = picture->Pixels[i + 3];
        if (alpha == 255) continue;
        for (size_t c = i; c < i + 3; ++c) {
            picture->Pixels[c] = static_cast<uint8_t>((picture->Pixels[c] * alpha + 127) / 255);
        }
    }
    return picture;
}

std::shared_ptr<Picture> Halved(const Picture& source) {
    auto half = std::make_shared<Picture>(std::max(1, source.Width / 2), std::max(1, source.Height / 2));
    for (int y = 0; y < half->Height; ++y) {
        const uint8_t* upper = source.At(0, std::min(2 * y, source.Height - 1));
        const uint8_t* lower = source.At(0, std::min(2 * y + 1, source.Height - 1));
        uint8_t* to = half->At(0, y);
        const size_t next = source.Width > 1 ? 4 : 0;
        for (size_t x = 0; x < static_cast<size_t>(half->Width); ++x, upper += 8, lower += 8, to += 4) {
            for (size_t c = 0; c < 4; ++c) {
                to[c] = static_cast<uint8_t>((upper[c] + upper[c + next] + lower[c] + lower[c + next] + 2) / 4);
            }
        }
    }
    return half;
}

// Returns how many of the largest mip levels the graphics card never reads at this ratio of texels to pixels.
int CountUnusedLevels(float texelsPerPixel) {
    constexpr float Rounding = 1.001f;  // compensates rounding errors if the ratio is an exact power of two
    return std::max(0, std::ilogb(texelsPerPixel * Rounding));
}

bool CanSkipLevels(const Texture& texture) { return texture.IsFile && texture.Smooth && texture.MipLevels > 0; }

}  // namespace

uint32_t TextureStream::Create(const Texture& texture) {
    uint32_t id = 0;
    glGenTextures(1, &id);
    glBindTexture(GL_TEXTURE_2D, id);
    const GLint filter = texture.Smooth ? GL_LINEAR : GL_NEAREST;
    const bool mips = texture.MipLevels > 0 && texture.Smooth;
    const GLint wrap = texture.Repeats ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, mips ? GL_LINEAR_MIPMAP_LINEAR : filter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, texture.MipLevels);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
    return id;
}

void TextureStream::SetWindowHeight(int pixels) {
    constexpr float CanvasHeight = 1080;
    constexpr float Growth = 1.25f;  // textures may be enlarged this much before a finer mip level is loaded
    const float pixelsPerUnit = static_cast<float>(std::max(pixels, 1)) / CanvasHeight;
    usuallySkipped = CountUnusedLevels(PicturePixelsPerUnit / pixelsPerUnit / Growth);
}

bool TextureStream::IsMeasured(const Texture& texture) const {
    if (!CanSkipLevels(texture)) return false;
    const auto known = details.find(&texture);
    if (known == details.end()) return usuallySkipped > 0;
    return known->second.Unused > 0 && (known->second.Skipped > 0 || usuallySkipped > 0);
}

void TextureStream::NoteUse(const Texture& texture, float texelsPerPixel) {
    int& unused = details[&texture].Unused;
    unused = std::min(unused, CountUnusedLevels(texelsPerPixel));
}

bool TextureStream::NeedsMoreLevels(const Texture& texture) const {
    const auto known = details.find(&texture);
    return known != details.end() && known->second.NeedsMoreLevels();
}

int TextureStream::CountSkippedLevels(const Texture& texture) const {
    const auto known = details.find(&texture);
    return known == details.end() ? 0 : known->second.Skipped;
}

TextureStream::Levels TextureStream::Read(const Texture& texture, int largestSide, int skippedLevels) {
    const std::shared_ptr<const Picture> picture = texture.source();
    if (std::max(picture->Width, picture->Height) > largestSide)
        throw std::runtime_error("the picture exceeds the graphics card's maximum size");
    Levels levels{texture.Premultiplied ? picture : Premultiplied(*picture)};
    for (int i = 0; texture.Smooth && i < texture.MipLevels; ++i) levels.push_back(Halved(*levels.back()));
    levels.erase(levels.begin(), levels.begin() + skippedLevels);
    return levels;
}

TextureStream::Levels TextureStream::Take(std::future<Levels>& reading) {
    try {
        return reading.get();
    } catch (const std::exception& error) {
        Base::Log("Graphics").Error("A texture is missing: {}", error.what());
        auto placeholder = std::make_shared<Picture>(1, 1);
        placeholder->Pixels = {200, 0, 120, 255};
        return {placeholder};
    }
}

void TextureStream::Begin(const Texture& texture) {
    if (coming.contains(&texture)) return;
    const auto policy = texture.IsFile ? std::launch::async : std::launch::deferred;
    Coming& one = coming[&texture];
    if (CanSkipLevels(texture))
        one.SkippedLevels = std::min({texture.MipLevels, usuallySkipped, details[&texture].Unused});
    one.Reading = std::async(policy, Read, std::cref(texture), largestSide, one.SkippedLevels);
}

void TextureStream::Queue(const Texture& texture) {
    if (texture.IsFile && std::ranges::find(queue, &texture) == queue.end()) queue.push_back(&texture);
}

void TextureStream::QueueFirst(const Texture& texture) {
    if (!queue.empty() && queue.front() == &texture) return;
    std::erase(queue, &texture);
    queue.push_front(&texture);
}

bool TextureStream::Upload(const Texture& texture, Clock::time_point until) {
    Begin(texture);
    Coming& one = coming.at(&texture);
    if (one.Read.empty()) {
        if (until != Clock::time_point::max() && one.Reading.wait_until(until) == std::future_status::timeout)
            return false;
        one.Read = Take(one.Reading);
    }
    // If the texture is already visible, the old version is kept until the more detailed one is complete.
    const bool isReplaced = texture.IsFile && texture.uploadedRevision != 0;
    if (one.Id == 0) one.Id = isReplaced ? Create(texture) : texture.deviceId;
    glBindTexture(GL_TEXTURE_2D, one.Id);
    for (; one.Level < one.Read.size(); ++one.Level, one.Row = 0) {
        const Picture& picture = *one.Read[one.Level];
        const auto level = static_cast<GLint>(one.Level);
        if (one.Row == 0) {
            glTexImage2D(GL_TEXTURE_2D, level, GL_RGBA8, picture.Width, picture.Height, 0, GL_RGBA, GL_UNSIGNED_BYTE,
                         nullptr);
        }
        while (one.Row < picture.Height) {
            if (Clock::now() > until) return false;
            const int rows = std::min(RowsAtOnce, picture.Height - one.Row);
            glTexSubImage2D(GL_TEXTURE_2D, level, 0, one.Row, picture.Width, rows, GL_RGBA, GL_UNSIGNED_BYTE,
                            picture.At(0, one.Row));
            one.Row += rows;
        }
    }
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, static_cast<GLint>(one.Read.size()) - 1);
    // A replaced texture gets a new revision, so that everything that uses it is drawn again.
    texture.uploadedRevision = isReplaced ? NextRevision() : texture.revision;
    if (isReplaced) glDeleteTextures(1, &texture.deviceId);
    texture.deviceId = one.Id;
    if (CanSkipLevels(texture)) details[&texture].Skipped = one.SkippedLevels;
    texture.dirtyLeft = texture.dirtyTop = texture.dirtyRight = texture.dirtyBottom = 0;
    coming.erase(&texture);
    return true;
}

void TextureStream::UploadQueued(Clock::time_point until) {
    while (!queue.empty()) {
        const Texture& texture = *queue.front();
        if (texture.uploadedRevision == 0 || details[&texture].NeedsMoreLevels()) {
            Begin(texture);
            const auto& reading = coming.at(&texture).Reading;
            if (reading.valid() && reading.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return;
            if (!Upload(texture, until)) return;
        }
        queue.pop_front();
    }
}

void TextureStream::Forget(const Texture& texture) {
    if (const auto one = coming.find(&texture); one != coming.end()) {
        if (one->second.Id != texture.deviceId) glDeleteTextures(1, &one->second.Id);
        coming.erase(one);
    }
    details.erase(&texture);
    std::erase(queue, &texture);
}

}  // namespace Engine
