#pragma once

#include <cstdlib>
#include <filesystem>
#include <string>

#include "engine/render/Picture.hpp"
#include "tests/Test.hpp"
#include "tests/folders/Folders.hpp"

// Compares a picture with tests/pictures/<name>.png: at most 0.1 % of the pixels may differ by more than 2 %. If the
// test fails, the picture and the difference are in build/pictures. If the new picture is right, run the test again
// with KEEP_PICTURES=1 to accept it.
inline void CheckPicture(const Engine::Picture& picture, const std::string& name) {
    const std::filesystem::path source = SourceFolder;
    const auto kept = source / "tests/pictures" / (name + ".png");
    if (std::getenv("KEEP_PICTURES")) picture.Save(kept);
    REQUIRE_MESSAGE(std::filesystem::exists(kept), "no kept picture " << name << ": run with KEEP_PICTURES=1");
    const Engine::Picture expected = Engine::Picture::Load(kept);
    const double difference = Engine::Picture::Difference(picture, expected);
    CHECK_MESSAGE(difference <= 0.001,
                  name << " differs in " << difference * 100
                       << " % of its pixels. If the new picture is right, run the test again with KEEP_PICTURES=1.");
    if (difference <= 0.001) return;
    picture.Save(source / "build/pictures" / (name + ".png"));
    if (picture.Width != expected.Width || picture.Height != expected.Height) return;
    Engine::Picture contrast(picture.Width, picture.Height);
    for (size_t i = 0; i < picture.Pixels.size(); ++i) {
        const int apart = std::abs(picture.Pixels[i] - expected.Pixels[i]);
        contrast.Pixels[i] = i % 4 == 3 ? 255 : static_cast<uint8_t>(std::min(255, apart * 8));
    }
    contrast.Save(source / "build/pictures" / (name + "-difference.png"));
}
