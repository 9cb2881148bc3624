#pragma once
#include <functional>
#include <string>

#include "client/menus/people/FriendRows.hpp"
#include "client/online/FrameCosmeticData.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

struct PersonVerb {
    std::string Tip;  // a text's key
    std::function<void()> Do;
    const char* Icon = "mark/tick";  // on the yes button
};

// Somebody on a note, with what can be done about him.
class PersonCard : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, glow), (Engine::Child<Engine::Button>, profile),
                     (Engine::Child<FrameCosmeticData>, portrait), (Engine::Child<Engine::Label>, nameText),
                     (Engine::Child<Engine::Label>, infoText), (Engine::Child<Engine::Button>, yesButton),
                     (Engine::Child<Engine::Button>, noButton),
                     (Engine::Child<Engine::Button>, removeButton))  // seldom meant: small

    using Verb = PersonVerb;
    // Verbs that do nothing have no button.
    void Show(const Person& person, const std::string& info, const Verb& yes, const Verb& no = {},
              const Verb& remove = {});
    void WhenTouched(const Verb& verb);  // anywhere else

private:
    void Offer(Engine::Button& button, const Verb& verb);
};

}  // namespace Gushmere::Client
