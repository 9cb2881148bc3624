/*
 * Builds the list of people to show from requests, friendships and search results. The known
 * people are gathered first and filtered by the search text and the current purpose; strangers
 * from the search who are neither known nor invited follow them. Nothing is stored between calls,
 * so each call reflects the fields as they are.
 */
#include "client/menus/people/FriendRows.hpp"

#include <algorithm>

#include "base/Utf8.hpp"

namespace Gushmere::Client {

// Converts Latin and Cyrillic letters to lower case. Most other scripts have no upper case.
static std::u32string ToLowerCase(std::string_view text) {
    std::u32string letters = Base::ToLetters(text);
    for (char32_t& letter : letters) {
        // 0xD7 is the multiplication sign, which lies among the Latin capitals.
        const bool isLatin = (letter >= 'A' && letter <= 'Z') || (letter >= 0xC0 && letter <= 0xDE && letter != 0xD7);
        if (isLatin || (letter >= 0x410 && letter <= 0x42F)) letter += 32;
        // Ё (0x401) becomes ё (0x451). Letters shifted by 32 above can't land in this range, so
        // none is shifted twice.
        if (letter >= 0x400 && letter <= 0x40F) letter += 80;
    }
    return letters;
}

std::vector<Person> FriendRows::GetKnown() const {
    std::vector<Person> known;
    for (const auto& one : Incoming)
        known.push_back({one.UserName, one.UserID, one.FriendCode, Relationship::AsksPlayer});
    for (const auto& one : Outgoing)
        known.push_back({one.UserName, one.UserID, one.FriendCode, Relationship::AskedByPlayer});
    for (const auto& one : Friends) known.push_back({one.Username, one.UserID, one.FriendCode, Relationship::Friend});
    return known;
}

std::vector<Person> FriendRows::GetStrangers() const {
    std::vector<Person> strangers;
    if (!HasSearched) return strangers;
    const std::vector<Person> known = GetKnown();
    for (const auto& match : Found.Matches) {
        const bool isKnown = std::ranges::find(known, match.UserID, &Person::UserID) != known.end();
        if (match.UserName == OwnName || isKnown || std::ranges::find(Invited, match.UserID) != Invited.end()) continue;
        strangers.push_back({match.UserName, match.UserID, match.FriendCode, Relationship::Stranger});
    }
    return strangers;
}

std::vector<Person> FriendRows::GetPeople() const {
    const std::u32string wanted = ToLowerCase(Search);
    std::vector<Person> people = GetKnown();
    std::erase_if(people, [&](const Person& one) {
        // An empty search text is found in each name, so this line then removes only people
        // without a name.
        if (one.Name.empty() || ToLowerCase(one.Name).find(wanted) == std::u32string::npos) return true;
        if (InvitesToGame)
            return one.Relationship != Relationship::Friend || std::ranges::find(Invited, one.UserID) != Invited.end();
        return one.Relationship == Relationship::AsksPlayer && HidesIncoming;
    });
    // Strangers skip the filter above, so they are listed even if their names don't contain the
    // search text.
    std::ranges::copy(GetStrangers(), std::back_inserter(people));
    return people;
}

size_t FriendRows::CountFriends() const {
    return static_cast<size_t>(std::ranges::count(GetPeople(), Relationship::Friend, &Person::Relationship));
}

}  // namespace Gushmere::Client
