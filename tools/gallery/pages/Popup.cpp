/*
 * Fills the window template with a text, a name field and two buttons. One Stack arranges these
 * parts in the body, and a second one sets the buttons side by side.
 */
#include "engine/text/Label.hpp"
#include "engine/ui/Stack.hpp"
#include "engine/ui/TextField.hpp"
#include "tools/gallery/Widgets.hpp"

using namespace Engine;
using namespace Gallery;

GALLERY_PAGE(popup, "Popup  弹窗") {
    AddPanel(page, {{60, 40}, {1860, 970}});
    Node& popup = page.AddTemplate("widgets/modal_window");
    popup.Find<Label>("heading")->Text = "Your name  你的名字";
    // The body is used without a test, so the template must contain a node of that name.
    Node& body = *popup.Find("body");
    Stack& stack = body.Add<Stack>();
    stack.Along = Stack::Side::Middle;
    stack.Gap = 26;
    Label& text = body.AddChild().Add<Label>();
    text.GetNode().SetSize({760, 130});
    text.Text =
        "How shall the town know you? Names have 3 to 12 letters.<br>镇上的人该怎么称呼你？名字要有 3 到 12 个字。";
    text.Tint = Color::FromHex("#2f1b13");
    text.FontSize = 32;
    Node& field = body.AddTemplate("widgets/text_field");
    field.Require<TextField>().Text = "Annabel";
    Node& row = body.AddChild();
    // The row gets a size of its own, within which its stack centres the two buttons.
    row.SetSize({620, 90});
    Stack& buttons = row.Add<Stack>();
    buttons.Direction = Stack::Way::Right;
    buttons.Along = Stack::Side::Middle;
    buttons.Gap = 30;
    row.AddTemplate("widgets/button_red").Find<Label>("label")->Text = "Cancel 取消";
    row.AddTemplate("widgets/button_teal").Find<Label>("label")->Text = "OK 好的";
}
