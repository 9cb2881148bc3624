#pragma once
#include <deque>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "client/guys/GuyDialog.hpp"

namespace Gushmere::Client {

// Manages who speaks to the player, who waits, and what clicks do in the meantime, in town and in levels. It doesn't
// know any figures or windows. A Stage shows the speakers, and reports when they have arrived or left.
//
//   conversation.Queue(dialog);  // waits for a quiet moment, then arrives and speaks
//   conversation.Step();         // in each frame
//   conversation.Close();        // the player has answered
class Conversation {
public:
    enum class Phase {
        Silent,    // nobody speaks, but the last speaker may still be present
        Coming,    // a speaker is approaching; the game continues
        Waiting,   // the speaker has arrived, but the player is busy
        Speaking,  // the speaker speaks or, if there is no text, only stands there
        Leaving
    };
    enum class Press {
        Works,    // the click reaches what is under the pointer
        Nudges,   // like Works, but clicks on empty ground also show how to close the speech
        Answers,  // the click closes the speech and doesn't reach anything else
    };

    // What the player is doing at the moment.
    struct Player {
        double Now = 0;
        // Whether the player is in a level. Frequent clicks are normal there, even during a speech.
        bool IsOnLand = false;
        bool IsInMenu = false, IsPressing = false, IsMoving = false, HasTool = false;
        bool IsWindowOpen = false;  // a full-screen or modal window is open
    };

    class Stage {
    public:
        virtual ~Stage() = default;
        virtual Player GetPlayerState() const = 0;
        virtual void Enter(const GuyDialog& next) = 0;  // lets the speaker walk in if necessary, and then calls Arrive
        virtual void Begin(const GuyDialog& now) = 0;   // lets the speaker begin
        virtual void ShowWords(const GuyDialog& now) = 0;
        virtual void ReplaceText(const GuyDialog& now) = 0;
        virtual void End() = 0;  // closes the speech panel and continues the game
        // Lets the speaker leave, and then calls RemoveSpeaker.
        virtual void Leave(const GuyDialog& last, Engine::Vec2 place) = 0;
        virtual void Clear() = 0;  // removes the speaker at once
    };
    explicit Conversation(Stage& stage) : stage(stage) {}

    using Test = std::function<bool(const GuyDialog&)>;

    // --- The queue
    void Queue(GuyDialog dialog);  // adds a dialog, unless an equal one is already waiting
    void Open();                   // allows dialogs to begin
    void Pause() { isOpen = false; }
    bool Contains(const Test& test) const;
    bool HasWaiting() const { return !waiting.empty(); }
    void Remove(const Test& test);  // removes matching dialogs, including the current one
    void ChangeText(const Test& test, const std::string& text);
    // Postpones all dialogs with text, including the current one, until Resume is called.
    void SetAside();
    void Resume();
    // Removes the postponed dialogs that pass the test, as if the player had heard them.
    void Skip(const Test& test);
    bool IsOver() const { return phase == Phase::Silent && waiting.empty() && aside.empty(); }

    // --- The current speech
    Phase GetPhase() const { return phase; }
    const GuyDialog* GetSpeech() const { return HasWords() ? &*current : nullptr; }
    bool WasRead() const;  // whether there was enough time to read the current text
    Press GetPress() const;
    void Close();
    void DismissSpeaker();  // sends away a speaker who is still on the screen after the speech

    // --- Events from the stage and the player
    void Arrive(bool hasWalked);
    void RemoveSpeaker();
    void Step();
    // Returns whether the player is placing an object. Lessons then don't deselect it.
    bool IsPlacing() const;

    static void Call(const GuyDialog& dialog, const GuyDialog::Callback& callback);

private:
    std::deque<GuyDialog>::iterator FindNext();
    bool HasActiveSpeaker() const { return phase != Phase::Silent && phase != Phase::Leaving; }
    bool HasWords() const { return phase == Phase::Speaking && !current->Dialog.empty(); }
    void Advance();                                   // continues with the next dialog, if there is one
    bool IsSameSpeaker(const GuyDialog& next) const;  // whether the next dialog belongs to the last speaker
    void Begin();
    void Speak();
    void Drop(const Test& test);

    Stage& stage;
    Phase phase = Phase::Silent;
    bool isOpen = false;
    std::deque<GuyDialog> waiting;
    std::vector<GuyDialog> aside;
    std::optional<GuyDialog> current;  // the current dialog or, if nobody speaks, the last one
    std::string standing;              // the id of the speaker who is still present; empty if there is none
    bool hasWalked = false;            // whether the current speaker had to walk in
    double placedAt = -1000, waitsSince = 0, speaksSince = 0;
};

}  // namespace Gushmere::Client
