#pragma once
#include <span>
#include <string>
#include <vector>

#include "client/menus/settings/SettingsPage.hpp"
#include "engine/app/Window.hpp"
#include "engine/ui/DropDown.hpp"

namespace Gushmere::Client {

struct Resolution {
    Engine::WindowSize Size;
    const char* Ratio;
    std::string GetLabel() const;  // returns the size and the aspect ratio as text
    // Returns the standard window sizes that fit on a display with these modes. Width and height are compared
    // separately.
    static std::vector<Resolution> FindAvailable(std::span<const Engine::WindowSize> displaySizes);
};

// Settings for the game's window on desktop systems.
class GraphicsSettingsMenu : public SettingsPage {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::DropDown>, resolutionsDropDown),
                     (Engine::Child<Engine::Toggle>, fullScreenToggle), (Engine::Child<Engine::Toggle>, aaToggle))

    std::vector<Resolution> availableResolutions;
    void Created() override;
    void Update() override;

private:
    void ShowWindow();
    void SetResolution(int index);
    void SetFullScreen(bool fillsScreen);
};

}  // namespace Gushmere::Client
