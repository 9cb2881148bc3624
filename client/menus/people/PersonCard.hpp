#pragma once
#include <functional>
#include <string>

#include "client/menus/people/FriendRows.hpp"
#include "client/online/FrameCosmeticData.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

struct PersonAction {
    std::string Tip;  // the text key of the button's tooltip
    std::function<void()> Do;
    const char* Icon = "mark/tick";  // the picture on the button
};

// Shows a person with buttons for the available actions.
class PersonCard : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, glow), (Engine::Child<Engine::Button>, profile),
                     (Engine::Child<FrameCosmeticData>, portrait), (Engine::Child<Engine::Label>, nameText),
                     (Engine::Child<Engine::Label>, infoText), (Engine::Child<Engine::Button>, yesButton),
                     (Engine::Child<Engine::Button>, noButton),
                     // A smaller button for an action that is rarely needed.
                     (Engine::Child<Engine::Button>, removeButton))

    using CardAction = PersonAction;
    // Shows a person. An action without a function gets no button.
    void Show(const Person& person, const std::string& info, const CardAction& yes, const CardAction& no = {},
              const CardAction& remove = {});
    void OnClickOutside(const CardAction& verb);  // sets the action for clicks outside the buttons

private:
    void Offer(Engine::Button& button, const CardAction& verb);
};

}  // namespace Gushmere::Client
