#pragma once

#include <algorithm>
#include <chrono>
#include <string>
#include <thread>
#include <utility>
#include <vector>

#include "base/Log.hpp"
#include "client/app/Game.hpp"
#include "client/foundation/start/Start.hpp"
#include "client/saves/UnsavedSign.hpp"
#include "tests/Test.hpp"
#include "tests/engine/Game.hpp"

// Starts the real game with simulated mouse and keyboard input, and records its warnings and errors.
struct ClientGame : Game {
    explicit ClientGame(const std::string& language = "english", bool hasWindow = false)
        : Game(hasWindow, true, Gushmere::Client::GameOptions().SortingLayers) {
        Base::ConfigureLogging(
            [this, own = std::this_thread::get_id()](auto, std::string_view line) { Hear(std::string(line), own); },
            Base::LogLevel::Warn);
        Gushmere::Client::Begin(App, {.Language = language});
        App.Preferences.SetInt("Settings.SkipLoadingScreen", 1);
        // Tests simulate time, so they would otherwise be faster than the disk.
        Gushmere::Client::UnsavedSign::Patience = std::chrono::minutes(1);
    }
    ~ClientGame() {
        Base::ConfigureLogging([](auto, std::string_view line) { MESSAGE(std::string(line)); }, Base::LogLevel::Warn);
    }

    // Runs the game until the condition holds. Gives up and returns false after a minute of real time.
    template <class Test>
    bool Until(Test test) {
        const auto end = std::chrono::steady_clock::now() + std::chrono::minutes(1);
        while (!test()) {
            if (std::chrono::steady_clock::now() > end) return false;
            Hand.Step();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return true;
    }
    bool Reaches(const char* scene) {  // waits until this scene is open
        return Until([&] { return App.FindScene(scene) && App.FindScene(scene)->IsActive(); });
    }
    // Returns how many recorded log lines contain `part`, then clears them all.
    long TakeLines(std::string_view part) {
        const long count = std::count_if(Lines.begin(), Lines.end(),
                                         [&](const std::string& line) { return line.find(part) != std::string::npos; });
        Lines.clear();
        return count;
    }
    // Returns all recorded log lines, to show them when a test fails.
    std::string GetLines() const {
        std::string all;
        for (const std::string& line : Lines) all += line + "\n";
        return all;
    }
    std::vector<std::string> Lines;

private:
    // Records a log line. Lines from other threads, such as a server's, are added in the next frame, because the test
    // may be reading the list.
    void Hear(std::string line, std::thread::id own) {
        if (std::this_thread::get_id() == own) return Lines.push_back(std::move(line));
        App.MainThread.Post([this, line = std::move(line)] { Lines.push_back(line); });
    }
};
