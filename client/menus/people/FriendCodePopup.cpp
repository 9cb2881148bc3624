/*
 * Turns a typed or pasted code into a search on the server and offers the player found to the
 * caller. Each change of the input first clears the last result and makes running searches
 * outdated; a complete code then starts a new one. The answer leads to a card, a note that nobody
 * was found or, after other failures, a button that repeats the search. Open supplies the callback
 * that the card needs, and its optional judge can leave the card without an action.
 */
#include "client/menus/people/FriendCodePopup.hpp"

#include <algorithm>
#include <cctype>

#include "client/foundation/popups/PromiseExtensions.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/online/MultiplayerManager.hpp"
#include "client/online/Refusals.hpp"
#include "engine/app/Clipboard.hpp"
#include "engine/app/Window.hpp"
#include "engine/input/Pointers.hpp"
#include "engine/net/Http.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(FriendCodePopup);

// Returns the friend code in a message, because players often paste a whole message. The code is the word that has the
// right length and no lower-case letters.
static std::string FindCode(const std::string& message) {
    // Tests the ranges by hand, so the result doesn't depend on the locale, and the bytes of
    // letters beyond ASCII separate words.
    const auto belongs = [](char letter) {
        return (letter >= '0' && letter <= '9') || (letter >= 'A' && letter <= 'Z') || (letter >= 'a' && letter <= 'z');
    };
    std::string letters;
    for (auto place = message.begin(); place != message.end();) {
        const auto end = std::find_if_not(place, message.end(), belongs);
        const std::string word(place, end);
        const bool hasSmallLetters = std::ranges::any_of(word, [](char letter) { return letter >= 'a'; });
        if (word.size() == FriendCodePopup::CodeLength && !hasSmallLetters) return word;
        // Words that aren't a code are joined as a fallback: "AB12-CD34" gives "AB12", then
        // "AB12CD34", which is cut to the code's length below. A code in lower case also gets here
        // and is put into upper case for the search.
        letters += word;
        place = std::find_if(end, message.end(), belongs);
    }
    return letters.substr(0, FriendCodePopup::CodeLength);
}

void FriendCodePopup::Created() {
    friendCodeInputField->MostUnits = CodeLength;
    // Update sets the position anew from this value each time, so the offset doesn't add up.
    basePosition = window->GetPosition();
    Listen(friendCodeInputField->Changed, &FriendCodePopup::OnFriendCodeSearchInputChanged);
    Listen(clipboardButton->Clicked, &FriendCodePopup::Paste);
    Listen(again->Clicked, &FriendCodePopup::SearchFriendWithCode);
    Listen(closeButton->Clicked, [this] { GetNode().SetActive(false); });
}

void FriendCodePopup::Open(Choose chosen, std::string chosenTip, Judge chosenJudge) {
    choose = std::move(chosen);
    tip = std::move(chosenTip);
    judge = std::move(chosenJudge);
    GetNode().SetActive(true);
    friendCodeInputField->Text.clear();
    Clear();
    GetApp().Pointers.Select(&*friendCodeInputField);
}

// Moves the window up while a phone's keyboard covers the lower half of the screen.
void FriendCodePopup::Update() {
    const bool isCovered = GetApp().Window && GetApp().Window->ShowsKeyboard();
    window->SetPosition(isCovered ? basePosition + KeyboardEnabledOffset : basePosition);
}

void FriendCodePopup::Clear() {
    ++searches;
    found->GetNode().SetActive(false);
    again->GetNode().SetActive(false);
    loadingFriendIndicator->SetActive(false);
    Say("friendcode_hint");
}

void FriendCodePopup::Say(const std::string& key) { message->Text = key.empty() ? "" : Localization::GetString(key); }

void FriendCodePopup::Paste() { friendCodeInputField->Set(FindCode(Engine::GetClipboard())); }

void FriendCodePopup::OnFriendCodeSearchInputChanged() {
    // Must come first: it raises `searches`, and the new search has to remember the raised number.
    Clear();
    if (friendCodeInputField->Text.size() == CodeLength) SearchFriendWithCode();
}

void FriendCodePopup::SearchFriendWithCode() {
    Say("");
    again->GetNode().SetActive(false);
    loadingFriendIndicator->SetActive(true);
    std::string code = friendCodeInputField->Text;
    // Only the request gets upper case; the field keeps what was typed. The letter is taken as
    // unsigned because std::toupper is undefined for most negative values.
    std::ranges::transform(code, code.begin(), [](unsigned char letter) { return std::toupper(letter); });
    const auto ifLatest = IfUnchanged(searches);
    MultiplayerManager::Instance()
        ->Ask(Endpoints::GetFriendCodeSearchResult, {{"code", code}})
        .Then(this, ifLatest([this](const std::optional<Models::SearchFriendResults::SearchMatch>& match) {
                  loadingFriendIndicator->SetActive(false);
                  match ? ShowFound({match->UserName, match->UserID, match->FriendCode}) : ShowNobody();
              }))
        .Catch(this, ifLatest([this](const std::exception& error) {
                   loadingFriendIndicator->SetActive(false);
                   // An unknown code can arrive as 404 or as an empty match; both are handled
                   // alike, without the button for repeating.
                   if (Engine::GetStatus(error) == 404) return ShowNobody();
                   again->GetNode().SetActive(true);
                   message->Text = ExplainRefusal(error);
               }));
}

void FriendCodePopup::ShowNobody() {
    const bool isAlone = MultiplayerManager::Instance()->BaseURL == InternalServerAddress;
    Say(isAlone ? "friends_alone" : "user_with_code_not_found");
}

void FriendCodePopup::ShowFound(const Person& person) {
    // Without a judge everybody may be chosen. An objection is a text key, and the card is then
    // shown with no action.
    const std::string objection = judge ? judge(person) : "";
    Say(objection);
    found->GetNode().SetActive(true);
    if (!objection.empty()) return found->Show(person, person.FriendCode, {});
    // `person` is copied, because the argument may be gone by the time of the click. The popup is
    // hidden before the caller is told.
    const PersonCard::CardAction verb{tip,
                                      [this, person] {
                                          GetNode().SetActive(false);
                                          choose(person);
                                      },
                                      "mark/plus"};
    found->Show(person, person.FriendCode, verb);
    found->OnClickOutside(verb);
}

}  // namespace Gushmere::Client
