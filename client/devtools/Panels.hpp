#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/maths/Geometry.hpp"
#include "engine/scene/Component.hpp"

struct ImGuiContext;

// Tools inside the game, for those who make it: they exist only when it was started with --developer. Each is a plain
// model and a thin panel over it, drawn with Dear ImGui in English:
//
//   class Prices : public Panel {
//       void Draw() override { ImGui::Text("Oil: %d", GetPrice()); }     // #include <imgui/imgui.h>
//   };
//   DEVELOPER_PANEL(Prices, "Prices", PanelPlace::Level);                // in its .cpp; nothing else is needed
//
// It is then in the list of the button "Developer". A panel is made when it is opened and ends when it is closed.
namespace Gushmere::Client {

class Panel {
public:
    virtual ~Panel() = default;
    virtual void Draw() = 0;  // what its window holds, each frame; scenes may have changed since the last one
    virtual Engine::Vec2 GetSize() const {
        return {560, 520};
    }                     // at first, in points: a window has at least 1280 x 720
    bool IsDone = false;  // closes it, after its Draw
};

// A question, in a popup that ImGui::OpenPopup(popup) has opened. True in the frame in which the developer agrees.
bool IsAgreed(const char* popup, const std::string& question, const char* yes);

// Where it is offered. Elsewhere it is hidden, and back when the player is.
enum class PanelPlace { Menu, Level, Everywhere };

struct PanelKind {
    std::string Title;
    PanelPlace Place;
    std::unique_ptr<Panel> (*Make)();
};

// The layer over all scenes that panels are drawn in. What they cover can't be touched, and while the developer types
// in them, keys are no hotkeys. Draws without a window, too.
class Panels : public Engine::Component {
public:
    static Panels& Begin();  // by the start of the game, in developer mode only
    static Panels* Find();   // null without developer mode

    std::vector<const PanelKind*> GetOffered() const;  // here and now, by title
    Panel& Open(std::string_view title);               // throws if there is none of this title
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
    std::vector<Opened> open;  // ends before the context
    bool isListOpen = false, isTyping = false;
};

}  // namespace Gushmere::Client

#define DEVELOPER_PANEL(Type, title, place)                                                                 \
    static const Gushmere::Client::Panels::Registration panelOf##Type {                                     \
        {                                                                                                   \
            title, place, [] { return std::unique_ptr<Gushmere::Client::Panel>(std::make_unique<Type>()); } \
        }                                                                                                   \
    }
