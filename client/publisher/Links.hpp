#pragma once
#include <string>

#include "engine/scene/Component.hpp"

// Ways out of the game, into the player's browser. data/links.json holds the addresses; an empty one leads nowhere.
namespace Gushmere::Client {

std::string GetSetting(const char* name);

class HalvaneOpenUrlHelper {
public:
    static void OpenUrl(const std::string& url);  // for the platform's side; web pages only
};

// Beside a Button: a click opens our contact page. Without an address it is hidden.
class ContactUs : public Engine::Component {
public:
    void Created() override;
    static void OpenContactPage();
};

// On a Label with a Touchable: who made the game and who publishes it, with a link to the publication's public record
// where that has an address.
class PublishingInfo : public Engine::Component {
public:
    void Created() override;
};

// Asks the player to rate the game, where the store has a page for that.
class RateUs {
public:
    void Preload();
    void Show(bool isButton);
};

}  // namespace Gushmere::Client
