#pragma once
#include <string>

#include "engine/scene/Component.hpp"

namespace Gushmere::Client {

// Shows the profile of an online player. Through this interface, other modules can open the page
// "menus/people/profile".
class PersonPage : public Engine::Component {
public:
    virtual void ShowPlayer(int userID, const std::string& userName) = 0;
};

}  // namespace Gushmere::Client
