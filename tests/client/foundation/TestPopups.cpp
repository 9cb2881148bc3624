#include "client/foundation/popups/ConfirmationPopup.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/popups/NoConnectionPopup.hpp"
#include "client/foundation/widgets/DeactivateWithEscape.hpp"
#include "client/foundation/widgets/InputNavigator.hpp"
#include "client/publisher/CloseApplicationDialog.hpp"
#include "engine/net/Http.hpp"
#include "engine/ui/Button.hpp"
#include "engine/ui/Canvas.hpp"
#include "tests/client/ClientGame.hpp"

using namespace Gushmere::Client;

namespace {

GlobalPopupConfig FullConfig(std::string& heard) {
    GlobalPopupConfig config;
    config.HeaderText = "Your name";
    config.BodyText = "Who are you?";
    config.HasOkButton = config.HasCancelButton = config.HasCloseButton = config.HasInputField = true;
    config.OkButtonCallback = {Engine::NoOwner, [&](const auto& output) { heard += "ok " + output.textboxOutput; }};
    config.CancelButtonCallback = {Engine::NoOwner, [&] { heard += "cancel"; }};
    config.PopupClosedCallback = {Engine::NoOwner, [&] { heard += " closed"; }};
    return config;
}

}  // namespace

TEST_CASE("a popup's buttons call their functions and close it") {
    struct Case {
        const char* Button;
        bool RemainsOpenOnOk;
        const char* Heard;
        bool IsOpen;
    };
    for (const Case& expected : {Case{"okButton", false, "ok Anna closed", false},
                                 {"okButton", true, "ok Anna", true},
                                 {"cancelButton", true, "cancel closed", false},
                                 {"closeButton", false, " closed", false}}) {
        CAPTURE(expected.Button);
        ClientGame game;
        std::string heard;
        GlobalPopupConfig config = FullConfig(heard);
        config.DontCloseOnOk = expected.RemainsOpenOnOk;
        const Engine::Handle<GlobalPopup> popup = GlobalPopup::Display(config);
        game.Hand.Step(2);
        game.Hand.Click("inputField");
        game.Hand.Type("Anna");
        game.Hand.Click(expected.Button);
        CHECK(heard == expected.Heard);
        CHECK(static_cast<bool>(popup) == expected.IsOpen);
        CHECK(game.Lines.empty());
    }
}

TEST_CASE("Escape closes a popup if it can be cancelled, and nothing else") {
    struct {
        const char* Kind;
        bool IsQuestion, NoActs, Closes;
    } const cases[] = {{"told", false, false, true}, {"asked", true, false, true}, {"must choose", true, true, false}};
    for (const auto& [kind, isQuestion, noActs, closes] : cases) {
        CAPTURE(kind);
        ClientGame game;
        Engine::Node& page = game.App.OpenEmptyScene("town").GetRoot().AddChild("page");
        page.Add<DeactivateWithEscape>();
        int calls = 0;
        GlobalPopupConfig config = isQuestion ? GlobalPopupConfig::Question("?") : GlobalPopupConfig::Notice("!");
        if (noActs) config.CancelButtonCallback = {Engine::NoOwner, [&] { ++calls; }};
        const Engine::Handle<GlobalPopup> popup = GlobalPopup::Display(config);
        Engine::Node& behind = page.GetScene().GetRoot().AddChild("opened behind it");
        behind.Add<DeactivateWithEscape>();
        game.Hand.Step(2);
        game.Hand.Type(Engine::Key::Escape);
        game.Hand.Step();
        CHECK(static_cast<bool>(popup) == !closes);
        CHECK(calls == 0);
        CHECK(behind.IsActive());
        behind.SetActive(false);
        CHECK(page.IsActive());
        game.Hand.Type(Engine::Key::Escape);
        CHECK(page.IsActive() == !closes);
    }
}

