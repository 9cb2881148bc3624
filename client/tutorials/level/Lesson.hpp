#pragma once
#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "client/app/TimeManager.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/guys/GuyDialog.hpp"
#include "client/level/LessonLocks.hpp"
#include "client/tutorials/level/LessonPointer.hpp"

namespace Gushmere::Client {

// Base class for guided lessons. A lesson is a routine that reads like its plot: say something, point at something,
// wait, continue.
//
//   Routine SomeLesson::Teach() {
//       Say("mayor", "tut_hud_rig", Talk::Waits);
//       PointAt(Button("buyRig"));
//       co_await Until([this] { return IsPlacing("buyRig"); });
//       Cheer();
//   }
//
// The lesson ensures that each task remains possible, whatever the player has done before: it takes care of the
// selected tool, the view, the money and the place (see Task).
//
// LevelTutorialManager starts it. Only one lesson runs at a time, in the order in which they were added. When a lesson
// ends for any reason, everything that it has disabled is available again. Wait for states and not for events, so that
// steps that are already done are skipped, and steps that the player reverts are repeated.
class Lesson : public LevelComponent {
public:
    void Start() override;
    void Update() override;
    void LateUpdate() override;
    void Disabled() override;

    // Returns whether the lesson is in progress or about to begin. Other speakers then have to wait.
    bool IsLeading() const { return isLeading; }

    static constexpr double Pause = 15;  // at least this many seconds of playing time pass between two lessons

    enum class Talk {
        Told,   // the game is paused until the player has pressed OK
        Waits,  // The game is paused until the player has done the task. Then the lesson must continue or call Hush.
        Runs    // the game continues while the player does the task
    };

protected:
    virtual Engine::Routine Teach() = 0;
    // Returns whether the lesson allows only the action that it asks for. If not, the player may usually do something
    // else first.
    virtual bool IsStrict() const { return false; }

    // --- Speech. A speaker stays for the following texts.
    void Say(std::string_view who, std::string_view key, Talk talk = Talk::Told);
    void SayText(std::string_view who, std::string text, Talk talk = Talk::Told);
    void Hush();
    auto Answer() {
        return Engine::Until([this] { return !isSpeaking; });
    }
    // Waits until the lesson can speak without interrupting anybody, and nobody has spoken for `secondsOfSilence`.
    // Before a new topic, pass the constant Pause.
    auto Turn(double secondsOfSilence = 0) {
        return Engine::Until([this, secondsOfSilence] { return IsMyTurn(secondsOfSilence); });
    }
    // Returns whether the lesson can speak without interrupting anybody. The last speech must have ended at least
    // `secondsOfSilence` seconds ago.
    bool IsMyTurn(double secondsOfSilence = 0) const;
    bool IsAnybodySpeaking() const;
    bool IsPlacingNow() const;
    bool HasLiftedOil() const;  // whether there is oil in rigs or wagons

