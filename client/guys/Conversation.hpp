#pragma once
#include <deque>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "client/guys/GuyDialog.hpp"

namespace Gushmere::Client {

// Who speaks to the player, who waits for it, and what his presses do meanwhile: in town and on land alike. It knows no
// figure and no window. A stage shows what it says, and tells it when somebody has arrived or is gone.
//
//   conversation.Queue(dialog);  // he waits for a lull, comes, and speaks
//   conversation.Step();         // in each frame
//   conversation.Close();        // the player has answered
class Conversation {
public:
    enum class Phase {
        Silent,    // who spoke last may still stand there
        Coming,    // somebody is on his way, and all goes on
        Waiting,   // he has come, but the player is busy
        Speaking,  // or he only stands there, if he has no words
        Leaving
    };
    enum class Press {
        Works,    // it does what lies there
        Nudges,   // the same; on bare ground it shows how to end the words
        Answers,  // wherever it is, it ends the words
    };

    // What the player is at.
    struct Player {
        double Now = 0;
        bool IsOnLand = false;  // there he builds on while some speak, and who has pressed something soon does so again
        bool IsInMenu = false, IsPressing = false, IsMoving = false, HasTool = false;
        bool LetsTimeFly = false;  // so he has time for everybody, and whoever waited would wait for days
        bool IsAbsorbed = false;   // by what covers all else, or has to be heard first
    };

    class Stage {
    public:
        virtual ~Stage() = default;
        virtual Player LookAtPlayer() const = 0;
        virtual void Enter(const GuyDialog& next) = 0;  // then Arrive; nobody walks for some
        virtual void Begin(const GuyDialog& now) = 0;   // he has the player's attention
        virtual void ShowWords(const GuyDialog& now) = 0;
        virtual void ChangeWords(const GuyDialog& now) = 0;
        virtual void End() = 0;                                             // of both
        virtual void Leave(const GuyDialog& last, Engine::Vec2 place) = 0;  // then BeGone
        virtual void Clear() = 0;                                           // nobody stands there any more
    };
    explicit Conversation(Stage& stage) : stage(stage) {}

    using Test = std::function<bool(const GuyDialog&)>;

    // --- Who waits
    void Queue(GuyDialog dialog);  // not if the same waits already
    void Open();                   // from now on they are called
    void Pause() { isOpen = false; }
    bool Contains(const Test& test) const;
    bool HasWaiting() const { return !waiting.empty(); }
    void Remove(const Test& test);  // and closes the one that is open, if it matches
    void ChangeText(const Test& test, const std::string& text);
    // All that have words, the one that is open first, are kept until the player has time again. They aren't over.
    void SetAside();
    void Resume();
    // Who has been kept needn't say it any more: it counts as heard.
    void Skip(const Test& test);
    bool IsOver() const { return phase == Phase::Silent && waiting.empty() && aside.empty(); }

    // --- Who speaks
    Phase GetPhase() const { return phase; }
    const GuyDialog* GetSpeech() const { return HasWords() ? &*current : nullptr; }
    bool WasRead() const;                                        // what is said now: there was time for it
    const std::string& GetStanding() const { return standing; }  // by his id
    Press GetPress() const;
    void Close();
    void SendOff();  // whoever stayed leaves

    // --- What the stage and the player do
    void Arrive(bool hasWalked);
    void BeGone();
    void Step();
    // He has a tool in hand and is at it: it isn't taken from him, nor his next click for an OK.
    bool IsPlacing() const { return IsPlacing(stage.LookAtPlayer()); }

    static void Call(const GuyDialog& dialog, const GuyDialog::Callback& callback);

private:
    std::deque<GuyDialog>::iterator FindNext();
    bool IsBusy(const Player& player) const;
    bool StaysAway(const GuyDialog& next) const;
    bool IsPlacing(const Player& player) const;
    bool IsThere() const { return phase != Phase::Silent && phase != Phase::Leaving; }
    bool HasWords() const { return phase == Phase::Speaking && !current->Dialog.empty(); }
    void Advance();                            // to the next, if there is one
    bool GoesOn(const GuyDialog& next) const;  // whoever was the last to speak
    void Begin();
    void Speak();
    void Drop(const Test& test);

    Stage& stage;
    Phase phase = Phase::Silent;
    bool isOpen = false;
    std::deque<GuyDialog> waiting;
    std::vector<GuyDialog> aside;
    std::optional<GuyDialog> current;  // or the last
    std::string standing;
    bool hasWalked = false;    // he who stops the game stood elsewhere before
    bool isAnswering = false;  // by a press that lasts: the next one needn't wait for that
    double pressedAt = -1000, placedAt = -1000, waitsSince = 0, speaksSince = 0;
};

}  // namespace Gushmere::Client
