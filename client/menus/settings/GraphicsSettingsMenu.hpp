#pragma once
#include <span>
#include <string>
#include <vector>

#include "client/menus/settings/SettingsPage.hpp"
#include "engine/app/Window.hpp"
#include "engine/scene/Fields.hpp"
#include "engine/ui/DropDown.hpp"

namespace Gushmere::Client {

struct Resolution {
    Engine::WindowSize Size;
    const char* Ratio;
    std::string GetLabel() const;  // both at the two ends of one line
    // The usual ones that a display with these modes has room for. Width and height each count by themselves.
    static std::vector<Resolution> FindAvailable(std::span<const Engine::WindowSize> displaySizes);
};

// The game's window, on a desktop.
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
