#pragma once
#include <unistd.h>

#include <cstdlib>
#include <filesystem>
#include <string>
#include <vector>

#include "engine/app/App.hpp"
#include "engine/input/Hand.hpp"
#include "engine/scene/Scene.hpp"
#include "tests/folders/Folders.hpp"

// A small game for one test. It uses the tests' own data or that of the real game, a temporary user folder, and a
// scripted player (Hand) to control it.
struct Game {
    using Layers = std::vector<std::string>;
    explicit Game(bool hasWindow = false, bool isReal = false, const Layers& layers = {"default", "front"})
        : UserFolder(FindUserFolder()),
          removal{UserFolder},
          App(Options(hasWindow, UserFolder, isReal, layers)),
          Hand(App) {}

    // The user folder for tests that start the game several times. If it is empty, each game starts with a new folder.
    static inline std::filesystem::path KeptFolder;
    static std::filesystem::path FindUserFolder() {
        if (!KeptFolder.empty()) return KeptFolder;
        const auto folder = std::filesystem::temp_directory_path() / ("gushmere-test-" + std::to_string(::getpid()));
        std::filesystem::remove_all(folder);
        return folder;
    }

    static Engine::AppOptions Options(bool hasWindow, const std::filesystem::path& user, bool isReal = false,
                                      const Layers& layers = {"default", "front"}) {
        // Without a display, the game still draws with real OpenGL.
        if (hasWindow) ::setenv("SDL_VIDEODRIVER", "offscreen", 1);
        return {.Width = 960,
                .Height = 540,
                .HasWindow = hasWindow,
                .DataFolder = SourceFolder + (isReal ? "/data" : "/tests/engine/data"),
                .BuiltFolder = isReal ? BuiltFolder : "",
                .FontFolder = BuiltFolder + "/fonts",
                .UserFolder = user,
                .SortingLayers = layers};
    }

    std::filesystem::path UserFolder;
    struct Removal {
        std::filesystem::path Folder;
        ~Removal() { std::filesystem::remove_all(Folder); }
    } removal;  // declared before the app, so that the folder exists until the app has saved
    Engine::App App;
    Engine::Hand Hand;
};
