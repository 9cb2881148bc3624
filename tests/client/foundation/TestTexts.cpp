#include "client/app/SceneSwitcher.hpp"
#include "client/foundation/texts/LanguageSettings.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/TextLocalizer.hpp"
#include "engine/scene/Scene.hpp"
#include "engine/text/RichText.hpp"
#include "tests/client/ClientGame.hpp"

using namespace Gushmere::Client;

namespace {

struct TestTables {
    TestTables() {
        parent.languageName = "Japanese";
        parent.entries.Add("ok", "parent's ok");
        parent.entries.Add("only_parent", "from above");
        child.parentLanguage = &parent;
        child.languageName = "other";
        child.entries.Add("ok", "child's ok");
        child.entries.Add("sold", "@{who} pays @{price}. Thanks, @{who}!");
        for (const char* key : {"hi_0", "hi_1", "hi_3", "bye_1", "bye_2"}) child.entries.Add(key, "hello");
        Localization::SetLanguage(child);
    }
    LocalizationLanguage parent, child;
};

}  // namespace

TEST_CASE("a language inherits missing texts from its parent and uses its name") {
    ClientGame game;
    const TestTables tables;
    CHECK(Localization::GetString("ok") == "child's ok");
    CHECK(Localization::GetString("only_parent") == "from above");
    CHECK(Localization::LanguageName == "japanese");
    CHECK(Localization::FindKeysNumbered("hi_") == std::vector<std::string>{"hi_0", "hi_1"});
    CHECK(Localization::FindKeysNumbered("bye_") == std::vector<std::string>{"bye_1", "bye_2"});
    CHECK(Localization::FindKeysNumbered("none_").empty());
}

TEST_CASE("placeholders in a text are filled in one pass") {
    ClientGame game;
    const TestTables tables;
    // A player's name that looks like a placeholder must not be replaced.
    CHECK(Localization::GetString("sold", {"who", "@{price}", "price", "5"}) == "@{price} pays 5. Thanks, @{price}!");
    CHECK(game.Lines.empty());
    CHECK(Localization::GetString("sold", {"nobody", "x"}) == "@{who} pays @{price}. Thanks, @{who}!");
    CHECK(game.TakeLines("Could not find key \"nobody\" in @{who}") == 1);
    CHECK(Localization::ReplaceTags("@{a}@{b}", {"a", "b"}, {"1", "2"}) == "12");
    for (const auto& [number, text] : {std::pair{"1", "1 stick!"}, {"2", "2 sticks!"}, {"11", "11 sticks!"}}) {
        CHECK(Localization::ReplaceTags("@{n} #{n:stick|sticks}!", {"n"}, {number}) == text);
    }
    CHECK_THROWS_WITH(Localization::GetString("sold", {"who", "Anna", "price"}),
                      "Missing value for key value pair!\nValues must be a multiple of two");
    CHECK_THROWS_WITH(Localization::ReplaceTags("", {"a"}, {}), "tags and values should be of same length.");
    CHECK(Localization::GetString("nothing") == "MISSING KEY: " + Engine::PlainText("nothing"));
    CHECK(game.TakeLines("Could not find localization string for key: nothing") == 1);
}

TEST_CASE("the player's choice of language has priority over the system's languages") {
    struct Start {
        const char *Wanted, *Chosen;
        std::vector<std::string> System;
        const char* Language;
    };
    ClientGame game;
    for (const Start& start : std::vector<Start>{{"", "", {"en"}, "english"},
                                                 {"", "", {"zh"}, "chinese"},
                                                 {"", "", {"fr", "zh", "en"}, "chinese"},
                                                 {"", "", {"fr"}, "english"},
                                                 {"", "", {}, "english"},
                                                 {"", "english", {"zh"}, "english"},
                                                 {"", "klingon", {"en"}, "english"},
                                                 {"chinese", "english", {"en"}, "chinese"}}) {
        game.App.Preferences.SetString("Settings.Language", start.Chosen);
        LanguageSettings::Instance()->ChooseAtStart(start.Wanted, start.System);
        CHECK(Localization::LanguageName == start.Language);
        CHECK(game.App.Preferences.GetString("Settings.Language") == start.Chosen);
    }
}

TEST_CASE("labels change with the language if they use a text key") {
    ClientGame game("chinese");
    Engine::Scene& scene = game.App.OpenEmptyScene("menu");
    const auto add = [&](bool listens) -> Engine::Label& {
        Engine::Node& node = scene.GetRoot().AddChild();
        auto& label = node.Add<Engine::Label>();
        node.Add<TextLocalizer>([&](TextLocalizer& localizer) {
            localizer.localizationTag = "button_confirm";
            localizer.listenForLanguageChanges = listens;
        });
        node.Add<LocalizedFontLoader>([&](auto& loader) { loader.listenForLanguageChanges = listens; });
        return label;
    };
    const Engine::Label &following = add(true), &fixed = add(false);
    CHECK(following.Text == "是");  // the text is set before the label is drawn for the first time
    // In the main menu, where the player can change the language, all labels update their fonts.
    Engine::Node& inMenu = game.App.OpenEmptyScene(SceneSwitcher::MenuSceneName).GetRoot().AddChild();
    const Engine::Label& chosen = inMenu.Add<Engine::Label>();
    inMenu.Add<LocalizedFontLoader>();
    game.Hand.Step();
    CHECK(following.Text == "是");
    game.App.Preferences.SetInt("Settings.Accessibility.DyslexicFriendlyFont", 1);
    LanguageSettings::Instance()->SetLanguage("english");
    CHECK(following.Text == "Yes");
    CHECK(following.Font == "readable");
    CHECK(fixed.Text == "是");
    CHECK(fixed.Font == "regular");
    CHECK(chosen.Font == "readable");

    CHECK_THROWS(LanguageSettings::Instance()->SetLanguage("klingon"));
    CHECK(Localization::LanguageName == "english");
    CHECK(game.App.Preferences.GetString("Settings.Language") == "english");
}
