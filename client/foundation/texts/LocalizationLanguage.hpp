#pragma once
#include <filesystem>
#include <string>

#include "client/foundation/content/SerializableDictionary.hpp"

namespace Gushmere::Client {

enum class LanguageCharacterSet { Western, Chinese, Cyrilic };  // the misspelling is required

// The texts of a language: see data/texts/README.md.
struct LocalizationLanguage {
    std::string Name;  // the name of the language's folder
    LanguageCharacterSet LanguageSet = LanguageCharacterSet::Western;
    std::string fontOverride, dyslexicFriendlyFont;  // text styles from data/fonts; empty: none
    const LocalizationLanguage* parentLanguage = nullptr;
    SerializableDictionary<std::string> entries;
    SerializableDictionary<std::string> refusals;  // the entries of server.json, which servers may show by their keys
    std::string languageName, languageCode;

    // Returns the language's name. A variant of a language uses the name of its parent.
    const std::string& GetLanguageName() const;
    const std::string& GetLanguageCode() const;  // for other editions
    const LocalizationLanguage& GetRoot() const { return parentLanguage ? parentLanguage->GetRoot() : *this; }

    // Reads all files of a folder and returns the name of its parent language, which must be read separately. Throws
    // for invalid files and duplicate keys, and names the file.
    static std::string Read(const std::filesystem::path& folder, LocalizationLanguage& language);
};

}  // namespace Gushmere::Client
