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

// A guided lesson: a routine that reads like the lesson itself. Say, point, wait, go on.
//
//   Routine SomeLesson::Teach() {
//       Say("mayor", "tut_hud_rig", Talk::Waits);
//       PointAt(Button("buyRig"));
//       co_await Until([this] { return IsPlacing("buyRig"); });
//       Cheer();
//   }
//
// What is asked for can be done as long as it is asked for, whatever the player did before somebody had come to ask:
// the lesson looks after his hand, his view, his money and the spot (Task).
//
// LevelTutorialManager begins it. One lesson is taught at a time, in the order in which they were added. All that it
// took from the player comes back when it ends, however that happens. Wait for a state, not for an event: what has
// happened already is then no step any more, and what the player takes back is one again.
class Lesson : public LevelComponent {
public:
    void Start() override;
    void Update() override;
    void LateUpdate() override;
    void Disabled() override;

    // From step to step, or about to begin: whoever else has something to say waits.
    bool IsLeading() const { return isLeading; }

    enum class Talk {
        Told,   // the game stands until the player has answered OK
        Waits,  // it stands until he has done what is asked: then call the next, or Hush
        Runs    // the same, while the game goes on
    };

protected:
    virtual Engine::Routine Teach() = 0;

    // --- Words. Whoever speaks already stays for the next ones.
    void Say(std::string_view who, std::string_view key, Talk talk = Talk::Told);
    void SayText(std::string_view who, std::string text, Talk talk = Talk::Told);
    void Hush();
    auto Answer() {
        return Engine::Until([this] { return !isSpeaking; });
    }
    // Before the first words, and before those that follow when he has stepped aside: nobody is interrupted.
    auto Turn() {
        return Engine::Until([this] { return IsMyTurn(); });
    }
    // Nor is whoever has just read something, and has had no time yet to do it.
    bool IsMyTurn(double secondsOfSilence = 0) const;
    bool IsAnybodySpeaking() const;
    bool IsPlacingNow() const;
    bool HasLiftedOil() const;  // in rigs and wagons

    // --- Things
    Engine::Node& Button(std::string_view id) const;  // of the HUD
    // Until a lesson gives it. Its place stays free, so that none slips under the player's finger.
    void HideButton(std::string_view id) const;
    bool IsPlacing(std::string_view button) const;
    // What the player is to do now. Nothing else can be touched.
    struct Task {
        std::function<LessonSpot()> Where;  // as the land is now
        std::string_view Gesture = "Tap";
        float Reach = 30;                    // round a place, in game units
        bool KeepsTool = false;              // it takes what he has in hand; else his hand has to be free
        std::function<double()> Price = {};  // is lent to him
    };
    void Ask(Task next);
    // The same. Say what there is to say afterwards: who speaks keeps off it.
    void PointAt(LessonSpot spot, std::string_view gesture = "Tap");
    void Mention(LessonSpot spot);  // and leaves all: the player may go on with what he does
    // Presses on this widget go on for a while after the lesson: they don't answer the next words.
    void ExpectPresses(Engine::Node& widget) { subject = &widget; }
    void PointAtNothing();  // and leaves all
    void LeaveNothing();    // to touch, while there is something to hear or to watch
    void EndTask();         // he has done it, and may go on with it for a moment
    LessonPointer& Pointer() const { return LessonPointer::Of(GetScene()); }
    void SpeakBeside(GamePosition place);  // PointAt does so with what lies in the earth
    bool SpeaksAtLeft() const;
    void Cheer() const { PlaySound("interface/lesson_step"); }
    void EndStep();    // nothing is said or shown, and nothing can be touched, until the next one
    void StepAside();  // the player goes on by himself for a while
    void ShowWholeLand() const;
    Engine::Routine ShowFastForward();  // to whom nobody has shown it yet

    // What he has heard to the end in this campaign isn't told again.
    static bool HasLearnt(std::string_view words);
    static void Learn(std::string_view words);

    // What a lesson asks for costs nothing: before, what is missing is added; after, what was the player's own comes
    // back.
    void Lend(double price);
    void Refund(double spent);

    // Where something can be placed, as near to a place as can be, and first where a finger needn't be exact.
    std::optional<GamePosition> FindRoom(std::string_view button, GamePosition near, Fix32 margin = Fix32(15)) const;

    // The player takes something from the HUD and puts it there. He may give up on the way: then he is led back. It is
    // over, too, if there is no room left.
    struct Placement {
        const char* Who;
        const char* Button;
        const char *TakeWords, *PlaceWords;
        GamePosition Place;  // or the nearest where there is room
        std::function<bool()> IsDone;
        Talk PlaceTalk = Talk::Waits;
        const char* Gesture = "Tap";    // that places it
        float Room = 30;                // round the place, in game units: where it may stand as well
        Localization::Values Values{};  // of the words
    };
    Engine::Routine Place(Placement what);

private:
    Engine::Routine Run();
    bool IsComing() const;  // he who has something to say now
    void FollowWords();
    void KeepPossible();
    void Aim(LessonSpot spot);
    void Beckon();
    Engine::Routine Swell(Engine::Handle<Engine::Node> node) const;
    std::optional<Task> task;
    bool isSpeaking = false, isLeading = true;
    LessonLocks::Held quiet;               // while he leads
    TimeManager::Pause pause;              // between two messages as well
    Engine::Handle<Engine::Node> subject;  // a press on it answers nothing
    bool isRightBusy = false;              // words would cover what is pointed at there
    bool isOnLeft = false;                 // he who spoke last
    double lent = 0, announcedAt = 0;
    Engine::RoutineHandle beckoning;
    std::string lastWords;
};

// Where those who teach come from, and where they stand: near an edge, for a walk across the land takes long.
// The water gauge: who speaks at the right would cover it.
bool IsRightCornerTaken(Engine::Scene& scene);
GuyDialog MakeLessonDialog(Engine::Component& owner, std::string_view who, std::string text, bool isLeft = false);

}  // namespace Gushmere::Client
