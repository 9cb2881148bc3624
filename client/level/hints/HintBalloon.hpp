#pragma once
#include <functional>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "client/level/LevelView.hpp"
#include "client/level/RequireInScene.hpp"
#include "engine/motion/ClipPlayer.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// Shows a short text beside the object that it explains, and an animated finger that demonstrates dragging. There is
// only one in a level, and a new hint replaces the previous one. It doesn't block clicks.
//
//   HintBalloon::Of(GetScene()).ShowHintBelow("hint_fast_forward", GetNode());
class HintBalloon : public LevelComponent {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, balloon), (Engine::Child<Engine::Label>, words),
                     (Engine::Child<Engine::Node>, arrowDown), (Engine::Child<Engine::Node>, arrowUp),
                     (Engine::Child<Engine::Node>, arrowLeft), (Engine::Child<Engine::Node>, arrowRight),
                     // arrowAside: points up at a button that isn't directly above the balloon
                     (Engine::Child<Engine::Node>, arrowAside), (Engine::Child<Engine::ClipPlayer>, finger),
                     (float, patience, 7),     // seconds until the hint disappears
                     (float, barHeight, 130))  // the height of the toolbar, which the text must not cover

    // The component "hints" in the scene's layout.
    static HintBalloon& Of(Engine::Scene& scene) { return RequireInScene<HintBalloon>(scene, "hints"); }
    // Values for SayAt's parameter `reach`: half the height of a joint, and half the height of a pipe.
    static constexpr float JointReach = 1.5f, PipeReach = 0.5f;

    // Shows a hint at a position in the world. `reach` is half the height of the object there. In the text, "@{price}"
    // stands for the cost of turning a valve.
    void SayAt(std::string_view key, Engine::Vec2 place, float reach);
    // Shows a hint at a position in the level, like SayAt, but with a text that is already translated.
    void ShowTextAt(std::string text, Engine::Vec2 place, float reach);
    // Shows why a click had no effect, until the next click.
    void Refuse(std::string_view key, Engine::Vec2 place, float reach);
    void ShowHintBelow(std::string_view key, Engine::Node& button);  // shows a hint below a button of the toolbar
    void ShowPermanentHint(std::string_view key);  // shows a hint about the whole level, which stays until it is hidden
    // Shows a hint about the whole level. It disappears after a while unless `stays` is true.
    void Announce(std::string text, bool stays = false);
    // Demonstrates how to drag a pipe from this joint, until the player does it.
    void ShowDrag(Engine::Vec2 joint, std::string_view key = "hint_drag_pipe", Engine::Vec2 way = {0, -1});
    // Keeps the balloon away from the path along which the player should drag a pipe: from the subject of the last hint
    // to `goal`.
    void KeepPathFree(Engine::Vec2 goal);
    // Ends the current hint when `isSolved` returns true. If the player can't continue without this hint, `longest` is
    // its maximum time in seconds, and clicks elsewhere don't close it.
    void EndWhen(std::function<bool()> isSolved, float longest = 0);
    // Calls `repeat` if another text replaces the current hint before the player could read it.
    void IfMissed(std::function<void()> repeat) { onMissed = std::move(repeat); }
    // Sets a function that returns the new text of the last hint in each frame, for hints with values that change.
    void SetTextUpdater(std::function<std::string()> text) { rewrite = std::move(text); }
    void Hide();
    // Returns whether another text is visible that a hint would cover or interrupt.
    bool IsPlayerReading() const;
    bool IsShown() const { return balloon->IsActive(); }
    // Returns whether a new hint may replace the current one, because there was enough time to read it.
    bool CanBeReplaced() const { return !IsShown() || (!IsPermanentHint() && secondsShown >= patience); }
    bool IsNews() const { return IsShown() && subject == Subject::News; }
    bool IsPermanentHint() const { return IsShown() && subject == Subject::Level; }

    void Created() override { Hide(); }
    void LateUpdate() override;

private:
    void Say(std::string text, float seconds);
    bool IsInWorld() const { return subject == Subject::Place || subject == Subject::Joint; }
    bool HasArrow() const { return subject == Subject::Place || subject == Subject::Button; }
    void PlaceNear(Engine::Vec2 point, float gap);
    // Returns true a few times a second: searching the whole scene for a free spot in each frame would be slow.
    bool IsSearchDue();
    // A position for the text, relative to the object that it explains: above, below or beside it.
    struct Spot {
        int Right = 0, Up = 0;  // the direction: one is -1 or 1, the other is 0
        float Slide = 0;        // the position along the edge of the explained object, from -1 to 1
        float Away = 0;         // the additional distance between the text and the object
    };
    void PlaceAt(const Spot& where, Engine::Vec2 point, float gap);
    void Point(Engine::Node* arrow, float along = 0);
    struct ObstacleArea {
        Engine::Rect Area;  // on the screen
        int Weight;         // the cost of covering this area
    };
    struct Line {
        Engine::Vec2 From, To;  // positions on the canvas
        int Weight;
    };
    struct TextObstacles {
        std::vector<ObstacleArea> ObstacleAreas;
        std::vector<Line> Pipes;  // pipes and joints
        void AddInWorld(const Engine::Camera& camera, const Engine::Rect& area, int weight);
    };
    void AddInterface(TextObstacles& seen) const;
    void AddLand(TextObstacles& seen) const;
    int GetPlacementCost(Engine::Vec2 point, float gap, const TextObstacles& textObstacles) const;
    void PlaceFinger(Engine::Vec2 joint);
    float KeepInWindow(float x, float margin) const;
    void Put(Engine::Vec2 middle);                    // centres the text at this position, or as near as possible
    Engine::Rect GetWindow() const;                   // the window's area; 0,0 is its centre
    Engine::Vec2 ToCanvas(Engine::Vec2 world) const;  // converts a position in the world to the window's coordinates
    Engine::Vec2 FindMiddle(const Engine::Node& of) const;  // returns the node's centre in the window's coordinates

    enum class Subject { Place, Button, Level, News, Joint };
    Subject subject = Subject::Level;
    Engine::Vec2 place;
    float reach = 0;
    Engine::Vec2 way;  // a vector from `place` that the text mustn't cover, such as a drag
    std::optional<Spot> spot;
    int hidden = 0;         // the cost of what the text covers at its current position
    bool isAnswer = false;  // true if the text explains what was clicked; the next click closes it
    Engine::Handle<Engine::Node> button;
    std::function<bool()> isSolved;
    std::function<std::string()> rewrite;
    std::function<void()> onMissed;
    float secondsLeft = 0, secondsShown = 0, secondsToSearch = 0;
};

}  // namespace Gushmere::Client
