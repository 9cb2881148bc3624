/*
 * Shows scrolls, the leave menu, price tooltips and the request indicator together on one page.
 * Each is put by hand into a state that otherwise takes time or a running game, mostly by setting
 * its fields before the call that shows it.
 */
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/widgets/AuctionScroll.hpp"
#include "client/foundation/widgets/MultiplayerLeaveMenu.hpp"
#include "client/foundation/widgets/UITooltip.hpp"
#include "client/online/RequestIndicator.hpp"
#include "tools/gallery/Widgets.hpp"

using namespace Gushmere::Client;

namespace {

// Opens the scroll without its animation.
void Show(AuctionScroll& scroll, Engine::Vec2 place, bool isOpen) {
    // Moves the anchors to the page's lower left corner, so that `place` is in page units whatever
    // the template uses.
    scroll.GetNode().SetAnchors({0, 0}, {0, 0});
    scroll.GetNode().SetPosition(place);
    scroll.text->Text = Localization::GetString("gallery_scroll");
    // This and the open time must be set before Open. Pausing is turned off because the page still
    // has to step before its picture is taken.
    scroll.pauseGameWhenOpen = false;
    scroll.openTime = 0;
    if (isOpen) scroll.Open();
}

}  // namespace

GALLERY_PAGE(messages, "Messages  消息") {
    Show(page.AddTemplate<AuctionScroll>("widgets/auction_scroll"), {500, 950}, true);
    Show(page.AddTemplate<AuctionScroll>("widgets/auction_scroll"), {1420, 950}, false);

    auto& menu = page.AddTemplate<MultiplayerLeaveMenu>("widgets/leave_menu");
    menu.GetNode().SetPosition({-460, -260});
    // Set before TimedLeaveLock, so that the lock starts with this short time.
    menu.buttonLockTimer = 0.08f;
    menu.TimedLeaveLock();

    // Gives the page's scene the text colours of a level, before the tooltips are added.
    page.GetScene().Members.Add<LevelTextColors>(
        LevelTextColors{Engine::Color::FromHex("#2f1b13"), Engine::Colors::White, Engine::Color::FromHex("#f0563c")});
    for (int i = 0; i < 3; ++i) {
        // Boxes 270 wide at steps of 290 leave gaps of 20: they start at 1000, 1290 and 1580.
        Engine::Node& ground = Gallery::AddBox(
            page, {{1000.f + 290 * static_cast<float>(i), 520}, {1270.f + 290 * static_cast<float>(i), 640}});
        ground.Add<Engine::Image>().Tint = Engine::Color::FromHex(i == 2 ? "#e8eef2" : "#7fa9b0");
        auto& tip = ground.AddTemplate<UITooltip>("widgets/price_tooltip");
        tip.PriceText->Text = "¥1'250";
        tip.TooltipActionText->Text = "R";
        // The three tips differ in two flags: the first ignores the snow colours and is
        // affordable, the second ignores them and isn't, and the third uses them on the pale
        // ground and is affordable.
        tip.IgnoreSnowColors = i < 2;
        tip.CanAfford = i != 1;
        tip.Show();
    }

    // Shows the indicator as it looks after several seconds.
    auto& indicator = page.AddTemplate<RequestIndicator>("widgets/request_indicator");
    // With the component turned off, its parts are switched on by hand below and stay that way.
    indicator.SetEnabled(false);
    indicator.animation->SetActive(true);
    indicator.requestNotification->GetNode().SetActive(true);
    // Joins two translated lines, the second with its place for `retries` filled with 1.
    indicator.requestNotification->Text = Localization::GetString("webrequest_waiting") + "...<br>" +
                                          Localization::GetString("webrequest_waiting_retries", {"retries", "1"});
}
