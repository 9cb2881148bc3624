#include "engine/app/App.hpp"
#include "engine/render/Image.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/text/Label.hpp"
#include "tools/gallery/Widgets.hpp"

using namespace Engine;
using namespace Gallery;

GALLERY_PAGE(buttons, "Buttons  按钮") {
    AddPanel(page, {{60, 40}, {1860, 970}});
    Resources& resources = page.GetScene().GetApp().Resources;
    const char* const rows[][3] = {{"button", "Buy land", "购买土地"},
                                   {"button_teal", "Confirm", "确认"},
                                   {"button_red", "Sell everything", "全部卖掉"},
                                   {"button_paper", "Show prices", "显示价格"}};
    const char* const knobs[][2] = {
        {"round_button", "mark/left"}, {"round_button_teal", "mark/plus"}, {"round_button_red", "mark/upgrade"}};
    for (int state = 0; state < 4; ++state) {
        const float left = 135 + 425 * static_cast<float>(state);
        Label& name = AddBox(page, {{left + 6, 860}, {left + 400, 910}}).Add<Label>();
        name.Text = StateNames[state];
        name.Tint = resources.GetColor("ink");
        name.FontSize = 32;
        name.Align = TextSide::Left;
        float height = 805;
        for (const auto& [layout, english, chinese] : rows) {
            for (const char* text : {english, chinese}) {
                Pose(AddWidget(page, layout, {left, height}, text), state);
                height -= 86;
            }
        }
        float along = left;
        for (const auto& [layout, picture] : knobs) {
            Node& knob = AddWidget(page, layout, {along, 118});
            knob.Find<Image>("icon")->Picture = resources.GetSprite(picture);
            Pose(knob, state);
            along += 88;
        }
        Pose(AddWidget(page, "close_button", {along, 118}), state);
    }
}
