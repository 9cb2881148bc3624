#pragma once
#include <vector>

#include "client/foundation/content/GuyMapping.hpp"
#include "client/foundation/speech/SpeechArrow.hpp"
#include "engine/render/Image.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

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
#define GUY_PANEL_FIELDS(F)                                                                         \
    F(Engine::Child<Engine::Node>, Root, {}) /* the window that grows with the text */              \
    F(Engine::Child<Engine::Label>, Name, {})                                                       \
    F(Engine::Child<Engine::Label>, Dialog, {})                                                     \
    F(Engine::Child<Engine::Image>, GuyImage, {})                                                   \
    F(Engine::Child<Engine::Image>, GuyBackground, {})                                              \
    F(Engine::Handle<Engine::Node>, goldFrameUp, {}) /* round who is the player's own */            \
    F(Engine::Handle<Engine::Node>, goldFrameDown, {})                                              \
    F(Engine::Child<Engine::Button>, OkButton, {})                                                  \
    F(Engine::Child<Engine::Button>, CancelButton, {})                                              \
    F(Engine::Handle<Engine::Touchable>, inputBlocker, {}) /* a touch beside the window is an OK */ \
    F(bool, ResizeWindowToFitText, true)                                                            \
    F(Engine::Handle<SkewedTextArrow>, textArrow, {})                                               \
    F(Anchors, speechAnchors, {})                                                                   \
    F(Engine::Color, arrowColor, {0.965f, 0.902f, 0.761f, 1})
    GUSHMERE_FIELDS(GUY_PANEL_FIELDS)
#undef GUY_PANEL_FIELDS

    // Who uses the panel listens to these and ends what listened before: StopListening, or a new event.
    using ClickEvent = Base::Event<GuyPanel, int>;
    ClickEvent OkButtonClicked, CancelButtonClicked;
    Engine::Handle<Engine::Node> guySpeechAnchor;  // where the speaker's words come from
    Engine::Handle<Engine::Node> scopedView;       // an inset that shows the speaker; while seen, the arrow goes there

    void SetGuy(const GuyMap& guy);
    void AddArrow(Engine::Node& anchor);
    void SetTextArrowPos();  // at once, not only in the next frame
    void UpdateSize();       // after the text or the buttons were changed
    void InputBlockerCliked();

    void Created() override;
    void Enabled() override;
    void Start() override;
    void LateUpdate() override { SetTextArrowPos(); }

private:
    double shownAt = 0;
    Engine::Vec2 initialSizeDelta;
};

// The same with the buttons of who takes the player to the land.
class JillPanel : public GuyPanel {
public:
#define JILL_PANEL_FIELDS(F)                                   \
    F(Engine::Child<Engine::Button>, balanceConfirmButton, {}) \
    F(Engine::Child<Engine::Button>, balanceCancelButton, {})  \
    F(Engine::Child<Engine::Button>, startButton, {})          \
    F(Engine::Handle<Engine::Button>, buyGameButton, {})       \
    F(Engine::Handle<Engine::Label>, priceText, {})
    GUSHMERE_DERIVED_FIELDS(GuyPanel, JILL_PANEL_FIELDS)
#undef JILL_PANEL_FIELDS
};

}  // namespace Gushmere::Client
