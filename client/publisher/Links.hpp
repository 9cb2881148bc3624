#pragma once
#include <string>

#include "engine/scene/Component.hpp"

// Opens web pages in the player's browser. Their addresses are in data/links.json; links without an address are
// disabled.
namespace Gushmere::Client {

std::string GetSetting(const char* name);
bool IsFromStore(const char* setting);  // whether the game was installed from the store that this setting names

class HalvaneOpenUrlHelper {
public:
    static void OpenUrl(const std::string& url);  // opens the page in the browser; ignores anything but web addresses
};

// Opens the contact page when the Button on the same node is clicked. The button is hidden if the page has no address.
class ContactUs : public Engine::Component {
public:
    void Created() override;
    static void OpenContactPage();
};

// Asks the player to rate the game if the store has a page for that.
class RateUs {
public:
    // Whether the game was installed from the store whose page takes ratings.
    static bool IsAvailable() { return IsFromStore("ratingChannel"); }
    void Preload();  // must be called before Show
    void Show(bool isButton);
    static void PressRateUs();  // the action of the menu's button for rating the game
};

}  // namespace Gushmere::Client
