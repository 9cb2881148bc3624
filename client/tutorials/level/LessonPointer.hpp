#pragma once
#include <optional>
#include <string>
#include <vector>

#include "base/Event.hpp"
#include "client/foundation/widgets/InputOccluder.hpp"
#include "client/level/LessonLocks.hpp"
#include "client/level/LevelView.hpp"
#include "client/level/RequireInScene.hpp"
#include "engine/motion/ClipPlayer.hpp"
#include "engine/render/Image.hpp"

namespace Gushmere::Client {

// Something that a lesson points at: a widget, or a position in the level.
struct LessonSpot {
    LessonSpot(Engine::Node& node) : Widget(&node), IsWidget(true) {}
    LessonSpot(GamePosition place) : Place(place) {}
    bool operator==(const LessonSpot& other) const { return Widget == other.Widget && Place == other.Place; }

    Engine::Handle<Engine::Node> Widget;
    GamePosition Place;
    bool IsWidget = false;
};

// Marks where the player should click, and blocks everything else. The marks move with their object. Blocking begins a
// moment after the explanation has appeared, so that a click that the player was about to make still counts.
//
//   pointer.BlockAllExcept(rigButton, 60);
//   pointer.Show(rigButton, "Tap");
class LessonPointer : public LevelComponent {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Image>, shade), (Engine::Child<Engine::Node>, marks),
                     (Engine::Child<Engine::ClipPlayer>, finger), (float, darkness, 0.5f), (float, markLength, 30),
                     (float, markWidth, 12), (Engine::Color, outline, {0.18f, 0.1f, 0.07f, 1}),
                     (Engine::Color, upperHalf, {1, 1, 1, 1}),
                     (Engine::Color, lowerHalf, {222 / 255.f, 222 / 255.f, 222 / 255.f, 1}), (float, pulseSpeed, 5),
                     (float, pulseSize, 0.2f), (float, turnSpeed, 20))  // turnSpeed: in degrees per second

    // The component "lesson" in the layouts of level and town.
    static LessonPointer& Of(Engine::Scene& scene) { return RequireInScene<LessonPointer>(scene, "lesson"); }

    // Repeats a gesture of data/clips/pointer.json at this place.
    void Show(LessonSpot spot, std::string_view gesture, float size = 1);
    // Shows four wedges around the place. The radius is in game units for positions in the level, and in interface
    // units for widgets.
    void Mark(LessonSpot spot, float radius);
    // Blocks and darkens everything except a square. `reach` is half the length of its sides, in game units for
    // positions in the level and in interface units for widgets.
    void BlockAllExcept(LessonSpot spot, float reach) { LightOnly(spot, reach, true); }
    // Darkens everything except a square, like BlockAllExcept, but only slightly, and without blocking any clicks.
    void DarkenAllExcept(LessonSpot spot, float reach) { LightOnly(spot, reach, false); }
    void BlockEverything();                // blocks all clicks without darkening the screen
    void Highlight() { highlighted = 0; }  // briefly highlights the finger that points at the target
    void HideFinger() { finger->GetNode().SetActive(false); }
    void HideMarks();
    // Whether the lesson's text is visible (Open), about to appear (Coming) or absent (None). While it is about to
    // appear, the finger and the marks are hidden.
    enum class Words { Open, Coming, None };
    void Follow(Words next) { words = next; }
    void Free();   // lets the player click everything again
    void Clear();  // removes the finger and the marks, and unblocks everything

    // Returns the last gesture of the animated finger, also while it is hidden.
    const std::string& GetGesture() const { return gesture; }
    bool IsFingerShown() const { return words != Words::Coming && finger->GetNode().IsActiveInScene(); }
    Engine::PixelPoint GetFingerPoint() const { return finger->GetNode().GetPixelPosition(); }
    Engine::Node* GetAskedWidget() const;                // the widget that the finger asks the player to press
    std::optional<Engine::PixelPoint> FindMark() const;  // the centre of the first marked object, if any
    bool IsOccluding() const { return GetOccluder().IsOccluding(); }
    // Returns whether clicks are blocked now. Blocking only begins a moment after the text has appeared.
    bool StopsTouches() const { return GetOccluder().StopsTouches(); }
    // Returns whether the lesson blocks no clicks.
    bool AllowsEverything() const { return !blocksEverything && !(lit && blocksRest); }
    bool LightsOnly(const LessonSpot& spot) const { return lit == spot; }  // whether everything else is darkened
    bool IsInSight(const LessonSpot& spot) const;
    Base::Event<LessonPointer, Engine::PixelPoint> Refused;  // raised when the player clicks something that is blocked

    void Created() override { Clear(); }
    void LateUpdate() override;

private:
    struct Marked {
        LessonSpot Spot;
        float Radius;
        Engine::Handle<Engine::Node> Root;
    };
    InputOccluder& GetOccluder() const { return shade->GetNode().Require<InputOccluder>(); }
    // Returns the spot's position, from the canvas's lower left corner.
    Engine::Vec2 Find(const LessonSpot& spot) const;
    // Returns the widget's area, relative to the canvas's lower left corner.
    Engine::Rect FindArea(const Engine::Node& widget) const;
    void LightOnly(LessonSpot spot, float reach, bool blocks);
    void PlaceFinger();
    void PlaceMarks();
    void PlaceShade();
    void AnswerTouches();
    void GreyTools();

    std::vector<Marked> marked;
    std::optional<LessonSpot> shown, lit;
    float reach = 0, turned = 0, dim = 0, fingerSize = 1;
    float highlighted = 10;                             // the number of seconds since the finger was highlighted
    bool blocksRest = false, blocksEverything = false;  // blocksRest blocks everything except `lit`
    Words words = Words::Open;
    LessonLocks::Held tools;
    std::optional<Engine::Rect> open;  // the clickable area in this frame; empty: everything
    Engine::Rect hole;                 // the area that isn't darkened; it moves gradually
    std::string gesture;
};

}  // namespace Gushmere::Client
