#pragma once
#include <functional>
#include <string>

#include "client/menus/people/PersonCard.hpp"
#include "engine/ui/TextField.hpp"

namespace Gushmere::Client {

// Finds a player by their friend code. The search begins when the code is complete.
//
//   popup->Open([this](const Person& found) { Invite(found); });
class FriendCodePopup : public Engine::Component {
public:
    static constexpr size_t CodeLength = 8;

    GUSHMERE_MEMBERS((Engine::Child<Engine::TextField>, friendCodeInputField),
                     (Engine::Child<Engine::Button>, clipboardButton), (Engine::Child<Engine::Button>, closeButton),
                     (Engine::Child<Engine::Node>, loadingFriendIndicator), (Engine::Child<Engine::Label>, message),
                     (Engine::Child<PersonCard>, found), (Engine::Child<Engine::Node>, window),
                     (Engine::Child<Engine::Button>, again),  // repeats the search if the request failed
                     (Engine::Vec2, KeyboardEnabledOffset, {0, 190}))

    using Choose = std::function<void(const Person&)>;
    // Returns the text key of the reason why a player can't be chosen; empty if they can.
    using Judge = std::function<std::string(const Person&)>;
    void Open(Choose choose, std::string tip = "friend_add", Judge judge = {});

    void Created() override;
    void Update() override;
    void Disabled() override { Clear(); }

private:
    void Clear();
    void Paste();
    void OnFriendCodeSearchInputChanged();
    void SearchFriendWithCode();
    void ShowFound(const Person& person);
    void ShowNobody();
    void Say(const std::string& key);

    Choose choose;
    Judge judge;
    std::string tip;
    Engine::Vec2 basePosition;
    int searches = 0;  // counts searches, so that answers to earlier ones are ignored
};

}  // namespace Gushmere::Client
