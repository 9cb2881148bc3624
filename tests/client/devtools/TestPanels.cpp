#include <imgui/imgui.h>
#include <imgui/imgui_internal.h>
#include <imgui/imgui_stdlib.h>

#include <algorithm>

#include "client/devtools/Panels.hpp"
#include "client/devtools/RecordEditor.hpp"
#include "client/foundation/running/InputManager.hpp"
#include "engine/ui/Canvas.hpp"
#include "engine/ui/Control.hpp"
#include "tests/client/ClientGame.hpp"

using namespace Gushmere::Client;

namespace {

struct NotePanel : Panel {
    static inline int Presses = 0;
    static inline bool Throws = false;
    static inline std::string Note;
    static inline Gushmere::Fix32 Fee, Price;
    static inline ImVec2 ButtonAt, NoteAt, FeeAt, PriceAt;
    void Draw() override {
        if (Throws) {
            ImGui::BeginChild("half");
            throw std::runtime_error("a broken tool");
        }
        if (ImGui::Button("Press")) ++Presses;
        ButtonAt = ImGui::GetItemRectMin();
        ImGui::InputText("note", &Note);
        NoteAt = ImGui::GetItemRectMin();
        EditValue("fee", Fee);
        FeeAt = ImGui::GetItemRectMin();
        EditValue("price", Price);
        PriceAt = ImGui::GetItemRectMin();
    }
};
DEVELOPER_PANEL(NotePanel, "Note", PanelPlace::Everywhere);

// A test game with developer panels in front of a button that fills the screen.
struct DeveloperGame : ClientGame {
    DeveloperGame() {
        Engine::Node& behind = App.OpenEmptyScene("behind").GetRoot().AddChild("behind");
        behind.Add<Engine::Canvas>();
        Listener = behind.Add<Engine::Control>([](Engine::Control& control) {
                             control.HitSize = {9999, 9999};
                         })
                       .Clicked.Subscribe([this](auto&, auto&) { ++Behind; });
        Panels::Begin().Open("Note");
        NotePanel::Presses = 0;
        NotePanel::Note.clear();
        Hand.Step(3);
    }
    void Click(ImVec2 at) {
        Hand.Click(Engine::PixelPoint{at.x + 5, static_cast<float>(App.Screen.Height) - at.y - 5});
        Hand.Step(2);
    }
    int Behind = 0;
    Base::Subscription Listener;
};

}  // namespace

TEST_CASE("Clicks in a panel don't reach the game behind it") {
    DeveloperGame game;
    game.Click(NotePanel::ButtonAt);
    CHECK(NotePanel::Presses == 1);
    CHECK(game.Behind == 0);

    const PlayerAction& wagon = InputManager::Instance()->BuyWagon;
    game.Click(NotePanel::NoteAt);
    game.Hand.Hold(Engine::Key::W, true);
    game.Hand.Type("w");
    CHECK(NotePanel::Note == "w");
    CHECK_FALSE(wagon.IsPressed);
    game.Hand.Hold(Engine::Key::W, false);

    game.Hand.Type(Engine::Key::Return);
    game.Click(NotePanel::ButtonAt);
    CHECK(NotePanel::Presses == 2);

    game.Click({850, 300});  // clicks outside the panel
    CHECK(game.Behind == 1);
    game.Hand.Hold(Engine::Key::W, true);
    game.Hand.Step();
    CHECK(wagon.IsPressed);
}

TEST_CASE("A number is applied when its field loses the focus; invalid numbers are ignored") {
    DeveloperGame game;
    NotePanel::Price = Gushmere::Fix32(80);
    const auto type = [&](const char* text) {
        game.Click(NotePanel::PriceAt);
        game.Hand.Type(text);
        game.Hand.Step(2);
    };
    type("12.5");
    CHECK(NotePanel::Price == Gushmere::Fix32(80));
    game.Click({850, 300});
    CHECK(NotePanel::Price == Gushmere::Fix32(12.5));
    type("14");
    game.Click(NotePanel::FeeAt);  // a click on another field must not discard the typed number
    CHECK(NotePanel::Price == Gushmere::Fix32(14));
    type("12.5");
    game.Click({850, 300});
    type("a lot");
    game.Hand.Type(Engine::Key::Return);
    game.Hand.Step(2);
    CHECK(NotePanel::Price == Gushmere::Fix32(12.5));
    CHECK(game.TakeLines("a lot") == 1);
    const auto isTooltipShown = [] {
        return std::ranges::any_of(ImGui::GetCurrentContext()->Windows, [](const ImGuiWindow* window) {
            return window->Active && (window->Flags & ImGuiWindowFlags_Tooltip);
        });
    };
    CHECK(isTooltipShown());
    game.Click({850, 300});
    CHECK_FALSE(isTooltipShown());
}

TEST_CASE("An error in one tool doesn't affect the others or the game") {
    DeveloperGame game;
    NotePanel::Throws = true;
    game.Hand.Step(2);
    NotePanel::Throws = false;
    CHECK(game.TakeLines("a broken tool") > 0);
    game.Hand.Step(2);
    game.Click(NotePanel::ButtonAt);
    CHECK(NotePanel::Presses == 1);
    CHECK(game.GetLines() == "");
}
