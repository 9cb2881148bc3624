#pragma once
#include <deque>
#include <functional>
#include <string>

#include "client/app/TimeManager.hpp"
#include "client/foundation/popups/GuyPanel.hpp"
#include "client/guys/Conversation.hpp"
#include "client/guys/GuyAnimation.hpp"

namespace Gushmere::Client {

// The people who speak to the player in a scene, one after the other: who, when and what a press does meanwhile is for
// their Conversation to say. Its node is the stage that they walk on.
//
//   GuyDialog dialog("mayor", outside, here, this);
//   dialog.Dialog = Localization::GetString("narrative_welcome_bank_winner");
//   dialog.HasOkButton = true;
//   GuyManager::Of(GetScene()).QueueGuyDialog(std::move(dialog));
class GuyManager : public Engine::Component, private Conversation::Stage {
public:
    GUSHMERE_MEMBERS((Engine::Handle<GuyPanel>, guyPanel), (float, movementSpeed, 11),  // world units a second
                     (float, guyHeight, 9),                                             // of a figure, in world units
                     (std::string, figure, "guys/guy"), (bool, startsAtOnce),  // else dialogs wait for StartDequeue
                     (std::string, keptAs),  // in a level: the preference by which who comes back to it knows the last
                     (Engine::Handle<Engine::Touchable>, ground))  // there: what lies behind all that can be pressed

    using Test = Conversation::Test;

    struct Explanation {
        const GuyMap* Guy;
        std::string Text;
    };
    // The latest in this scene that asked nothing, the first one first.
    const std::deque<Explanation>& GetExplained() const { return explained; }

    static GuyManager& Of(Engine::Scene& scene);  // throws if the scene has none

    // While it says no, whoever has come waits beside the player with his words.
    std::function<bool()> MayInterrupt;

    // What waits already isn't queued again. Throws if nobody has this id.
    void QueueGuyDialog(GuyDialog dialog);
    void StartDequeue() { talk.Open(); }
    void PauseDequeue() { talk.Pause(); }  // what waits is told after the next StartDequeue
    bool ContainsDialog(const Test& test) const { return talk.Contains(test); }  // among those that wait
    void RemoveQueuedDialog(const Test& test) { talk.Remove(test); }  // and closes the one that is open, if it matches
    void SetSpeechesAside() { talk.SetAside(); }                      // while the player is elsewhere
    void ResumeSpeeches() { talk.Resume(); }
    void SkipSpeech(const Test& test) { talk.Skip(test); }  // that was set aside: it counts as heard
    void ChangeText(const Test& test, const std::string& text) { talk.ChangeText(test, text); }
    void CloseCurrentPanel() { talk.Close(); }
    void EndExplanation();  // the player wants to hear somebody else
    void EmptyQueueAndClosePanel();
    void SendOff() { talk.SendOff(); }  // whoever stayed leaves

    bool QueueActive() const { return talk.HasWaiting(); }
    bool IsSilent() const { return talk.IsOver(); }  // nobody speaks, comes or waits
    bool IsOnStage(std::string_view guyID) const { return figureOnStage && figureOnStage->guyID == guyID; }
    const Engine::Node* GetGuyOnStage() const { return figureOnStage ? &figureOnStage->GetNode() : nullptr; }
    bool HasActivePanel() const { return talk.GetPhase() != Conversation::Phase::Silent; }
    bool IsPanelOpen() const { return talk.GetSpeech() != nullptr; }
    bool WasRead() const { return talk.WasRead(); }  // what the panel says
    bool BlocksBuying() const;
    bool IsPlayerPlacing() const { return talk.IsPlacing(); }

    void Created() override;
    void Start() override;
    void LateUpdate() override;

private:
    Conversation::Player LookAtPlayer() const override;
    void Enter(const GuyDialog& next) override;
    void Begin(const GuyDialog& now) override;
    void ShowWords(const GuyDialog& now) override;
    void ChangeWords(const GuyDialog& now) override;
    void End() override;
    void Leave(const GuyDialog& last, Engine::Vec2 place) override;
    void Clear() override;

    void Remember(Explanation explanation);
    void Recall();
    std::string GetLand() const;
    bool IsInLevel() const { return !keptAs.empty(); }
    void Answer(GuyDialog::Callback GuyDialog::*callback);
    void WatchTask(const GuyDialog& said);
    void PressBeside(const Engine::PointerEvent& event);
    void PlacePanel(const GuyDialog& said);
    Engine::PixelPoint ToPixels(Engine::Vec2 place) const;  // of the stage

    Conversation talk{*this};
    std::deque<Explanation> explained;
    Engine::Handle<GuyAnimation> figureOnStage;
    TimeManager::Pause pause;
    Engine::PixelPoint pointer;  // in the last frame
};

}  // namespace Gushmere::Client
