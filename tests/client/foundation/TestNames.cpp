#include <algorithm>
#include <map>
#include <nlohmann/json.hpp>
#include <regex>
#include <set>

#include "base/Files.hpp"
#include "base/Log.hpp"
#include "client/foundation/texts/LanguageSettings.hpp"
#include "client/foundation/texts/TextLocalizer.hpp"
#include "client/foundation/widgets/ButtonTip.hpp"
#include "engine/audio/Audio.hpp"
#include "engine/motion/ClipPlayer.hpp"
#include "engine/motion/Figure.hpp"
#include "engine/motion/Motions.hpp"
#include "engine/motion/Particles.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/text/Fonts.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"
#include "engine/ui/Canvas.hpp"
#include "engine/ui/Tooltip.hpp"
#include "tests/Test.hpp"
#include "tests/client/ClientGame.hpp"
#include "tests/folders/Folders.hpp"

// Checks that all assets exist that data or code refers to by name. Each error is a line with its location.

using namespace Engine;
using Json = nlohmann::json;
namespace Files = std::filesystem;

namespace {

Files::path GetSource() { return SourceFolder; }

// Makes the test fail if any warning or error is logged, since this means that the content has a fault.
struct Faults {
    std::vector<std::string> Lines;
    Faults() {
        Base::ConfigureLogging([this](auto, std::string_view line) { Lines.emplace_back(line); }, Base::LogLevel::Warn);
    }
    ~Faults() {
        Base::ConfigureLogging({}, Base::LogLevel::Warn);
        for (const std::string& line : Lines) FAIL_CHECK(line);
    }
    void Add(std::string line) { Lines.push_back(std::move(line)); }
};

std::vector<Files::path> FilesBelow(const Files::path& folder, const std::set<std::string>& endings) {
    std::vector<Files::path> found;
    if (!Files::exists(folder)) return found;
    for (const auto& entry : Files::recursive_directory_iterator(folder)) {
        if (endings.contains(entry.path().extension())) found.push_back(entry.path());
    }
    std::sort(found.begin(), found.end());
    return found;
}

using Texts = std::map<std::string, std::string>;
std::map<std::string, Texts> ReadLanguages() {
    std::map<std::string, Texts> languages;
    for (const auto& folder : Files::directory_iterator(GetSource() / "data/texts")) {
        if (!folder.is_directory()) continue;
        Gushmere::Client::LocalizationLanguage language;
        Gushmere::Client::LocalizationLanguage::Read(folder.path(), language);
        languages[language.Name].insert(language.entries.begin(), language.entries.end());
    }
    return languages;
}

std::set<std::string> Places(const std::string& text) {
    static const std::regex place("@\\{[^}]*\\}");
    std::set<std::string> found;
    for (std::sregex_iterator at(text.begin(), text.end(), place), end; at != end; ++at) found.insert(at->str());
    return found;
}

std::u32string Decode(const std::string& text) {
    RichText rich;
    rich.Read(text, true, 32, [](auto) { return Color{}; });
    return rich.Letters;
}

// Calls `call` for each string with this key, at any depth of the JSON value.
template <class F>
void ForEachNamed(const Json& json, const std::string& name, const F& call) {
    for (const auto& [key, value] : json.items()) {
        if (json.is_object() && key == name && value.is_string()) call(value.template get<std::string>());
        if (value.is_structured()) ForEachNamed(value, name, call);
    }
}

void CheckComponents(Game& game, const std::string& path, Node& root, Faults& faults) {
    Motions& motions = game.App.Motions;
    const auto fault = [&](const Component& where, const char* what, const std::string& name) {
        faults.Add(path + ": " + where.GetNode().GetPath() + ": there is no " + what + " \"" + name + "\"");
    };
    for (const Figure* one : root.GetAllBelow<Figure>()) {
        if (!one->Name.empty() && !game.App.Resources.GetFigure(one->Name)) fault(*one, "figure", one->Name);
    }
    for (const ClipPlayer* one : root.GetAllBelow<ClipPlayer>()) {
        if (one->Clips.empty()) continue;
        const ClipSet* clips = motions.GetClips(one->Clips);
        if (!clips || (!one->Clip.empty() && !clips->Find(one->Clip)))
            fault(*one, "clip", one->Clips + "/" + one->Clip);
    }
    for (const Particles* one : root.GetAllBelow<Particles>()) {
        if (!one->Recipe.empty() && !motions.GetParticles(one->Recipe)) fault(*one, "recipe", one->Recipe);
    }
    for (Label* one : root.GetAllBelow<Label>()) one->GetPreferredSize();  // logs an error if the style is unknown
    // Widgets and templates that consist of a single button get their tooltips where they are used, so they aren't
    // checked here.
    for (const Button* one : root.GetAllBelow<Button>()) {
        const Node& node = one->GetNode();
        if (path.starts_with("widgets/") || &node == &root || !node.IsActive() || node.GetId() == "thumb") continue;
        const auto labels = node.GetAllBelow<Label>();
        const bool hasWords = std::any_of(labels.begin(), labels.end(),
                                          [](const Label* label) { return label->GetNode().GetId() != "price"; });
        if (!hasWords && !node.Get<Gushmere::Client::ButtonTip>() && !node.Get<Tooltip>())
            faults.Add(path + ": " + node.GetPath() + " has neither words nor a ButtonTip");
    }
}

}  // namespace

