#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/maths/Geometry.hpp"
#include "engine/scene/Component.hpp"

struct ImGuiContext;

// Developer tools inside the game, which exist only if it was started with --developer. Each consists of a model and a
// panel that draws it with Dear ImGui:
//
//   class Prices : public Panel {
//       void Draw() override { ImGui::Text("Oil: %d", GetPrice()); }     // #include <imgui/imgui.h>
//   };
//   DEVELOPER_PANEL(Prices, "Prices", PanelPlace::Level);                // in its .cpp; nothing else is needed
//
// The panel then appears in the list behind the button "Developer". It is created when it opens and destroyed when it
// closes.
namespace Gushmere::Client {

class Panel {
public:
    virtual ~Panel() = default;
    // Draws the window's content in each frame; the scenes may have changed since the last one.
    virtual void Draw() = 0;
    virtual Engine::Vec2 GetSize() const {
        return {560, 520};
    }                     // the initial size in points; the game's window has at least 1280 x 720
    bool IsDone = false;  // set it to close the panel after Draw
};

// Shows a question in a popup that was opened by ImGui::OpenPopup(popup). Returns true in the frame in which the
// developer agrees.
bool IsAgreed(const char* popup, const std::string& question, const char* yes);

// Where the panel is available. In other scenes it is hidden, and appears again afterwards.
enum class PanelPlace { Menu, Level, Everywhere };

struct PanelKind {
    std::string Title;
    PanelPlace Place;
    std::unique_ptr<Panel> (*Make)();
};

// The layer above all scenes in which panels are drawn. Areas covered by panels can't be clicked, and while the
// developer is typing, keys don't work as hotkeys. Also works without a window.
class Panels : public Engine::Component {
public:
    static Panels& Begin();  // called when the game starts in developer mode
    static Panels* Find();   // null outside developer mode

    std::vector<const PanelKind*> GetAvailableKinds() const;  // the panels that are available at the moment, by title
    Panel& Open(std::string_view title);                      // throws if the title is unknown
    void Close(std::string_view title);
    void CloseAll();
    bool IsOpen(std::string_view title) const;

    void Created() override;
    void Update() override;

    struct Registration {
        explicit Registration(PanelKind kind);
    };

private:
    struct Opened {
        const PanelKind* Kind;
        std::unique_ptr<Panel> Shown;
    };
    void ReadInput();
    void DrawList();
    void DrawPanel(Opened& opened, int place);

    std::shared_ptr<ImGuiContext> context;
    std::vector<Opened> open;  // must be destroyed before the context
    bool isListOpen = false, isTyping = false;
};

}  // namespace Gushmere::Client

#define DEVELOPER_PANEL(Type, title, place)                                                                 \
    static const Gushmere::Client::Panels::Registration panelOf##Type {                                     \
        {                                                                                                   \
            title, place, [] { return std::unique_ptr<Gushmere::Client::Panel>(std::make_unique<Type>()); } \
        }                                                                                                   \
    }
