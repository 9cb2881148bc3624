#pragma once
#include <optional>
#include <vector>

#include "client/foundation/content/GuyMapping.hpp"
#include "client/foundation/popups/SpeechArrow.hpp"
#include "engine/audio/Audio.hpp"
#include "engine/render/Image.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// Blocks clicks beside a speech. If the speech asks the player to press an object, that object stays clickable. Once
// the player has pressed it, nothing is blocked any more. The veil's node also needs an Interruption.
class SpeechVeil : public Engine::Touchable {
public:
    void BlockClicksExcept(Engine::Node* asked);  // blocks clicks on everything except this node; null: no exception
    void Unblock() { isUnblocked = true; }
    bool StopsTouches() const;  // returns whether clicks are blocked; false just after a speech has appeared
    bool Contains(Engine::Vec2 point) const override;
    Engine::Rect GetHole() const override;
    void Update() override;

private:
    bool IsOnOpenNode(Engine::Vec2 pixel) const;
    Engine::Handle<Engine::Node> open;
    bool isUnblocked = false;
};

// The panel in which people speak, from widgets/guy_panel.
//
//   panel.SetGuy(guy);
//   panel.Dialog->Text = Localization::GetString("hi_annabel_1");
//   panel.GetNode().SetActive(true);
//   panel.UpdateSize();
//   panel.AddArrow(*figure.speechAnchor);
class GuyPanel : public Engine::Component {
public:
    using Anchors = std::vector<Engine::Handle<SpeechArrowAnchor>>;
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, Root),  // the window, whose size depends on the text
                     (Engine::Child<Engine::Label>, Name), (Engine::Child<Engine::Label>, Dialog),
                     (Engine::Child<Engine::Image>, GuyImage), (Engine::Child<Engine::Image>, GuyBackground),
                     (Engine::Handle<Engine::Node>, goldFrameUp),  // marks the player's own character
                     (Engine::Handle<Engine::Node>, goldFrameDown), (Engine::Child<Engine::Button>, OkButton),
                     (Engine::Child<Engine::Button>, CancelButton),
                     // A note that appears when the player clicks something else instead of following the instructions.
                     (Engine::Handle<Engine::Node>, remark),
                     (Engine::Handle<SpeechVeil>, inputBlocker),  // a click on the blocker counts as a click outside
                     (bool, ResizeWindowToFitText, true), (Engine::Handle<SkewedTextArrow>, textArrow),
                     (Anchors, speechAnchors), (Engine::Color, arrowColor, {0.965f, 0.902f, 0.761f, 1}))

    // Events of the panel's buttons. Before subscribing, remove the subscriptions of the panel's previous user: call
    // StopListening or assign a new event.
    using ClickEvent = Base::Event<GuyPanel, int>;
    ClickEvent OkButtonClicked, CancelButtonClicked;
    Engine::Handle<Engine::Node> guySpeechAnchor;  // the speaker's mouth
    // A round window that shows the speaker. While it is visible, the speech arrow points to it.
    Engine::Handle<Engine::Node> scopedView;

    bool IsOnLand = false;                 // whether the speech is shown in a level instead of the town
    Engine::Handle<Engine::Node> Subject;  // the object that the text explains; a click on it doesn't close the text
    const Engine::Sound* Voice = nullptr;  // played for each new text

    void SetGuy(const GuyMap& guy);
    void AddArrow(Engine::Node& anchor);
    void SetTextArrowPos();  // updates the arrow at once instead of in the next frame
    void UpdateSize();       // must be called after changing the text or the buttons
    // Must be called in each frame of a level. While the player works, for example while dragging a pipe, the panel
    // lets touches pass and fades under the pointer.
    void LetPlayerWork(bool isWorking);
    void HandleClickOutside(const Engine::PointerEvent& event);  // closes the panel, or shows its buttons
    // Presses OK, or No if there is a choice. Does nothing if there wasn't enough time to read the text.
    void ConfirmIfRead();
    void Nudge();  // animates the button that closes the panel, or the panel itself, to draw attention to it

    void Created() override;
    void Enabled() override;
    void Start() override;
    void LateUpdate() override;
    void Disabled() override { GetApp().Audio.Stop(std::exchange(voice, 0), 0.15f); }

protected:
    virtual Engine::Button& GetAnswer() const { return *OkButton; }  // the button that Return presses
    // Whether there is another answer than this button.
    virtual bool IsChoice() const { return CancelButton && CancelButton->GetNode().IsActive(); }

private:
    double GetReadingTime() const;
    void AnimateNudge();
    bool IsPointerOnSubject() const;
    void Speak();

    double shownAt = 0, spokeAt = -1000;
    std::optional<double> nudgedAt, remarkedAt;
    std::string spoken;
    Engine::VoiceId voice = 0;
    Engine::Vec2 initialSizeDelta;
};

// Returns the window of the speech that is open in a level, or null.
const Engine::Node* FindSpeechWindow(const Engine::Scene& level);
// Returns whether a speech in a level covers a part of this node.
bool IsUnderSpeech(const Engine::Node& node);

// A GuyPanel with additional buttons for travelling to the land.
class JillPanel : public GuyPanel {
public:
    GUSHMERE_DERIVED_MEMBERS(GuyPanel, (Engine::Child<Engine::Button>, balanceConfirmButton),
                             (Engine::Child<Engine::Button>, balanceCancelButton),
                             (Engine::Child<Engine::Button>, startButton),
                             (Engine::Handle<Engine::Button>, buyGameButton),
                             (Engine::Handle<Engine::Label>, priceText))

private:
    // Whether the driver asks if the player wants to repay a loan before leaving.
    bool OffersRepayment() const { return balanceCancelButton->GetNode().IsActive(); }
    Engine::Button& GetAnswer() const override { return OffersRepayment() ? *balanceCancelButton : *OkButton; }
    bool IsChoice() const override { return OffersRepayment() || GuyPanel::IsChoice(); }
};

}  // namespace Gushmere::Client