TEST_CASE("Return closes a message, and answers a question once the frame around its answer can be seen") {
    for (const bool isQuestion : {false, true}) {
        CAPTURE(isQuestion);
        ClientGame game;
        int calls = 0;
        GlobalPopupConfig config = isQuestion ? GlobalPopupConfig::Question("?") : GlobalPopupConfig::Notice("!");
        config.OkButtonCallback = {Engine::NoOwner, [&] { ++calls; }};
        const Engine::Handle<GlobalPopup> popup = GlobalPopup::Display(config);
        game.Hand.Step(2);
        // Quick presses are meant for the texts before, and answer no question.
        for (int i = 0; i < (isQuestion ? 4 : 1); ++i, game.Hand.Wait(0.4f)) game.Hand.Type(Engine::Key::Return);
        CHECK(static_cast<bool>(popup) == isQuestion);
        CHECK(calls == (isQuestion ? 0 : 1));
        game.Hand.Wait(0.5f);
        game.Hand.Type(Engine::Key::Return);
        CHECK(calls == 1);
    }
}

TEST_CASE("Return waits for a choice if a button of a question warns, or if a window names no answer") {
    ClientGame game;
    GlobalPopupConfig config = GlobalPopupConfig::Question("Really?");
    config.HighlightsOk = true;
    const Engine::Handle<GlobalPopup> popup = GlobalPopup::Display(config);
    for (int i = 0; i < 3; ++i, game.Hand.Wait(1)) game.Hand.Type(Engine::Key::Return);
    REQUIRE(popup);
    popup->Destroy();
    Engine::Node& canvas = game.App.OpenEmptyScene("shop").GetRoot().AddChild();
    canvas.Add<Engine::Canvas>();
    auto& buy = canvas.AddTemplate("widgets/popup").Find("body")->AddTemplate<Engine::Button>("widgets/button_teal");
    int bought = 0;
    const Base::Subscription listening = buy.Clicked.Subscribe([&](auto&, auto&) { ++bought; });
    for (int i = 0; i < 3; ++i, game.Hand.Wait(1)) game.Hand.Type(Engine::Key::Return);
    CHECK(bought == 0);
}

TEST_CASE("After a message, the keyboard's choice is where it was, and the key that closes it doesn't press it again") {
    for (const bool usesTab : {false, true}) {
        CAPTURE(usesTab);
        ClientGame game;
        Engine::Node& canvas = game.App.OpenEmptyScene("menu").GetRoot().AddChild();
        canvas.Add<Engine::Canvas>();
        canvas.Add<InputNavigator>();
        canvas.AddTemplate<Engine::Button>("widgets/button").GetNode().SetPosition({0, 200});
        auto& button = canvas.AddTemplate<Engine::Button>("widgets/button");
        int messages = 0;
        const auto listening = button.Clicked.Subscribe([&](auto&, auto&) {
            ++messages;
            GlobalPopup::Display("!");
        });
        game.Hand.Step(2);
        for (int i = 0; i < 2; ++i) game.Hand.Type(Engine::Key::Tab);
        for (const bool isOpen : {true, false, true}) {
            CHECK((button.GetNode().Find("chosen_frame") != nullptr) == isOpen);
            game.Hand.Type(Engine::Key::Return);
            game.Hand.Step();
            CHECK(game.App.GetOverlay().GetRoot().GetAllBelow<GlobalPopup>().empty() != isOpen);
            if (isOpen && usesTab) game.Hand.Type(Engine::Key::Tab);
        }
        CHECK(messages == 2);
    }
}

TEST_CASE("a popup without a header has its text in the middle, and keeps it there") {
    ClientGame game;
    GlobalPopupConfig config;
    config.HeaderText = "  ";
    config.BodyText = "Hello";
    GlobalPopup& popup = GlobalPopup::Display(config);
    game.Hand.Step();
    CHECK(popup.noHeaderBodyText->Text == "Hello");
    CHECK(popup.noHeaderBodyText->IsActive());
    CHECK_FALSE(popup.bodyText->IsActive());
    popup.SetBodyText("Hello again");
    CHECK(popup.noHeaderBodyText->Text == "Hello again");
}

