#pragma once
#include <filesystem>
#include <string>
#include <string_view>

#include "client/foundation/content/SerializableDictionary.hpp"

namespace Gushmere::Client {

enum class LanguageCharacterSet { Western, Chinese, Cyrilic };

// The table of one language, as data/texts/README.md describes it.
struct LocalizationLanguage {
    std::string Name;  // of its folder
    LanguageCharacterSet LanguageSet = LanguageCharacterSet::Western;
    std::string fontOverride, dyslexicFriendlyFont;  // styles of data/fonts; empty: none
    const LocalizationLanguage* parentLanguage = nullptr;
    SerializableDictionary<std::string> entries;
    std::string languageName, languageCode;

    // Of the topmost ancestor that has one.
    const std::string& GetLanguageName() const;
    const std::string& GetLanguageCode() const;
    const LocalizationLanguage& GetRoot() const { return parentLanguage ? parentLanguage->GetRoot() : *this; }

    // Reads all files of a folder, but not the parent, whose name it answers. Throws, naming the file, for what is no
    // map of texts and for a key that stands there twice.
    static std::string Read(const std::filesystem::path& folder, LocalizationLanguage& language);
};

}  // namespace Gushmere::Client