    // --- Objects
    Engine::Node& Button(std::string_view id) const;  // a button of the toolbar
    // Hides a button until a lesson introduces it. Its place stays empty, so that other buttons don't move.
    void HideButton(std::string_view id) const;
    bool IsPlacing(std::string_view button) const;
    // What the player has to do now.
    struct Task {
        // Returns what the lesson points at; called in each frame. Empty if the player may choose any place.
        std::function<LessonSpot()> Where;
        std::string_view Gesture = "Tap";
        float Size = 1;                      // the finger's size
        float Reach = 30;                    // the distance around `Where` that stays bright, in game units
        bool KeepsTool = false;              // whether the selected tool stays selected, because the task needs it
        std::string_view Tool = {};          // the toolbar button of the tool that the task needs; may be empty
        std::function<double()> Price = {};  // returns the task's price; the game lends the player any missing money
        bool IsFree = false;                 // the game pays the whole price
    };
    void Ask(Task next);
    // Asks the player to click something. Call Say afterwards, so that the speaker doesn't cover it.
    void PointAt(LessonSpot spot, std::string_view gesture = "Tap", float size = 1);
    void PointWithoutTask(LessonSpot spot);  // points at something without asking the player to do anything
    // Lets the player click this widget while the next text is shown, without closing the text.
    void AllowClicksOn(Engine::Node& widget) { subject = &widget; }
    void PointAtNothing();   // removes the finger and lets the player click everything again
    void BlockEverything();  // blocks everything while the player should read or watch
    void EndTask();          // hides the finger and takes back the money that was lent for the task
    LessonPointer& Pointer() const { return LessonPointer::Of(GetScene()); }
    // Keeps the speech from covering this position. PointAt already does so for positions in the ground.
    void SpeakNear(GamePosition place) { isRightBusy = place.I > Fix32::Zero(); }
    bool IsSpeakerOnLeft() const;
    void Cheer() const { PlaySound("interface/lesson_step"); }
    void EndStep();        // removes all texts and marks; strict lessons then block everything until the next step
    void SuspendLesson();  // lets the player continue without the lesson for a while
    void ShowWholeLand() const;         // does nothing while the player is touching the screen
    Engine::Routine ShowFastForward();  // teaches fast-forwarding to players who haven't learnt it yet

    // Returns whether the player has heard this text completely in this campaign.
    static bool HasHeardText(std::string_view words);
    static void Learn(std::string_view words);

    // Lends the player money for the next purchase: the missing amount or, if the lesson makes the purchase free, the
    // whole price.
    void Lend(double price, bool isFree = false);

    // Returns a position for the button's object as near as possible to `near`. Positions with some free space around
    // them are preferred.
    std::optional<GamePosition> FindRoom(std::string_view button, GamePosition near, Fix32 margin = Fix32(15)) const;

    // A task for the player: to take an object from the toolbar and place it. If the player cancels, they are asked
    // again. The task ends when the object is placed, or if there is no space for it.
    struct Placement {
        const char* Who;
        const char* Button;
        const char *TakeWords, *PlaceWords;
        GamePosition Place{};  // the desired position; the nearest one with enough room is used
        std::function<bool()> IsDone;
        bool IsAnywhere = false;  // if true, `Place` is ignored, and nothing shows where to place the object
        Talk PlaceTalk = Talk::Waits;
        const char* Gesture = "Tap";    // the animation that demonstrates the placement
        float Room = 30;                // the radius around `Place` that isn't darkened, in game units
        Localization::Values Values{};  // for the placeholders of the text
        bool IsFree = false;            // the game pays for the object
    };
    Engine::Routine Place(Placement what);

private:
    Engine::Routine Run();
    bool IsComing() const;  // whether the speaker is approaching
    // Returns whether the player can only click the task's object.
    bool IsTaskBlocking() const { return IsStrict() || (task->IsFree && task->Where); }
    bool HasOtherTool() const;  // whether the player has selected a tool that the task doesn't need
    void PayForTask();
    void SuspendTask();
    void FollowText();
    void KeepSubjectUsable();
    void Aim(LessonSpot spot);
    void RefuseClick();
    void TakeBackLoan();
    std::optional<Task> task;
    bool isSpeaking = false, isLeading = true;
    LessonLocks::Held quiet;               // hides hints while the lesson is in progress
    TimeManager::Pause pause;              // keeps the game paused, even between two texts of the lesson
    Engine::Handle<Engine::Node> subject;  // a widget that the player can click without closing the text
    bool isRightBusy = false;              // true if a text on the right would cover the explained object
    bool isOnLeft = false;                 // whether the last speaker stood on the left
    double announcedAt = 0;
    bool wantedTimeToPass = false;  // whether the player fast-forwarded in the last frame
    std::string lastWords;
};

// Returns whether the gauge for drilling water occupies the right corner, where a speaker would cover it.
bool IsRightCornerTaken(Engine::Scene& scene);
GuyDialog MakeLessonDialog(Engine::Component& owner, std::string_view who, std::string text, bool isLeft = false);

}  // namespace Gushmere::Client
