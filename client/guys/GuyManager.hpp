#pragma once
#include <deque>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "client/app/TimeManager.hpp"
#include "client/foundation/popups/GuyPanel.hpp"
#include "client/guys/GuyAnimation.hpp"
#include "client/guys/GuyDialog.hpp"

namespace Gushmere::Client {

// Who speaks to the player in a scene, one after the other. Its node is the stage that they walk on.
//
//   GuyDialog dialog("mayor", outside, here, this);
//   dialog.Dialog = Localization::GetString("narrative_welcome_bank_winner");
//   dialog.HasOkButton = true;
//   GuyManager::Of(GetScene()).QueueGuyDialog(std::move(dialog));
class GuyManager : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Handle<GuyPanel>, guyPanel), (float, movementSpeed, 11),  // world units a second
                     (float, guyHeight, 9),                                             // of a figure, in world units
                     (std::string, figure, "guys/guy"), (bool, startsAtOnce),  // else dialogs wait for StartDequeue
                     (std::string, keptAs),  // in a level: the preference by which who comes back to it knows the last
                     (Engine::Handle<Engine::Touchable>, ground))  // there: what lies behind all that can be pressed

    using Test = std::function<bool(const GuyDialog&)>;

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
    void StartDequeue();
    void PauseDequeue() { hasStarted = false; }   // what waits is told after the next StartDequeue
    bool ContainsDialog(const Test& test) const;  // among those that wait
    void RemoveQueuedDialog(const Test& test);    // and closes the one that is open, if it matches
    // All that have words, the one that is open first. They aren't over: who takes them may queue them again.
    std::vector<GuyDialog> TakeSpeeches();
    void ChangeText(const Test& test, const std::string& text);
    void CloseCurrentPanel() { OnCloseDialog(); }
    void EndExplanation();  // the player wants to hear somebody else
    void EmptyQueueAndClosePanel();
    void SendOff();  // whoever stayed leaves

    bool QueueActive() const { return !dialogQueue.empty(); }
    bool IsOnStage(std::string_view guyID) const { return activeGuy && activeGuy->guyID == guyID; }
    const Engine::Node* GetGuyOnStage() const { return activeGuy ? &activeGuy->GetNode() : nullptr; }
    bool HasActivePanel() const { return isPresenting; }
    bool IsPanelOpen() const { return guyPanel && guyPanel->GetNode().IsActive(); }
    bool BlocksBuying() const;

    // He has a tool in hand and is at it: it isn't taken from him, nor his next click for an OK.
    bool IsPlayerPlacing() const;

    void Created() override;
    void Start() override;
    void LateUpdate() override;

private:
    static void Call(const GuyDialog& dialog, const GuyDialog::Callback& callback);
    void Drop(const Test& test);
    void DropOutdated();
    void DequeueDialog();
    void Advance();  // to the next dialog, if there is one
    void ActivatePanel();
    void Remember(Explanation explanation);
    void Recall();
    std::string GetLand() const;
    bool IsPlayerBusy() const;
    bool IsPlayerPressing() const;
    bool IsInLevel() const { return !keptAs.empty(); }
    void OnCloseDialog();
    void OnPreviousGuyGone();
    void WatchHand();
    void WatchTask();
    void PressBeside(const Engine::PointerEvent& event);
    bool LetsWork() const { return ground && activeDialog->LetsWork; }
    void PlacePanel();
    Engine::PixelPoint ToPixels(Engine::Vec2 place) const;  // of the stage
    GuyAnimation& GetFigure();

    std::deque<GuyDialog> dialogQueue;  // the first is next
    std::optional<GuyDialog> activeDialog;
    std::deque<Explanation> explained;
    bool isPresenting = false, isLeaving = false, hasStarted = false;
    bool hasCome = false;    // he who stops the game stood elsewhere before
    bool isWaiting = false;  // he has arrived, but the player is busy
    Engine::Handle<GuyAnimation> activeGuy;
    TimeManager::Pause pause;
    Engine::PixelPoint pointer;
    double placedAt = -1000;  // when he last did something with a tool in hand
    double pressedAt = -1000, waitsSince = 0;
};

}  // namespace Gushmere::Client
