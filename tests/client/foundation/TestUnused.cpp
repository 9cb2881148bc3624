#include <algorithm>
#include <cctype>
#include <filesystem>
#include <set>

#include "base/Files.hpp"
#include "client/foundation/texts/LanguageSettings.hpp"
#include "engine/audio/Audio.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "tests/client/ClientGame.hpp"
#include "tests/folders/Folders.hpp"

// Finds content that nothing uses, such as sounds that are never played and texts that are never shown.

namespace {

namespace Files = std::filesystem;

bool IsDigit(char letter) { return std::isdigit(static_cast<unsigned char>(letter)) != 0; }
bool IsSpace(char letter) { return std::isspace(static_cast<unsigned char>(letter)) != 0; }

// Collects all quoted words in code and JSON. Names that are composed at run time are recognised by their parts: a
// quoted word before a "+", or one that ends with "_", "/" or a placeholder, counts as the beginning of names.
class WordList {
public:
    void Read(const std::string& text) {
        char before = ' ';
        for (size_t i = 0; i < text.size(); ++i) {
            if (text.compare(i, 2, "//") == 0) {
                i = std::min(text.find('\n', i), text.size());
            } else if (text.compare(i, 3, "'\"'") == 0) {
                i += 2;
            } else if (text[i] == '"') {
                size_t end = i + 1;
                while (end < text.size() && text[end] != '"' && text[end] != '\n') end += text[end] == '\\' ? 2 : 1;
                if (end >= text.size()) return;
                if (text[end] == '\n') continue;  // a raw string may continue on the next line
                size_t next = end + 1;
                while (next < text.size() && (IsSpace(text[next]) || text[next] == ')')) ++next;
                Add(text.substr(i + 1, end - i - 1), before == '+', next < text.size() && text[next] == '+');
                before = '"';
                i = end;
            } else if (!IsSpace(text[i])) {
                before = text[i];
            }
        }
    }

    bool Name(const std::string& name) const {
        if (IsWord(name)) return true;
        for (size_t begin = 0; begin < name.size(); ++begin) {
            if (begin > 0 && !begins.contains(name.substr(0, begin))) continue;
            for (size_t end = begin + 1; end <= name.size(); ++end) {
                if (begin == 0 && end == name.size()) continue;
                if (end < name.size() && !ends.contains(name.substr(end))) continue;
                const std::string middle = name.substr(begin, end - begin);
                if ((middle.size() > 2 && IsWord(middle)) || std::ranges::all_of(middle, IsDigit)) return true;
            }
        }
        return false;
    }

private:
    // Returns whether the sources contain this word in quotes. For numbered names such as "tip_3", the text before the
    // number is enough.
    bool IsWord(std::string word) const {
        if (whole.contains(word)) return true;
        while (!word.empty() && IsDigit(word.back())) word.pop_back();
        return whole.contains(word) || (word.ends_with('_') && whole.contains(word.substr(0, word.size() - 1)));
    }
    void Add(const std::string& word, bool goesOnBefore, bool goesOnAfter) {
        constexpr size_t Least = 3;  // shorter parts would match almost any name
        const size_t open = word.find('{'), close = word.rfind('}');
        if (open != std::string::npos && close != std::string::npos && open < close) {
            if (open >= Least) begins.insert(word.substr(0, open));
            if (word.size() - close > Least) ends.insert(word.substr(close + 1));
            return;
        }
        whole.insert(word);
        if (word.size() < Least) return;
        if (goesOnAfter || word.ends_with('_') || word.ends_with('/')) begins.insert(word);
        if (goesOnBefore || word.starts_with('_')) ends.insert(word);
    }

    std::set<std::string> whole, begins, ends;
};

std::string ReadAll(const std::vector<std::string>& folders) {
    std::string all;
    for (const std::string& folder : folders) {
        for (const auto& entry : Files::recursive_directory_iterator(SourceFolder + "/" + folder)) {
            const std::string ending = entry.path().extension();
            if (ending == ".cpp" || ending == ".hpp" || ending == ".json") all += Base::ReadText(entry.path()) + "\n";
        }
    }
    return all;
}

// Components that only other editions of the game use. They show pictures and objects for a publisher's channels or for
// one country, hide the button of an external service, join several texts, show the version on phones, press buttons,
// fit a box to its parent, remove objects automatically, play random sounds, and show players' progress.
const std::string Spare =
    " ChannelImageSelector HalvaneChannelImageSelector HalvaneChannelTemplateSelector HalvaneChannelObjectDeactivator "
    "ChinaImageSelector DisableIfNoReportingService ConcatenatedTextLocalizer PlatformVersionDisplay TriggerDestroy "
    "TriggerVisitor ObjectPoolRelease ButtonPresser UniformParentFitter SelectRandomSound TenantProgressUI ";
bool IsSpare(const std::string& name) { return Spare.find(" " + name + " ") != std::string::npos; }
// The sound of a goal that today's deep levels don't have.
const std::string SpareSound = "level/finish_reached";
// The key of a text that the game itself never uses. Only servers with a list of banned words send it.
const std::string FromServers = "username_contains_banned_word";

}  // namespace

TEST_CASE("All sounds, texts, layouts and components are used") {
    ClientGame game;
    const std::string played =
        ReadAll({"client", "engine", "core", "server", "data/content", "data/layouts", "data/rules"});
    WordList words;
    words.Read(played);
    for (const std::string& sound : game.App.Audio.GetSoundPaths())
        CHECK_MESSAGE((words.Name(sound) || sound == SpareSound), "sound ", sound);
    for (const std::string& component : Engine::ComponentTypes::Names()) {
        const bool isMade = played.find("Add<" + component + ">") != std::string::npos ||
                            played.find("::" + component + ">(") != std::string::npos;
        CHECK_MESSAGE((isMade || words.Name(component) || IsSpare(component)), "component ", component);
    }
    words.Read(ReadAll({"tools"}));  // searches the tools as well, because the gallery has its own layouts
    for (const std::string& layout : game.App.Resources.GetLayoutPaths()) {
        CHECK_MESSAGE(words.Name(layout), "layout ", layout);
    }
    Gushmere::Client::LocalizationLanguage texts;
    Gushmere::Client::LocalizationLanguage::Read(SourceFolder + "/data/texts/english", texts);
    for (const auto& [key, text] : texts.entries) {
        CHECK_MESSAGE((words.Name(key) || key == FromServers), "text ", key);
    }
}
