#pragma once
#include <functional>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "client/level/LevelView.hpp"
#include "engine/motion/ClipPlayer.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// A few words beside what they speak of, never over it, and a finger that shows how to drag. One for the whole level:
// what was said last is seen. It takes no touches.
//
//   HintBalloon::Of(GetScene()).SayUnder("hint_fast_forward", GetNode());
class HintBalloon : public LevelComponent {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, balloon), (Engine::Child<Engine::Label>, words),
                     (Engine::Child<Engine::Node>, arrowDown), (Engine::Child<Engine::Node>, arrowUp),
                     (Engine::Child<Engine::Node>, arrowLeft), (Engine::Child<Engine::Node>, arrowRight),
                     (Engine::Child<Engine::ClipPlayer>, finger),
                     (float, patience, 7),     // seconds until it goes by itself
                     (float, barHeight, 130))  // of the HUD, which it keeps off

    static HintBalloon& Of(Engine::Scene& scene);                // the scene's layout has one, "hints"
    static constexpr float JointReach = 1.5f, PipeReach = 0.5f;  // for who speaks of a joint or a pipe

    // At a place of the world; `reach` is how far what lies there extends up and down, in world units.
    // "@{date}" in the text is the day on which one may dig so deep, "@{price}" what it costs to turn a valve.
    void SayAt(std::string_view key, Engine::Vec2 place, float reach);
    void TellAt(std::string text, Engine::Vec2 place, float reach);  // the same, already in words
    // Why a click at this place did nothing, until the next one.
    void Refuse(std::string_view key, Engine::Vec2 place, float reach);
    void SayUnder(std::string_view key, Engine::Node& button);  // of the HUD
    void SayInSky(std::string_view key);                        // of the whole level; stays until it is hidden
    void Announce(std::string text, bool stays = false);        // there as well, for a while
    // The finger drags a pipe from this joint, until the player's own comes down.
    void ShowDrag(Engine::Vec2 joint, std::string_view key = "hint_drag_pipe", Engine::Vec2 way = {0, -1});
    // From what was just spoken of to there, where he is to drag a pipe.
    void KeepWayFree(Engine::Vec2 goal);
    // What was just said. Who can't go on without it may need more seconds than usual, and press elsewhere first.
    void EndWhen(std::function<bool()> isSolved, float longest = 0);
    // What was just said has numbers that run. It may be read long after it was said.
    void KeepTrue(std::function<std::string()> text) { rewrite = std::move(text); }
    void Hide();
    // Something else, which words of ours would cover or interrupt.
    bool IsPlayerReading() const;
    bool IsShown() const { return balloon->IsActive(); }
    // Nothing is said, or only what could be read long enough.
    bool GivesWay() const { return !IsShown() || (!IsInSky() && secondsShown >= patience); }
    bool IsNews() const { return IsShown() && subject == Subject::News; }
    bool IsInSky() const { return IsShown() && subject == Subject::Level; }

    void Created() override { Hide(); }
    void LateUpdate() override;

private:
    void Say(std::string text, float seconds);
    void PlaceInSky();
    void PlaceNear(Engine::Vec2 point, float gap);
    // Returns true a few times a second: searching the whole scene for a free spot in each frame would be slow.
    bool IsSearchDue();
    // Over what it speaks of, under it, or at its side.
    struct Spot {
        int Right = 0, Up = 0;  // one of them is -1 or 1
        float Slide = 0;        // so far along that side, from -1 to 1
        float Away = 0;         // farther than usual
    };
    void PlaceAt(const Spot& where, Engine::Vec2 point, float gap);
    void Point(Engine::Node* arrow, float along = 0);
    struct Thing {
        Engine::Rect Area;  // on the screen
        int Weight;         // how bad it is to hide it
    };
    struct Line {
        Engine::Vec2 From, To;  // on the canvas
        int Weight;
    };
    struct Sights {
        std::vector<Thing> Things;
        std::vector<Line> Pipes;  // and joints
    };
    Sights Look() const;  // at what the words could hide
    int CountHidden(Engine::Vec2 point, float gap, const Sights& sights) const;
    int CountCovered(const Sights& sights) const;  // buttons and texts
    void PlaceFinger(Engine::Vec2 joint);
    float KeepInWindow(float x, float margin) const;
    void Put(Engine::Vec2 middle);                          // never below the window
    Engine::Rect GetWindow() const;                         // around its middle
    Engine::Vec2 ToCanvas(Engine::Vec2 world) const;        // from there
    Engine::Vec2 FindMiddle(const Engine::Node& of) const;  // there

    enum class Subject { Place, Button, Level, News, Joint };
    Subject subject = Subject::Level;
    Engine::Vec2 place;
    float reach = 0;
    Engine::Vec2 way;  // of the finger, or one that the words leave free
    std::optional<Spot> spot;
    int hidden = 0;         // there
    bool isAnswer = false;  // to a click: the next one ends it
    Engine::Handle<Engine::Node> button;
    std::function<bool()> isSolved;
    std::function<std::string()> rewrite;
    float secondsLeft = 0, secondsShown = 0, secondsToSearch = 0;
};

}  // namespace Gushmere::Client
