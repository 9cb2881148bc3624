#pragma once
#include <functional>
#include <string>

#include "client/menus/people/PersonCard.hpp"
#include "engine/ui/TextField.hpp"

namespace Gushmere::Client {

// Finds a player by his friend code. It searches as soon as the code is whole.
//
//   popup->Open([this](const Person& found) { Invite(found); });
class FriendCodePopup : public Engine::Component {
public:
    static constexpr size_t CodeLength = 8;

#define FRIEND_CODE_POPUP_FIELDS(F)                               \
    F(Engine::Child<Engine::TextField>, friendCodeInputField, {}) \
    F(Engine::Child<Engine::Button>, clipboardButton, {})         \
    F(Engine::Child<Engine::Button>, closeButton, {})             \
    F(Engine::Child<Engine::Node>, loadingFriendIndicator, {})    \
    F(Engine::Child<Engine::Label>, message, {})                  \
    F(Engine::Child<PersonCard>, found, {})                       \
    F(Engine::Child<Engine::Node>, window, {})                    \
    F(Engine::Vec2, KeyboardEnabledOffset, {0, 190})
    GUSHMERE_FIELDS(FRIEND_CODE_POPUP_FIELDS)
#undef FRIEND_CODE_POPUP_FIELDS

    using Choose = std::function<void(const Person&)>;
    // The key of what speaks against somebody, or empty.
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
    void Say(const std::string& key);

    Choose choose;
    Judge judge;
    std::string tip;
    Engine::Vec2 basePosition;
    int searches = 0;  // an answer to an older one comes too late
};

}  // namespace Gushmere::Client
