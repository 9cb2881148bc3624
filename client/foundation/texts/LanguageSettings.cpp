#include "client/foundation/texts/LanguageSettings.hpp"

#include <nlohmann/json.hpp>
#include <sstream>

#include "client/foundation/texts/Localization.hpp"
#include "engine/app/Window.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/text/Fonts.hpp"

namespace Gushmere::Client {

// Returns the first of the system's languages that is supported, or English.
static std::string FindSuitable(std::span<const std::string> systemLanguages) {
    for (const std::string& language : systemLanguages) {
        if (language == "zh") return "chinese";
        if (language == "en") break;
    }
    return "english";
}

LanguageSettings::LanguageSettings() {
    const auto names = nlohmann::ordered_json::parse(GetRunningApp().Resources.GetText("texts/languages"));
    for (const auto& [name, folder] : names.items()) localizationMap.Add(name, folder.get<std::string>());
}

LanguageSettings::~LanguageSettings() { Localization::Reset(); }

void LanguageSettings::ChooseAtStart(std::string_view wanted, std::span<const std::string> systemLanguages) {
    std::string language(wanted);
    if (language.empty()) {
        const std::string chosen = GetRunningApp().Preferences.GetString("Settings.Language");
        language = Has(chosen) ? chosen : FindSuitable(systemLanguages);
    }
    if (!Has(language)) throw std::runtime_error("There is no language \"" + language + "\"");
    Use(language);
}

void LanguageSettings::SetLanguage(std::string_view language) {
    Use(language);
    GetRunningApp().Preferences.SetString("Settings.Language", language);
}

void LanguageSettings::Use(std::string_view language) {
    const LocalizationLanguage& table = GetTable(localizationMap.At(std::string(language) + "_mobile"));
    std::vector<std::string> names;  // names of people, lands and upgrades, which must not be broken across lines
    for (const auto& [key, text] : table.entries) {
        if (key.find("_name_") != std::string::npos) names.push_back(text);
    }
    if (const std::string* words = table.entries.Find("words_kept_whole")) {
        std::istringstream all(*words);
        for (std::string word; all >> word;) names.push_back(word);
    }
    GetRunningApp().Fonts.Words.SetUnbreakableNames(names);
    Localization::SetLanguage(table);
    if (auto& window = GetRunningApp().Window) window->SetTitle(Localization::GetString("game_title"));
}

const LocalizationLanguage& LanguageSettings::GetTable(const std::string& folder) {
    auto& table = tables[folder];
    if (table) return *table;
    auto made = std::make_unique<LocalizationLanguage>();
    const std::string parent =
        LocalizationLanguage::Read(GetRunningApp().Resources.GetDataFolder() / "texts" / folder, *made);
    if (!parent.empty()) made->parentLanguage = &GetTable(parent);
    table = std::move(made);
    return *table;
}

}  // namespace Gushmere::Client
