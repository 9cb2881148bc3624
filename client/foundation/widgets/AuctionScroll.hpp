#pragma once
#include <memory>

#include "engine/render/Image.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// A message on a scroll that rolls open and shut; while it is open, the scene's time stands still. Take it from
// widgets/auction_scroll, write `text` and Open() it.
class AuctionScroll : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, content),    // its height goes from 0 to openHeight
                     (Engine::Child<Engine::Image>, label),     // the picture on the tab
                     (Engine::Handle<Engine::Touchable>, tab),  // a press on it asks for LabelPressed
                     (const Engine::Sprite*, closeLabelImage),  // on the tab while open
                     (const Engine::Sprite*, helpLabelImage),   // and while closed
                     (Engine::Child<Engine::Label>, text), (float, openHeight, 300), (float, openTime, 0.5f),
                     (bool, pauseGameWhenOpen, true), (const Engine::Sound*, openSound),
                     (const Engine::Sound*, closeSound))

    // The tab was pressed; what happens then is up to the screen.
    Base::Event<AuctionScroll, int> labelOpenClicked, labelCloseClicked;

    bool isOpen() const { return GetHeight() > 0; }  // also while it moves
    void Open();
    void Close();
    void CloseInstant();
    void ToggleScroll() { isOpen() ? Close() : Open(); }
    void LabelPressed() { (isOpen() ? labelCloseClicked : labelOpenClicked).Raise(*this, 0); }

    void Created() override;
    void Update() override;

private:
    enum class Motion { None, Opening, Closing };
    float GetHeight() const { return content ? content->GetSize().Y : 0; }
    void SetHeight(float height);

    Motion motion = Motion::None;
    std::shared_ptr<const void> frozen;
};

}  // namespace Gushmere::Client
