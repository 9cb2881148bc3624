#include "client/foundation/texts/Localization.hpp"

#include <algorithm>
#include <stdexcept>

#include "base/Log.hpp"
#include "engine/text/RichText.hpp"

namespace Gushmere::Client {
void Localization::AddEntries(const LocalizationLanguage& language) {
    if (language.parentLanguage) AddEntries(*language.parentLanguage);
    for (const auto& [key, text] : language.entries) languageEntries.Set(key, text);
}

void Localization::SetLanguage(const LocalizationLanguage& language) {
    languageEntries.Clear();
    CurrentLanguage = &language;
    LanguageSet = language.LanguageSet;
    LanguageName = language.GetLanguageName();
    std::transform(LanguageName.begin(), LanguageName.end(), LanguageName.begin(),
                   [](char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c - 'A' + 'a') : c; });
    AddEntries(language);
    LanguageChanged.Raise(language, LanguageName);
}

void Localization::Reset() {
    languageEntries.Clear();
    CurrentLanguage = nullptr;
    LanguageSet = LanguageCharacterSet::Western;
    LanguageName.clear();
}

std::string Localization::Join(const std::string& first, const std::string& second) {
    return first + (LanguageSet == LanguageCharacterSet::Chinese ? "" : " ") + second;
}

std::string Localization::FormatDate(int month, int day) {
    return GetString("date_" + std::to_string(month) + "_short", {"daynumber", std::to_string(day)});
}

std::string Localization::GetString(std::string_view key) {
    if (!LanguageInitialized()) {
        Base::Log("Localization").Error("Language has not been initialised yet!");
        return {};
    }
    if (const std::string* text = languageEntries.Find(key)) return *text;
    Base::Log("Localization").Error("Could not find localization string for key: {}", key);
    return "MISSING KEY: " + Engine::PlainText(key);  // the key may contain a name from a server
}

std::string Localization::GetString(std::string_view key, const Values& values) {
    if (values.size() % 2 != 0)
        throw std::invalid_argument("Missing value for key value pair!\nValues must be a multiple of two");
    Values tags, fillings;
    for (size_t i = 0; i < values.size(); i += 2) {
        tags.push_back(values[i]);
        fillings.push_back(values[i + 1]);
    }
    return Fill(GetString(key), tags, fillings, "key");
}

std::string Localization::ReplaceTags(std::string_view input, const Values& tags, const Values& values) {
    if (tags.size() != values.size()) throw std::invalid_argument("tags and values should be of same length.");
    return Fill(input, tags, values, "tag");
}

std::string Localization::GetStringWithOptionalValues(std::string_view key, const Values& values) {
    const std::string text = GetString(key);
    Values needed;
    for (size_t i = 0; i + 1 < values.size(); i += 2) {
        if (text.find("@{" + values[i] + "}") == std::string::npos) continue;
        needed.insert(needed.end(), {values[i], values[i + 1]});
    }
    return needed.empty() ? text : GetString(key, needed);
}

// Chooses singular or plural: "#{days:day|days}" becomes "day" if the value of "days" is 1.
static std::string ChoosePluralForms(std::string_view input, const Localization::Values& tags,
                                     const Localization::Values& values) {
    std::string result;
    size_t done = 0;
    for (size_t place = input.find("#{"); place != std::string_view::npos; place = input.find("#{", place + 2)) {
        const size_t colon = input.find(':', place), bar = input.find('|', place), end = input.find('}', place);
        if (end == std::string_view::npos || colon > bar || bar > end) continue;
        const auto tag = std::find(tags.begin(), tags.end(), input.substr(place + 2, colon - place - 2));
        const bool isOne = tag != tags.end() && values[static_cast<size_t>(tag - tags.begin())] == "1";
        result.append(input, done, place - done);
        result.append(isOne ? input.substr(colon + 1, bar - colon - 1) : input.substr(bar + 1, end - bar - 1));
        done = end + 1;
    }
    return result.append(input, done);
}

std::string Localization::Fill(std::string_view text, const Values& tags, const Values& values, std::string_view what) {
    const std::string chosen = ChoosePluralForms(text, tags, values);
    const std::string_view input = chosen;
    std::string result;
    std::vector<bool> found(tags.size());
    size_t done = 0;
    for (size_t place = input.find("@{"); place != std::string_view::npos; place = input.find("@{", place + 2)) {
        const size_t end = input.find('}', place);
        if (end == std::string_view::npos) break;
        const auto tag = std::find(tags.begin(), tags.end(), input.substr(place + 2, end - place - 2));
        if (tag == tags.end()) continue;
        const auto index = static_cast<size_t>(tag - tags.begin());
        found[index] = true;
        result.append(input, done, place - done).append(values[index]);
        done = end + 1;
    }
    result.append(input, done);
    for (size_t i = 0; i < tags.size(); ++i) {
        if (!found[i]) Base::Log("Localization").Warn("Could not find {} \"{}\" in {}", what, tags[i], result);
    }
    return result;
}

bool Localization::IsRefusal(std::string_view key) {
    return CurrentLanguage && CurrentLanguage->GetRoot().refusals.Contains(key);
}

std::vector<std::string> Localization::FindKeysNumbered(std::string_view prefix) {
    std::vector<std::string> keys;
    for (int n = 0;; ++n) {
        std::string key = std::string(prefix) + std::to_string(n);
        if (KeyExists(key)) {
            keys.push_back(std::move(key));
        } else if (n > 0) {
            return keys;
        }
    }
}

}  // namespace Gushmere::Client
