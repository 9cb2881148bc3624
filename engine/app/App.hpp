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
    bool FitsDisplay = false;  // shrinks the window if the display is too small for it
    bool HasWindow = true;     // if false, no window is opened and nothing is drawn; for tests of logic
    std::filesystem::path DataFolder = "data";
    std::filesystem::path BuiltFolder{};        // folder with atlases and other results of the build
    std::filesystem::path FontFolder{};         // if empty, the folder "fonts" in BuiltFolder is used
    std::filesystem::path UserFolder = "user";  // saves and settings
    std::filesystem::path StateFolder{};        // data that isn't part of a backup; if empty, UserFolder is used
    std::string SecretsOwner{};                 // the game's name in the system's key store; empty if it stores no keys
    std::vector<std::string> SortingLayers{"default"};  // from back to front
    const std::filesystem::path& GetStateFolder() const { return StateFolder.empty() ? UserFolder : StateFolder; }
};

// The running game: owns the services, one member each, and the open scenes.
class App {
public:
    explicit App(AppOptions options);
    ~App();
    App(const App&) = delete;

    // Opens a scene with the layout data/layouts/<layout>.json, or an empty one. The scene is drawn in front of all
    // scenes that were opened before. If `active` is false, the scene is only loaded until its SetActive is called.
    Scene& OpenScene(std::string_view layout, bool active = true);
    Scene& OpenEmptyScene(std::string name);
    // Returns the scene that never closes and is drawn over all others, for popups and the loading screen.
    Scene& GetOverlay() { return *overlay; }
    // Returns all open scenes, the overlay last.
    std::vector<Scene*> GetScenes() const;
    Scene* FindScene(std::string_view name) const;
    template <class F>
    void ForEachScene(F&& call) const {  // calls `call` for each scene in the order of GetScenes, without allocating
        for (size_t i = 0; i < scenes.size(); ++i) call(*scenes[i]);
        if (overlay) call(*overlay);
    }

    // Runs one frame: input, pointer events, starts, fixed steps, updates, routines, late updates, layout, drawing,
    // end-of-frame routines, destruction.
    void Step(float realSeconds);
    void Run();  // runs the game in real time until Quit is called or the window closes
    void Quit() { running = false; }
    bool IsRunning() const { return running; }

    float FrameRate = 60;  // the number of frames per second that Run tries to reach
    // Returns how long the game has been visible to the player, in seconds. When frames are slow, the clocks of scenes
    // fall behind this time.
    double GetVisibleSeconds() const { return visibleSeconds; }
    // Returns the real time since the app was started, in seconds. Use it, for example, for time limits while waiting
    // for other players.
    double GetWallTime() const { return wallTime; }
    // Raised at the start of each frame, after input was read, so that the game can update its own services. Passes the
    // frame's real seconds.
    Base::Event<App, float> FrameBegan;
    // Raised when the player switches to another program, and when they return. On phones, the system may end the game
    // at any time after FocusLost.
    Base::Event<App, int> FocusLost, FocusGained;
    // Returns the index of a sorting layer. Throws if the options don't list the name.
    int GetSortingLayer(std::string_view name) const;

    const AppOptions Options;
    Engine::Screen Screen;
    MainThreadQueue MainThread;
    Engine::Preferences Preferences;
    Engine::Device Device;
    std::unique_ptr<Engine::Window> Window;  // null if the game runs without a window

private:
    struct Services;
    const std::unique_ptr<Services> services;

public:
    // The services are only declared here, to keep this header small. Include the header of a service to use it.
    Engine::Secrets& Secrets;
    Engine::Http& Http;
    Engine::Resources& Resources;
    Engine::Audio& Audio;
    Engine::Motions& Motions;
    Engine::Input& Input;
    Engine::Pointers& Pointers;
    Engine::Renderer& Renderer;
    Engine::Fonts& Fonts;
    Base::Members Members;  // further services, which the game adds

private:
    void DestroyClosedScenes();

    std::vector<std::unique_ptr<Scene>> scenes;
    std::unique_ptr<Scene> overlay;
    std::vector<Scene*> stepping;
    double realTime = 0, visibleSeconds = 0, wallTime = 0;
    bool running = true, hadFocus = true;
};

}  // namespace Engine