TEST_CASE("layouts only name existing assets") {
    ClientGame game;
    const auto languages = ReadLanguages();
    Faults faults;
    Scene& scene = game.App.OpenEmptyScene("check");
    scene.SetActive(false);
    for (const std::string& path : game.App.Resources.GetLayoutPaths()) {
        try {
            CheckComponents(game, path, scene.GetRoot().AddTemplate(path), faults);
            ForEachNamed(game.App.Resources.GetLayout(path), "localizationTag", [&](const std::string& key) {
                for (const auto& [language, texts] : languages) {
                    if (!texts.contains(key)) faults.Add(path + ": no text \"" + key + "\" in " + language);
                }
            });
        } catch (const std::exception& error) {
            faults.Add(path + ": " + error.what());
        }
    }
}

TEST_CASE("all texts in layouts fit their boxes in every language") {
    ClientGame game;
    std::vector<std::string> faults;  // texts that don't fit; other errors are ignored here
    for (const auto& [language, texts] : ReadLanguages()) {
        Gushmere::Client::LanguageSettings::Instance()->SetLanguage(language);
        for (const std::string& path : game.App.Resources.GetLayoutPaths()) {
            Scene& scene = game.App.OpenEmptyScene("fit");
            scene.SetActive(false);
            Node& page = scene.GetRoot().AddChild();
            page.Add<Canvas>();
            Node& root = page.AddTemplate(path);
            // Texts that are only shown at certain times must fit as well.
            const auto labels = root.GetAllBelow<Gushmere::Client::TextLocalizer>();
            for (const auto* one : labels) {
                for (Node* at = &one->GetNode(); at; at = at->GetParent()) at->SetActive(true);
            }
            if (!labels.empty()) {
                scene.SetActive(true);
                game.Hand.Step(2);
            }
            for (const auto* one : labels) {
                Label& label = Gushmere::Client::GetLocalizedLabel(*one, one->text);
                if (!label.Fits()) faults.push_back(path + ": \"" + label.Text + "\" is too long in " + language);
            }
            scene.Close();
            game.Hand.Step();
        }
    }
    for (const std::string& fault : faults) FAIL_CHECK(fault);
}

TEST_CASE("clips, particles and colours are valid") {
    ClientGame game;
    Faults faults;
    const Files::path data = GetSource() / "data";
    const auto names = [&](const char* folder) {
        std::vector<std::string> found;
        for (const auto& file : FilesBelow(data / folder, {".json"}))
            found.push_back(file.lexically_relative(data / folder).replace_extension().generic_string());
        return found;
    };
    for (const std::string& name : names("clips")) game.App.Motions.GetClips(name);
    for (const std::string& name : names("particles")) game.App.Motions.GetParticles(name);
    const Json palette = Json::parse(Base::ReadText(data / "layouts/palette.json"));
    for (const auto& [name, color] : palette.items()) CHECK_NOTHROW(game.App.Resources.GetColor(name));
}

TEST_CASE("every language has all texts, with the same placeholders and only available letters") {
    ClientGame game;
    const auto languages = ReadLanguages();
    REQUIRE(languages.size() >= 2);
    Faults faults;
    for (const auto& [language, texts] : languages) {
        for (const auto& [key, text] : texts) {
            const std::string where = language + ": \"" + key + "\"";
            for (const auto& [other, others] : languages) {
                const auto same = others.find(key);
                if (same == others.end()) {
                    faults.Add(other + ": has no \"" + key + "\", which " + language + " has");
                } else if (Places(same->second) != Places(text) && other < language) {
                    faults.Add(where + ": has other places to fill than " + other);
                }
            }
            for (const char32_t letter : Decode(text)) {
                if (letter > ' ' && !game.App.Fonts.HasLetter("regular", letter)) {
                    faults.Add(where + ": no font has the letter " + std::to_string(static_cast<uint32_t>(letter)));
                }
            }
        }
    }
}

// Names that are composed at run time can't be checked here. Tests that open the game's screens find errors in them.
TEST_CASE("code only names existing assets") {
    ClientGame game;
    Faults faults;
    const auto hasSprite = [&](const std::string& name) { return game.App.Resources.HasSprite(name); };
    const std::map<std::string, std::function<bool(const std::string&)>> calls{
        {"GetSprite", hasSprite},
        {"ShowSprite", hasSprite},
        {"GetSound", [&](const std::string& name) { return game.App.Audio.HasSound(name); }},
        {"GetFigure", [&](const std::string& name) { return game.App.Resources.GetFigure(name) != nullptr; }},
        {"GetClips", [&](const std::string& name) { return game.App.Motions.GetClips(name) != nullptr; }},
        {"GetParticles", [&](const std::string& name) { return game.App.Motions.GetParticles(name) != nullptr; }},
        {"AddTemplate", [&](const std::string& name) { return game.App.Resources.HasText("layouts/" + name); }},
        {"OpenScene", [&](const std::string& name) { return game.App.Resources.HasText("layouts/" + name); }},
    };
    const std::regex call(R"re(\b(Get\w+|ShowSprite|AddTemplate|OpenScene)(?:<[\w:]+>)?\("([^"]+)"[,)])re");
    for (const char* folder : {"client", "tools"}) {
        for (const Files::path& file : FilesBelow(GetSource() / folder, {".cpp", ".hpp"})) {
            std::string code = std::regex_replace(Base::ReadText(file), std::regex("//[^\n]*"), "");
            for (std::sregex_iterator at(code.begin(), code.end(), call), end; at != end; ++at) {
                const auto known = calls.find(at->str(1));
                if (known == calls.end() || known->second(at->str(2))) continue;
                faults.Add(file.lexically_relative(GetSource()).string() + ": " + at->str(1) + " finds no \"" +
                           at->str(2) + "\"");
            }
        }
    }
}
