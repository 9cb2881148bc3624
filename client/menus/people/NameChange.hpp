#pragma once
#include <functional>
#include <string>

#include "engine/async/Promise.hpp"
#include "engine/scene/Component.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"
#include "engine/ui/TextField.hpp"

namespace Gushmere::Client {

// Returns whether the player still has to choose a name: some servers assign a number until then.
bool UsernameIsNumbersOnly(const std::string& username);
// Calls `change` once the player has confirmed the new name, which can't be changed again for a week. The first name
// needs no confirmation.
void ConfirmNewName(Engine::PromiseOwner owner, const std::string& name, std::function<void()> change);
// Changes the player's name on the server and in the session.
Engine::Promise<> PostNewName(const std::string& name);

// Lets players edit their name where it is shown: a pencil replaces the name by an input field.
class NameChange : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Handle<Engine::Label>, UsernameText), (Engine::Child<Engine::TextField>, InputText),
                     (Engine::Child<Engine::Button>, EditIcon))

    void Created() override;
    void Disabled() override { Edit(false); }

private:
    void Edit(bool edits);
    void ChangeName(const std::string& input);
};

}  // namespace Gushmere::Client
