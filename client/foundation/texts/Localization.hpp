#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "base/Event.hpp"
#include "base/Format.hpp"
#include "client/foundation/texts/LocalizationLanguage.hpp"

namespace Gushmere::Client {

// Every text that players read, by its key:
//
//   Localization::GetString("ok")
//   Localization::GetString("auction_sold", {"buyer", Engine::PlainText(player.Name), "price", "¥300"})
//
// The second form fills "@{buyer}" and "@{price}", all at once: a value is never searched for places itself. Wrap in
// PlainText what players or servers wrote, so that its tags show instead of working.
//
// Labels that never change take a TextLocalizer in their layout instead.
class Localization {
public:
    using Values = std::vector<std::string>;  // tag, value, tag, value ...

    static std::string GetString(std::string_view key);
    static std::string GetString(std::string_view key, const Values& values);
    // The same for texts that take only those of the values that they need.
    static std::string GetStringWithAnyOf(std::string_view key, const Values& values);
    // The same for a text that is localized already.
    static std::string ReplaceTags(std::string_view input, const Values& tags, const Values& values);
    static std::string Join(const std::string& first, const std::string& second);  // with a blank, if there are any
    static bool KeyExists(std::string_view key);
    // prefix0, prefix1 ... as far as they exist; they may begin with 1.
    static std::vector<std::string> FindKeysNumbered(std::string_view prefix);

    static void SetLanguage(const LocalizationLanguage& language);
    static void Reset();  // none, as before the first SetLanguage
    static bool LanguageInitialized() { return CurrentLanguage != nullptr; }
    // After each SetLanguage: `Listen(Localization::LanguageChanged, &Shop::Refresh)`.
    inline static Base::Event<const LocalizationLanguage, std::string> LanguageChanged;

    inline static const LocalizationLanguage* CurrentLanguage = nullptr;
    inline static LanguageCharacterSet LanguageSet = LanguageCharacterSet::Western;
    inline static std::string LanguageName;  // in lower case, of the topmost table: "chinese"

private:
    using Entries = SerializableDictionary<std::string>;
    static void AddEntries(const LocalizationLanguage& language);
    static std::string Fill(std::string_view input, const Values& tags, const Values& values, std::string_view what);
    inline static Entries languageEntries;
};

}  // namespace Gushmere::Client
