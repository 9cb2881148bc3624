#pragma once
#include <map>
#include <memory>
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

    static std::string GetDefaultLanguange();
    // At the start; `wanted` is the start option and isn't kept. Throws for a name that there isn't.
    void ChooseAtStart(std::string_view wanted = {});
    // What the player chose, "english": remembered. Throws for a name that there isn't and changes nothing then.
    void SetLanguage(std::string_view language);

    // From a language's name with "_mobile" behind it to its folder in data/texts.
    using LocalizationMap = SerializableDictionary<std::string>;
    LocalizationMap localizationMap;
    const LocalizationLanguage& GetTable(const std::string& folder);

private:
    std::map<std::string, std::unique_ptr<LocalizationLanguage>> tables;
};

}  // namespace Gushmere::Client
