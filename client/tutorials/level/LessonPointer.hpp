#pragma once
#include <optional>
#include <string>
#include <vector>

#include "base/Event.hpp"
#include "client/foundation/widgets/InputOccluder.hpp"
#include "client/level/LessonLocks.hpp"
#include "client/level/LevelView.hpp"
#include "engine/motion/ClipPlayer.hpp"
#include "engine/render/Image.hpp"

namespace Gushmere::Client {

// Something that a lesson speaks of: a widget of the HUD, or a place of the level.
struct LessonSpot {
    LessonSpot(Engine::Node& node) : Widget(&node), IsWidget(true) {}
    LessonSpot(GamePosition place) : Place(place) {}
    bool operator==(const LessonSpot& other) const { return Widget == other.Widget && Place == other.Place; }

    Engine::Handle<Engine::Node> Widget;
    GamePosition Place;
    bool IsWidget = false;
};

// Shows the player where to look and what to do there, and keeps him from all else. Everything follows its spot.
// Nothing is shut before the words are there that say why, and late presses pass for a moment more.
//
//   pointer.LeaveOnly(rigButton, 60);
//   pointer.Show(rigButton, "Tap");
class LessonPointer : public LevelComponent {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Image>, shade), (Engine::Child<Engine::Node>, marks),
                     (Engine::Child<Engine::ClipPlayer>, finger), (float, darkness, 0.5f), (float, markLength, 30),
                     (float, markWidth, 12), (Engine::Color, upperHalf, {1, 1, 1, 1}),
                     (Engine::Color, lowerHalf, {222 / 255.f, 222 / 255.f, 222 / 255.f, 1}), (float, pulseSpeed, 5),
                     (float, pulseSize, 0.2f), (float, turnSpeed, 20))  // degrees a second

    static LessonPointer& Of(Engine::Scene& scene);  // level and town have one, "lesson"

    // The finger makes a gesture of data/clips/pointer.json there, again and again.
    void Show(LessonSpot spot, std::string_view gesture, float size = 1);
    // Four wedges around it. The radius is in game units in the level, in the interface's on a widget.
    void Mark(LessonSpot spot, float radius);
    // Nothing but this square can be touched; all else is dim. Its half side is measured like a mark.
    void LeaveOnly(LessonSpot spot, float reach);
    void LeaveNothing();                  // without a shade: there is something to watch
    void Lighten() { isShaded = false; }  // no shade either round what can still be touched
    void Beckon() { beckoned = 0; }       // the finger waves
    void HideFinger() { finger->GetNode().SetActive(false); }
    void HideMarks();
    enum class Words { Open, Coming, None };  // finger and marks wait for those that are coming
    void Follow(Words next) { words = next; }
    void Free();   // all can be touched again
    void Clear();  // all of these

    const std::string& GetGesture() const { return gesture; }  // empty while no finger is seen
    bool IsFingerShown() const { return words != Words::Coming && finger->GetNode().IsActiveInScene(); }
    Engine::PixelPoint GetFingerPoint() const { return finger->GetNode().GetPixelPosition(); }
    Engine::Node* FindAsked() const;                     // a widget that the finger presses
    std::optional<Engine::PixelPoint> FindMark() const;  // the middle of the first
    bool IsOccluding() const { return GetOccluder().IsOccluding(); }
    bool StopsTouches() const { return GetOccluder().StopsTouches(); }  // late ones, too
    bool LeavesAll() const { return !left && !leavesNothing; }
    bool Leaves(const LessonSpot& spot) const { return left == spot; }
    bool IsInSight(const LessonSpot& spot) const;
    Base::Event<LessonPointer, Engine::PixelPoint> Refused;  // the player pressed what can't be touched now

    void Created() override;
    void LateUpdate() override;

private:
    struct Marked {
        LessonSpot Spot;
        float Radius;
        Engine::Handle<Engine::Node> Root;
    };
    InputOccluder& GetOccluder() const { return shade->GetNode().Require<InputOccluder>(); }
    Engine::Vec2 Find(const LessonSpot& spot) const;  // from this canvas's lower left corner
    void PlaceFinger();
    void PlaceMarks();
    void PlaceShade();
    void AnswerTouches();
    void GreyTools();

    std::vector<Marked> marked;
    std::optional<LessonSpot> shown, left;
    float reach = 0, turned = 0, dim = 0, fingerSize = 1;
    float beckoned = 10;  // seconds ago
    bool isShaded = true, leavesNothing = false;
    Words words = Words::Open;
    LessonLocks::Held tools;
    std::optional<Engine::Rect> open;  // to the touches of this frame; none: everything
    Engine::Rect hole;                 // as seen: it glides from one spot to the next
    std::string gesture;
};

}  // namespace Gushmere::Client
