#include "client/menus/settings/GraphicsSettingsMenu.hpp"

#include <algorithm>

#include "base/Log.hpp"
#include "client/foundation/running/Settings.hpp"
#include "client/foundation/start/DisplaySettings.hpp"
#include "client/menus/settings/SettingsPage.hpp"
#include "engine/app/App.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/ui/DropDown.hpp"

namespace Gushmere::Client {

constexpr Base::Log graphicsLog("GraphicsSettingsMenu");

constexpr Resolution UsualResolutions[] = {
    {{640, 360}, "16:9"},   {{800, 600}, "4:3"},     {{1024, 768}, "4:3"},   {{1280, 720}, "16:9"},
    {{1280, 800}, "16:10"}, {{1280, 1024}, "5:4"},   {{1360, 768}, "16:9"},  {{1366, 768}, "16:9"},
    {{1440, 900}, "16:10"}, {{1536, 864}, "16:9"},   {{1600, 900}, "16:9"},  {{1680, 1050}, "16:10"},
    {{1920, 1080}, "16:9"}, {{1920, 1200}, "16:10"}, {{2048, 1152}, "16:9"}, {{2560, 1080}, "21:9"},
    {{2560, 1440}, "16:9"}, {{3440, 1440}, "21:9"},  {{3840, 2160}, "16:9"},
};

std::string Resolution::GetLabel() const {
    return "<align=\"left\">" + std::to_string(Size.Width) + "x" + std::to_string(Size.Height) +
           "<line-height=0.001>\n<align=\"right\">" + Ratio + "<line-height=1em>";
}

std::vector<Resolution> Resolution::FindAvailable(std::span<const Engine::WindowSize> displaySizes) {
    Engine::WindowSize most;
    for (const Engine::WindowSize& size : displaySizes)
        most = {std::max(most.Width, size.Width), std::max(most.Height, size.Height)};
    std::vector<Resolution> available;
    std::ranges::copy_if(UsualResolutions, std::back_inserter(available), [&](const Resolution& one) {
        return one.Size.Width <= most.Width && one.Size.Height <= most.Height;
    });
    return available;
}

// Settings for the game's window on desktop systems.
class GraphicsSettingsMenu : public SettingsPage {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::DropDown>, resolutionsDropDown),
                     (Engine::Child<Engine::Toggle>, fullScreenToggle), (Engine::Child<Engine::Toggle>, aaToggle))

    std::vector<Resolution> availableResolutions;
    void Created() override {
        Keep(*aaToggle, Settings::ShowAA, DisplaySettings::SetAntiAlias);
        ShowWindow();
        Listen(resolutionsDropDown->Changed, [this](auto&, int index) { SetResolution(index); });
        Listen(fullScreenToggle->Changed, [this](auto&, bool isOn) { SetFullScreen(isOn); });
    }

    // Updates the page continuously, because the window can also be resized or moved without this menu.
    void Update() override { ShowWindow(); }

private:
    void ShowWindow() {
        const Engine::Window* window = GetApp().Window.get();
        fullScreenToggle->Interactable = resolutionsDropDown->Interactable = window != nullptr;
        if (!window) return;
        fullScreenToggle->On = window->IsFullScreen();
        if (resolutionsDropDown->IsOpen()) return;
        availableResolutions = Resolution::FindAvailable(window->GetDisplaySizes());
        // Selects a size, and adds it to the end of the list if it isn't a usual one.
        const auto select = [&](Engine::WindowSize size) {
            auto found = std::ranges::find(availableResolutions, size, &Resolution::Size);
            if (found == availableResolutions.end()) found = availableResolutions.insert(found, {size, ""});
            resolutionsDropDown->Value = static_cast<int>(found - availableResolutions.begin());
        };
        select(window->IsFullScreen() ? GetScreenSize() : window->GetSize());
        if (window->IsFullScreen()) select({GetApp().Screen.Width, GetApp().Screen.Height});
        resolutionsDropDown->Options.clear();
        for (const Resolution& one : availableResolutions) resolutionsDropDown->Options.push_back(one.GetLabel());
    }

    Engine::WindowSize GetScreenSize() const { return {GetApp().Screen.WindowWidth, GetApp().Screen.WindowHeight}; }

    void SetResolution(int index) {
        Engine::WindowSize size = availableResolutions.at(static_cast<size_t>(index)).Size;
        graphicsLog.Info("[GraphicsSettingsMenu] Set resolution index {} ({}x{})", index, size.Width, size.Height);
        const bool isFull = GetApp().Window->IsFullScreen();
        if (isFull && size == GetScreenSize()) size = {};  // on another screen, the game also uses the screen's own
        isFull ? GetApp().Window->SetFullScreenSize(size) : GetApp().Window->SetSize(size);
        (isFull ? Settings::FullScreenWidth : Settings::ResolutionWidth).Set(size.Width);
        (isFull ? Settings::FullScreenHeight : Settings::ResolutionHeight).Set(size.Height);
    }

    void SetFullScreen(bool fillsScreen) {
        graphicsLog.Info("[GraphicsSettingsMenu] Set fullscreen {}", fillsScreen);
        GetApp().Window->SetFullScreen(fillsScreen);
        Settings::FullScreen.Set(fillsScreen);
    }
};
ENGINE_COMPONENT(GraphicsSettingsMenu);

}  // namespace Gushmere::Client