TEST_CASE("a message survives its scene, but a question closes with it, because nobody hears the answer") {
    const struct {
        const char* Kind;
        bool HasCancelButton, HasInputField, Survives;
    } cases[] = {{"message", false, false, true}, {"question", true, false, false}, {"input", false, true, false}};
    for (const auto& [kind, hasCancelButton, hasInputField, survives] : cases) {
        CAPTURE(kind);
        ClientGame game;
        Engine::Scene& scene = game.App.OpenEmptyScene("town");
        int calls = 0;
        GlobalPopupConfig config;
        config.HasOkButton = true;
        config.HasCancelButton = hasCancelButton;
        config.HasInputField = config.DontCloseOnOk = hasInputField;
        config.OkButtonCallback = {scene, [&] { ++calls; }};
        const Engine::Handle<GlobalPopup> popup = GlobalPopup::Display(config);
        game.Hand.Step(2);
        REQUIRE(popup);
        scene.Close();
        game.Hand.Step(2);
        REQUIRE(static_cast<bool>(popup) == survives);
        if (!survives) continue;
        game.Hand.Click("okButton");
        CHECK(calls == 0);
        CHECK_FALSE(popup);
    }
}

TEST_CASE("an exception in a callback is logged, and the popup closes") {
    ClientGame game;
    GlobalPopupConfig config;
    config.HasOkButton = true;
    config.OkButtonCallback = {Engine::NoOwner, [] { throw std::runtime_error("no ink"); }};
    bool closed = false;
    config.PopupClosedCallback = {Engine::NoOwner, [&] { closed = true; }};
    GlobalPopup::Display(config);
    game.Hand.Step(2);
    game.Hand.Click("okButton");
    CHECK(closed);
    CHECK(game.TakeLines("no ink") == 1);
}

TEST_CASE("one popup is shown for any number of failed requests") {
    ClientGame game;
    Engine::HttpResponse notFound;
    notFound.Status = 404;
    const Engine::HttpError lost("no network", {}), missing("not found", notFound);
    GlobalPopup* first = NoConnectionPopup::ShowIfNetworkError(lost);
    REQUIRE(first);
    CHECK(NoConnectionPopup::ShowIfNetworkError(lost) == first);
    CHECK_FALSE(NoConnectionPopup::ShowIfNetworkError(missing));
    game.Hand.Step(2);
    game.Hand.Click("closeButton");
    CHECK(game.App.GetOverlay().GetRoot().GetAllBelow<GlobalPopup>().empty());
    CHECK(NoConnectionPopup::ShowIfNetworkError(lost));
}

TEST_CASE("the back key asks once, and leaving must be confirmed") {
    ClientGame game;
    CloseApplicationDialog::Show();
    CloseApplicationDialog::Show();
    game.Hand.Step(2);
    CHECK(game.App.GetOverlay().GetRoot().GetAllBelow<GlobalPopup>().size() == 1);
    game.Hand.Step(2);
    game.Hand.Click("cancelButton");
    CHECK(game.App.IsRunning());
    CloseApplicationDialog::Show();
    game.Hand.Step(2);
    game.Hand.Click("okButton");
    CHECK_FALSE(game.App.IsRunning());
}

TEST_CASE("a screen's question executes the last assigned action, then hides") {
    ClientGame game;
    Engine::Node& canvas = game.App.OpenEmptyScene("auction").GetRoot().AddChild();
    canvas.Add<Engine::Canvas>();
    auto& question = canvas.AddTemplate<ConfirmationPopup>("widgets/confirmation_popup");
    question.GetNode().SetActive(true);
    std::string heard;
    question.SetYesCallback([&] { heard += "old"; });
    question.SetYesCallback([&] { heard += question.GetNode().IsActive() ? "bought" : "too late"; });
    const auto listener = question.AddYesCallbackListener([&] { heard += " again"; });
    game.Hand.Step(2);
    CHECK(question.yesText->Text == "Yes");
    game.Hand.Click("yesButton");
    CHECK(heard == "bought again");
    CHECK_FALSE(question.GetNode().IsActive());
}

TEST_CASE("Return accepts the typed text without a click on the field") {
    ClientGame game;
    std::string name;
    GlobalPopupConfig config = GlobalPopupConfig::Notice("Your name?");
    config.HasInputField = true;
    config.OkButtonCallback = {Engine::NoOwner, [&](const GlobalPopupOutput& output) { name = output.textboxOutput; }};
    const Engine::Handle<GlobalPopup> popup = GlobalPopup::Display(std::move(config));
    game.Hand.Step(2);
    game.Hand.Type("Anna");
    game.Hand.Type(Engine::Key::Return);
    CHECK(name == "Anna");
    game.Hand.Step();
    CHECK_FALSE(popup);
}
