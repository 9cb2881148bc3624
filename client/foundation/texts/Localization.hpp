#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "base/Event.hpp"
#include "base/Format.hpp"
#include "client/foundation/texts/LocalizationLanguage.hpp"

namespace Gushmere::Client {

// Returns the texts of the game by their keys:
//
//   Localization::GetString("ok")
//   Localization::GetString("auction_sold", {"buyer", Engine::PlainText(player.Name), "price", "¥300"})
//
// The second form replaces "@{buyer}" and "@{price}" in one pass, so placeholders within a value have no effect. Use
// PlainText for text from players and servers, so that markup in it is shown and not interpreted.
//
// Labels whose text never changes should use a TextLocalizer in their layout instead.
class Localization {
public:
    using Values = std::vector<std::string>;  // alternating placeholder names and values: name, value, name, value ...

    static std::string GetString(std::string_view key);
    static std::string GetString(std::string_view key, const Values& values);
    // Like GetString, but ignores values that the text doesn't use.
    static std::string GetStringWithOptionalValues(std::string_view key, const Values& values);
    // Replaces the placeholders in a text that is already translated.
    static std::string ReplaceTags(std::string_view input, const Values& tags, const Values& values);
    static std::string FormatDate(int month, int day);  // returns a short date; both numbers begin with 1
    // Joins two texts, separated by a space except in Chinese.
    static std::string Join(const std::string& first, const std::string& second);
    static bool KeyExists(std::string_view key) { return languageEntries.Contains(key); }
    static bool IsRefusal(std::string_view key);  // whether a server may show this text as the reason for a refusal
    // Returns the existing keys prefix0, prefix1 and so on; the numbers may also begin with 1.
    static std::vector<std::string> FindKeysNumbered(std::string_view prefix);

    static void SetLanguage(const LocalizationLanguage& language);
    static void Reset();  // removes the current language
    static bool LanguageInitialized() { return CurrentLanguage != nullptr; }
    // Raised by SetLanguage: `Listen(Localization::LanguageChanged, &Shop::Refresh)`.
    inline static Base::Event<const LocalizationLanguage, std::string> LanguageChanged;

    inline static const LocalizationLanguage* CurrentLanguage = nullptr;
    inline static LanguageCharacterSet LanguageSet = LanguageCharacterSet::Western;
    inline static std::string LanguageName;  // the current language in lower case, such as "chinese"

private:
    using Entries = SerializableDictionary<std::string>;
    static void AddEntries(const LocalizationLanguage& language);
    static std::string Fill(std::string_view input, const Values& tags, const Values& values, std::string_view what);
    inline static Entries languageEntries;
};

}  // namespace Gushmere::Client
