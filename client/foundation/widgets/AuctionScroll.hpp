#pragma once
#include <memory>

#include "engine/render/Image.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// A message on a scroll that opens and closes with an animation. The scene's time stands still while it is open. Use
// the template widgets/auction_scroll, set `text` and call Open().
class AuctionScroll : public Engine::Component {
public:
    // The scroll's content, whose height changes from 0 to openHeight.
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, content),
                     (Engine::Child<Engine::Image>, label),     // the picture on the tab
                     (Engine::Handle<Engine::Touchable>, tab),  // the button that raises the events below
                     (const Engine::Sprite*, closeLabelImage),  // shown on the tab while the scroll is open
                     (const Engine::Sprite*, helpLabelImage),   // shown on the tab while the scroll is closed
                     (Engine::Child<Engine::Label>, text), (float, openHeight, 300), (float, openTime, 0.5f),
                     (bool, pauseGameWhenOpen, true), (const Engine::Sound*, openSound),
                     (const Engine::Sound*, closeSound))

    // Raised when the player presses the tab: labelOpenClicked if the scroll is closed, labelCloseClicked if it is
    // open. The screen must open or close the scroll itself.
    Base::Event<AuctionScroll, int> labelOpenClicked, labelCloseClicked;

    bool isOpen() const { return GetHeight() > 0; }  // also true during the animation
    void Open();
    void Close();
    void CloseInstant();
    void ToggleScroll() { isOpen() ? Close() : Open(); }  // for other editions
    void LabelPressed() { (isOpen() ? labelCloseClicked : labelOpenClicked).Raise(*this, 0); }

    void Created() override;
    void Update() override;

private:
    enum class Motion { None, Opening, Closing };
    float GetHeight() const { return content ? content->GetSize().Y : 0; }
    void SetHeight(float height) { content->SetSize({content->GetSize().X, height}); }

    Motion motion = Motion::None;
    std::shared_ptr<const void> frozen;
};

}  // namespace Gushmere::Client
