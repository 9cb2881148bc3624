#include "client/foundation/texts/LocalizationLanguage.hpp"

#include "base/Files.hpp"

#include <algorithm>
#include <iterator>
#include <nlohmann/json.hpp>
#include <vector>

namespace Gushmere::Client {

// Adds the entries one by one while parsing, since a parsed JSON object would hide duplicate keys.
static void AddEntries(const std::string& text, SerializableDictionary<std::string>& entries) {
    using nlohmann::json;
    using Event = json::parse_event_t;
    std::string key;
    int open = 0;
    const auto add = [&](int, Event event, json& parsed) {
        if (event == Event::key) {
            key = parsed.get<std::string>();
        } else if (event == Event::object_start || event == Event::array_start) {
            if (event == Event::array_start || ++open > 1) throw std::runtime_error("\"" + key + "\" isn't a text");
        } else if (event == Event::value) {
            if (!parsed.is_string()) throw std::runtime_error("\"" + key + "\" isn't a text");
            entries.Add(key, parsed.get<std::string>());
        }
        return true;
    };
    [[maybe_unused]] const json all = json::parse(text, add);
}

static const std::string& Inherited(const LocalizationLanguage& language, std::string LocalizationLanguage::*name) {
    if (language.parentLanguage) {
        if (const std::string& above = Inherited(*language.parentLanguage, name); !above.empty()) return above;
    }
    return language.*name;
}

const std::string& LocalizationLanguage::GetLanguageName() const {
    return Inherited(*this, &LocalizationLanguage::languageName);
}
const std::string& LocalizationLanguage::GetLanguageCode() const {
    return Inherited(*this, &LocalizationLanguage::languageCode);
}

std::string LocalizationLanguage::Read(const std::filesystem::path& folder, LocalizationLanguage& language) {
    std::vector<std::filesystem::path> files;
    for (const auto& file : std::filesystem::directory_iterator(folder)) {
        if (file.path().extension() == ".json") files.push_back(file.path());
    }
    std::sort(files.begin(), files.end());

    language.Name = folder.filename().string();
    std::string parent;
    for (const auto& file : files) {
        try {
            if (file.stem() != "language") {
                AddEntries(Base::ReadText(file), language.entries);
                if (file.stem() == "server") AddEntries(Base::ReadText(file), language.refusals);
                continue;
            }
            const auto about = nlohmann::json::parse(Base::ReadText(file));
            language.languageName = about.value("languageName", "");
            language.languageCode = about.value("languageCode", "");
            language.fontOverride = about.value("fontOverride", "");
            language.dyslexicFriendlyFont = about.value("dyslexicFriendlyFont", "");
            parent = about.value("parentLanguage", "");
            constexpr std::string_view Sets[] = {"Western", "Chinese", "Cyrilic"};
            const auto set = std::find(std::begin(Sets), std::end(Sets), about.value("languageSet", "Western"));
            if (set == std::end(Sets)) throw std::runtime_error("unknown languageSet");
            language.LanguageSet = static_cast<LanguageCharacterSet>(set - std::begin(Sets));
        } catch (const std::exception& error) {
            throw std::runtime_error(file.string() + ": " + error.what());
        }
    }
    return parent;
}

}  // namespace Gushmere::Client
