#pragma once
#include <deque>
#include <functional>
#include <string>

#include "client/app/TimeManager.hpp"
#include "client/foundation/popups/GuyPanel.hpp"
#include "client/foundation/running/Scenes.hpp"
#include "client/guys/Conversation.hpp"
#include "client/guys/GuyAnimation.hpp"

namespace Gushmere::Client {

// Shows the people who speak to the player in a scene. Its Conversation decides who speaks when, and what clicks do
// meanwhile. The speakers walk on this component's node.
//
//   GuyDialog dialog("mayor", outside, here, this);
//   dialog.Dialog = Localization::GetString("narrative_welcome_bank_winner");
//   dialog.HasOkButton = true;
//   GuyManager::Of(GetScene()).QueueGuyDialog(std::move(dialog));
class GuyManager : public Engine::Component, private Conversation::Stage {
public:
    // guyPanel: the panel in which the current speaker speaks. secondaryPanel: a second one, which scenes needn't have
    GUSHMERE_MEMBERS((Engine::Handle<GuyPanel>, guyPanel), (Engine::Handle<GuyPanel>, secondaryPanel),
                     (float, movementSpeed, 11),  // in world units per second
                     (float, guyHeight, 9),       // the height of a figure, in world units
                     // startsAtOnce: if false, dialogs wait for StartDequeue.
                     (std::string, figure, "guys/guy"), (bool, startsAtOnce),
                     // keptAs: the name of the preference that stores a level's last explanations, so that a returning
                     // player can read them again
                     (std::string, keptAs),
                     (Engine::Handle<Engine::Touchable>, ground))  // in levels: the touchable ground behind all buttons

    using Test = Conversation::Test;

    struct Explanation {
        const GuyMap* Guy;
        std::string Text;
    };
    // Returns this scene's recent speeches that offered no choice, the oldest first.
    const std::deque<Explanation>& GetRecentExplanations() const { return explained; }

    // Throws if the scene has no GuyManager.
    static GuyManager& Of(Engine::Scene& scene) { return FindSingleton<GuyManager>(scene); }

    // Speakers who have arrived only begin to speak when this function returns true.
    std::function<bool()> MayInterrupt;

    // Adds a dialog, unless an equal one is already waiting. Throws if the speaker's id is unknown.
    void QueueGuyDialog(GuyDialog dialog);
    void StartDequeue() { talk.Open(); }
    void PauseDequeue() { talk.Pause(); }  // waiting dialogs don't begin until StartDequeue is called
    // Returns whether a matching dialog is waiting.
    bool ContainsDialog(const Test& test) const { return talk.Contains(test); }
    // Removes matching dialogs, including the current one.
    void RemoveQueuedDialog(const Test& test) { talk.Remove(test); }
    void PostponeSpeeches() { talk.SetAside(); }  // delays all speeches while another screen is open
    void ResumeSpeeches() { talk.Resume(); }
    void SkipSpeech(const Test& test) { talk.Skip(test); }  // removes a postponed dialog, as if the player had heard it
    void ChangeText(const Test& test, const std::string& text) { talk.ChangeText(test, text); }
    void CloseCurrentPanel() { talk.Close(); }
    void HandleClickOutside(const Engine::PointerEvent& event);  // handles a click beside the speech
    void EndExplanation();  // ends the explanation when the player wants to talk to somebody else
    void EmptyQueueAndClosePanel();
    void DismissSpeaker() { talk.DismissSpeaker(); }  // sends away a speaker who has stayed after the speech

    bool QueueActive() const { return talk.HasWaiting(); }
    bool IsSilent() const { return talk.IsOver(); }  // returns whether nobody is speaking, approaching or waiting
    bool IsOnStage(std::string_view guyID) const { return figureOnStage && figureOnStage->guyID == guyID; }
    const Engine::Node* GetGuyOnStage() const { return figureOnStage ? &figureOnStage->GetNode() : nullptr; }
    bool HasActivePanel() const { return talk.GetPhase() != Conversation::Phase::Silent; }
    bool IsPanelOpen() const { return talk.GetSpeech() != nullptr; }
    bool WasRead() const { return talk.WasRead(); }  // whether there was enough time to read the current text
    // Returns whether the game continues although the current speech would normally pause it. This happens while the
    // player waits for the result of something that they have started.
    bool IsGameContinued() const;
    bool IsFastForwarding() const;  // whether the player fast-forwards, by the button or its key
    bool BlocksBuying() const;
    bool IsPlayerPlacing() const { return talk.IsPlacing(); }

    void Created() override { RegisterSingleton(*this); }
    void Start() override;
    void LateUpdate() override;

private:
    Conversation::Player GetPlayerState() const override;
    void Enter(const GuyDialog& next) override;
    void Begin(const GuyDialog& now) override;
    void ShowWords(const GuyDialog& now) override;
    void ReplaceText(const GuyDialog& now) override;
    void End() override;
    void Leave(const GuyDialog& last, Engine::Vec2 place) override;
    void Clear() override;

    void Remember(Explanation explanation);
    void LoadExplanations();
    std::string GetLand() const;
    bool IsInLevel() const { return !keptAs.empty(); }
    void Answer(GuyDialog::Callback GuyDialog::*callback);
    void WatchTask(const GuyDialog& said);
    void WatchWork();
    void PlacePanel(const GuyDialog& said);
    Engine::PixelPoint ToPixels(Engine::Vec2 place) const;  // converts a position on the stage to pixels on the screen

    Conversation talk{*this};
    Engine::Handle<GuyPanel> primaryPanel;
    std::deque<Explanation> explained;
    Engine::Handle<GuyAnimation> figureOnStage;
    TimeManager::Pause pause;
    // When the player last bought something during the current speech, or held a tool after that.
    std::optional<double> workedAt;
    Engine::PixelPoint pointer;  // the pointer's position in the last frame
};

}  // namespace Gushmere::Client
