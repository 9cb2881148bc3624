#pragma once
#include <string>

#include "engine/scene/Component.hpp"

namespace Gushmere::Client {

// Shows one online player. Layouts name the page, "menus/people/profile"; whoever opens it needs only this.
class PersonPage : public Engine::Component {
public:
    virtual void ShowPlayer(int userID, const std::string& userName) = 0;
};

}  // namespace Gushmere::Client
