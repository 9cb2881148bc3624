#pragma once
#include <map>
#include <memory>
#include <span>
#include <string>
#include <string_view>

#include "client/foundation/content/SerializableDictionary.hpp"
#include "client/foundation/running/Singleton.hpp"
#include "client/foundation/texts/LocalizationLanguage.hpp"

namespace Gushmere::Client {

// The languages that there are, and the one that the player chose.
class LanguageSettings : public Singleton<LanguageSettings> {
public:
    LanguageSettings();
    ~LanguageSettings();

    // At the start: the one wanted, which isn't kept; else the player's choice; else what suits the system's languages.
    // Throws for a wanted name that there isn't.
    void ChooseAtStart(std::string_view wanted = {}, std::span<const std::string> systemLanguages = {});
    // What the player chose, "english": remembered. Throws for a name that there isn't and changes nothing then.
    void SetLanguage(std::string_view language);

    // From a language's name with "_mobile" behind it to its folder in data/texts.
    using LocalizationMap = SerializableDictionary<std::string>;
    LocalizationMap localizationMap;
    void Use(std::string_view language);
    const LocalizationLanguage& GetTable(const std::string& folder);

private:
    bool Has(const std::string& language) const { return localizationMap.Contains(language + "_mobile"); }
    std::map<std::string, std::unique_ptr<LocalizationLanguage>> tables;
};

}  // namespace Gushmere::Client
