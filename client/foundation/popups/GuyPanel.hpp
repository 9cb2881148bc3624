#pragma once
#include <functional>
#include <optional>
#include <vector>

#include "client/foundation/content/GuyMapping.hpp"
#include "client/foundation/popups/SpeechArrow.hpp"
#include "engine/audio/Audio.hpp"
#include "engine/input/Closing.hpp"
#include "engine/render/Image.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// Takes the touches beside a speech. What the speech asks for can be pressed through it, and from then on all else: the
// words stay until the player has done it. Whoever presses as the first words appear hasn't read them: he means what
// lies behind.
class SpeechVeil : public Engine::Touchable {
public:
    void Cover(Engine::Node* asked);  // all but this, if there is any
    void Lift() { isLifted = true; }
    bool StopsTouches() const { return !isLifted && closing.Stops(); }  // late ones, too
    bool Contains(Engine::Vec2 point) const override;
    Engine::Rect GetHole() const override;
    void Enabled() override;
    void Update() override;

private:
    bool IsAsked(Engine::Vec2 pixel) const;
    Engine::Handle<Engine::Node> open;
    Engine::Closing closing;
    bool isLifted = false;
};

// The window in which the people of the town speak, from widgets/guy_panel.
//
//   panel.SetGuy(guy);
//   panel.Dialog->Text = Localization::GetString("hi_annabel_1");
//   panel.GetNode().SetActive(true);
//   panel.UpdateSize();
//   panel.AddArrow(*figure.speechAnchor);
class GuyPanel : public Engine::Component {
public:
    using Anchors = std::vector<Engine::Handle<SpeechArrowAnchor>>;
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, Root),  // the window that grows with the text
                     (Engine::Child<Engine::Label>, Name), (Engine::Child<Engine::Label>, Dialog),
                     (Engine::Child<Engine::Image>, GuyImage), (Engine::Child<Engine::Image>, GuyBackground),
                     (Engine::Handle<Engine::Node>, goldFrameUp),  // round who is the player's own
                     (Engine::Handle<Engine::Node>, goldFrameDown), (Engine::Child<Engine::Button>, OkButton),
                     (Engine::Child<Engine::Button>, CancelButton),
                     (Engine::Handle<SpeechVeil>, inputBlocker),  // a touch beside the window is an OK
                     (bool, ResizeWindowToFitText, true), (Engine::Handle<SkewedTextArrow>, textArrow),
                     (Anchors, speechAnchors), (Engine::Color, arrowColor, {0.965f, 0.902f, 0.761f, 1}))

    // Users of the panel listen to these. First they end what listened before: StopListening, or a new event.
    using ClickEvent = Base::Event<GuyPanel, int>;
    ClickEvent OkButtonClicked, CancelButtonClicked;
    Engine::Handle<Engine::Node> guySpeechAnchor;  // where the speaker's words come from
    Engine::Handle<Engine::Node> scopedView;       // an inset that shows the speaker; while seen, the arrow goes there

    Engine::Handle<Engine::Node> Subject;  // what the words speak of: a touch on it is no OK
    const Engine::Sound* Voice = nullptr;  // heard with each new text
    std::function<bool()> TakesPress;      // what lies beside the words may have been meant

    void SetGuy(const GuyMap& guy);
    void AddArrow(Engine::Node& anchor);
    void SetTextArrowPos();  // at once, not only in the next frame
    void UpdateSize();       // after the text or the buttons were changed
    void InputBlockerClicked();
    void Nudge();  // the button moves: it shows what to press

    void Created() override;
    void Enabled() override;
    void Start() override;
    void Update() override;
    void LateUpdate() override;
    void Disabled() override;

private:
    double GetReadingTime() const;
    void Swing();
    void LetLateTouchesThrough();
    bool IsOnSubject() const;
    void Speak();

    Engine::Closing closing;
    double shownAt = 0, spokeAt = -1000;
    std::optional<double> nudgedAt;
    std::string spoken;
    Engine::VoiceId voice = 0;
    Engine::Vec2 initialSizeDelta;
};

// The same with the buttons of who takes the player to the land.
class JillPanel : public GuyPanel {
public:
    GUSHMERE_DERIVED_MEMBERS(GuyPanel, (Engine::Child<Engine::Button>, balanceConfirmButton),
                             (Engine::Child<Engine::Button>, balanceCancelButton),
                             (Engine::Child<Engine::Button>, startButton),
                             (Engine::Handle<Engine::Button>, buyGameButton),
                             (Engine::Handle<Engine::Label>, priceText))
};

}  // namespace Gushmere::Client
