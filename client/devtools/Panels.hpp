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
    // Draws the window's content in each frame. Scenes may have been opened or closed since the last frame.
    virtual void Draw() = 0;
    virtual Engine::Vec2 GetSize() const { return {560, 520}; }  // returns the initial size of the panel in points
    bool IsDone = false;                                         // set this to true to close the panel after Draw
};

// Shows a question in a popup that was opened by ImGui::OpenPopup(popup). Returns true in the frame in which the
// developer agrees.
bool DrawConfirmation(const char* popup, const std::string& question, const char* yes);

// The scenes in which a panel is available. In other scenes an open panel is temporarily hidden.
enum class PanelPlace { Menu, Level, Everywhere };

struct PanelKind {
    std::string Title;
    PanelPlace Place;
    std::unique_ptr<Panel> (*Make)();
};

// The layer above all scenes in which panels are drawn. Areas covered by panels can't be clicked, and while the
// developer is typing, keys don't work as hotkeys. Also works if the game runs without a window.
class Panels : public Engine::Component {
public:
    static Panels& Begin();  // creates the layer when the game starts in developer mode
    static Panels* Find();   // returns the layer; null outside developer mode

    // Returns the panels that are available at the moment, by title.
    std::vector<const PanelKind*> GetAvailableKinds() const;
    Panel& Open(std::string_view title);  // opens a panel; throws if the title is unknown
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
    std::vector<Opened> open;  // the open panels; must be destroyed before Dear ImGui's context
    bool isListOpen = false, isTyping = false;
};

}  // namespace Gushmere::Client

#define DEVELOPER_PANEL(Type, title, place)                                                                 \
    static const Gushmere::Client::Panels::Registration panelOf##Type {                                     \
        {                                                                                                   \
            title, place, [] { return std::unique_ptr<Gushmere::Client::Panel>(std::make_unique<Type>()); } \
        }                                                                                                   \
    }
