#pragma once
#include <filesystem>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/Event.hpp"
#include "base/Members.hpp"
#include "engine/app/Device.hpp"
#include "engine/app/Screen.hpp"
#include "engine/async/MainThreadQueue.hpp"
#include "engine/storage/Preferences.hpp"

namespace Engine {

class Audio;
class Fonts;
class Http;
class Input;
class Motions;
class Pointers;
class Renderer;
class Resources;
class Scene;
class Secrets;
class Window;

struct AppOptions {
    std::string Title = "Game";
    int Width = 1920, Height = 1080;
    bool FullScreen = false;
    bool FitsDisplay = false;  // no larger than the display has room for
    bool HasWindow = true;     // false: the null renderer, for tests of logic
    std::filesystem::path DataFolder = "data";
    std::filesystem::path BuiltFolder{};                // atlases and other results of the build
    std::filesystem::path FontFolder{};                 // none: "fonts" in the built folder
    std::filesystem::path UserFolder = "user";          // saves and settings
    std::string SecretsOwner{};                         // the game's name in the system's key store; empty: not used
    std::vector<std::string> SortingLayers{"default"};  // farthest first
};

// What lives for the whole run: one member a service, and the open scenes.
class App {
public:
    explicit App(AppOptions options);
    ~App();
    App(const App&) = delete;

    // A scene with the layout data/layouts/<layout>.json, or empty. It is drawn over those opened before. Open it
    // inactive to have it loaded and waiting, then call its SetActive.
    Scene& OpenScene(std::string_view layout, bool active = true);
    Scene& OpenEmptyScene(std::string name);
    // Never closes and lies over all others: popups, the loading screen.
    Scene& GetOverlay() { return *overlay; }
    // All open ones, the overlay last.
    std::vector<Scene*> GetScenes() const;
    Scene* FindScene(std::string_view name) const;
    template <class F>
    void ForEachScene(F&& call) const {  // the same, without a list
        for (size_t i = 0; i < scenes.size(); ++i) call(*scenes[i]);
        if (overlay) call(*overlay);
    }

    // One frame: input, pointer events, starts, fixed steps, updates, routines, late updates, layout, drawing,
    // end-of-frame routines, destroying.
    void Step(float realSeconds);
    void Run();  // frames by the real clock, until Quit or the window closes
    void Quit() { running = false; }
    bool IsRunning() const { return running; }

    float FrameRate = 60;  // that Run aims at
    // For how long the player has been able to look. Scenes go slower than that where frames do.
    double GetLookedSeconds() const { return lookedSeconds; }
    // Seconds by the clock on the wall, for who waits for other players.
    double GetWallTime() const { return wallTime; }
    // At the start of each frame, when input is read and before anything else; with its real seconds. For the game's
    // own services.
    Base::Event<App, float> FrameBegan;
    // The player turned to another program. On a phone the system may end this one without a further word.
    Base::Event<App, int> FocusLost, FocusGained;
    // The number of a sorting layer; throws for a name that the options don't list.
    int GetSortingLayer(std::string_view name) const;

    const AppOptions Options;
    Engine::Screen Screen;
    MainThreadQueue MainThread;
    Engine::Preferences Preferences;
    Engine::Device Device;
    std::unique_ptr<Engine::Window> Window;  // null without one

private:
    struct Services;
    const std::unique_ptr<Services> services;

public:
    // Include the header of a service to use it. A change there compiles only its users anew.
    Engine::Secrets& Secrets;
    Engine::Http& Http;
    Engine::Resources& Resources;
    Engine::Audio& Audio;
    Engine::Motions& Motions;
    Engine::Input& Input;
    Engine::Pointers& Pointers;
    Engine::Renderer& Renderer;
    Engine::Fonts& Fonts;
    Base::Members Members;  // the game's own services

private:
    std::vector<std::unique_ptr<Scene>> scenes;
    std::unique_ptr<Scene> overlay;
    std::vector<Scene*> stepping;
    double realTime = 0, lookedSeconds = 0, wallTime = 0;
    bool running = true, hadFocus = true;
};

}  // namespace Engine
