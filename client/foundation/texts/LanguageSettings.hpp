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

// The available languages and the player's choice.
class LanguageSettings : public Singleton<LanguageSettings> {
public:
    LanguageSettings();
    ~LanguageSettings();

    // Chooses the language when the game starts: `wanted` if it is given, otherwise the player's choice, otherwise the
    // best match for the system's languages. `wanted` isn't stored. Throws if it is unknown.
    void ChooseAtStart(std::string_view wanted = {}, std::span<const std::string> systemLanguages = {});
    // Changes and stores the player's language, such as "english". Throws if it is unknown.
    void SetLanguage(std::string_view language);

    // Maps a language's name with the ending "_mobile", such as "english_mobile", to its folder in data/texts.
    using LocalizationMap = SerializableDictionary<std::string>;
    LocalizationMap localizationMap;
    void Use(std::string_view language);
    const LocalizationLanguage& GetTable(const std::string& folder);

private:
    bool Has(const std::string& language) const { return localizationMap.Contains(language + "_mobile"); }
    std::map<std::string, std::unique_ptr<LocalizationLanguage>> tables;
};

}  // namespace Gushmere::Client
