#include "engine/app/App.hpp"
#include "engine/input/Pointers.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/DropDown.hpp"
#include "engine/ui/Slider.hpp"
#include "engine/ui/Stack.hpp"
#include "engine/ui/TextField.hpp"
#include "engine/ui/Toggle.hpp"
#include "tools/gallery/Widgets.hpp"

using namespace Engine;
using namespace Gallery;

namespace {

// Shows states that only a click can cause: an open list, and a text field with its caret.
class Touched : public Component {
public:
    Handle<DropDown> Menu;
    Handle<TextField> Field;
    void Start() override {
        Menu->Open();
        GetApp().Pointers.Select(Field.Get());
    }
};

}  // namespace

GALLERY_PAGE(choices, "Choices and fields  选项与输入") {
    Node& tabs = AddBox(page, {{110, 876}, {1100, 944}});
    tabs.Add<ToggleGroup>();
    tabs.Add<Stack>().Direction = Stack::Way::Right;
    for (const char* name : {"Stocks 股票", "Graphs 图表", "Tools 工具"}) {
        tabs.AddTemplate("widgets/tab").Find<Label>("label")->Text = name;
    }
    tabs.GetChild(1).Require<Toggle>().On = true;
    Pose(AddWidget(page, "tab", {770, 910}, "Locked 锁定"), 3);
    AddPanel(page, {{60, 40}, {1860, 890}});
    tabs.SetIndex(page.ChildCount());  // draws the tabs in front of the panel's edge

    const char* const kinds[][2] = {
        {"check", "Show tips 提示"}, {"radio", "Sell gas 出售天然气"}, {"switch", "Music 音乐"}};
    for (int state = 0; state < 4; ++state) {
        const float left = 135 + 425 * static_cast<float>(state);
        float height = 800;
        for (const auto& [layout, text] : kinds) {
            for (const bool on : {false, true}) {
                Node& choice = AddWidget(page, layout, {left, height}, text);
                choice.Require<Toggle>().On = on;
                Pose(choice, state);
                height -= 60;
            }
        }
        Node& slider = AddWidget(page, "slider", {left, height - 10});
        slider.SetSize({360, 44});
        slider.Require<Slider>().Value = 0.25f + 0.2f * static_cast<float>(state);
        if (state != 2) Pose(slider, state);
        Node& field = AddWidget(page, "text_field", {left, height - 90});
        field.SetSize({360, 64});
        field.Find<Label>("placeholder")->Text = "Your name 名字";
        if (state > 1) field.Require<TextField>().Text = "Annabel 安娜";
        if (state != 2) Pose(field, state);
        Node& menu = AddWidget(page, "drop_down", {left, height - 172});
        DropDown& choice = menu.Require<DropDown>();
        choice.Options = {"Easy 简单", "Normal 普通", "Hard 困难"};
        choice.Value = state % 3;
        if (state != 2) Pose(menu, state);
        if (state != 2) continue;
        Touched& touched = page.Add<Touched>();
        touched.Menu = choice;
        touched.Field = field.Require<TextField>();
    }
}
