/*
 * Shows the same column of text samples twice, in English and in Chinese, to compare fonts, sizes,
 * markup, gradients, outlines and shrinking. AddColumn takes its texts from a Words value and
 * places them with AddText, which returns the Label so that single samples can change its
 * defaults.
 */
#include "base/Format.hpp"
#include "engine/app/App.hpp"
#include "engine/render/Image.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/text/Label.hpp"
#include "tools/gallery/Page.hpp"

using namespace Engine;
using Gallery::AddBox;

namespace {

const Color Ink = Color::FromHex("#3b2114");

Label& AddText(Node& page, const Rect& area, const std::string& text, float size, const char* font = "regular") {
    Label& label = AddBox(page, area).Add<Label>();
    label.Text = text;
    label.FontSize = size;
    label.Font = font;
    label.Tint = Ink;
    label.Align = TextSide::Left;
    return label;
}

void AddPanel(Node& page, const Rect& area, const char* sprite) {
    AddBox(page, area).Add<Image>().Picture = page.GetScene().GetApp().Resources.GetSprite(sprite);
}

// Filled by position, so English and Chinese must list their texts in exactly this order.
struct Words {
    const char *Heading, *Rules, *Price, *Prose, *Rich, *Name, *Button, *Long;
};

// In the rich text, the tiny line height before the line break puts 16:9 on the same line as
// 640x360, one at the right and one at the left.
const Words English{
    "The Land Auction",
    "Regular: rent land, find oil, sell it dear. 0123456789",
    "Readable: rent land, find oil, sell it dear. 0123456789",
    "“Mark my words,” said the mayor, “there’s oil under that meadow.” Whoever bids $12'500 tonight may drill at "
    "sunrise — "
    "if the moles haven’t been there first…",
    "<color=#a8321f>Red</color> figures, a <size=140%>large</size> one, <s>$900</s> <color=#2f6b3a>$750</color>, and a "
    "<link=map><color=#1f5c8a>map</color></link><br><align=left>640x360<line-height=0.001>\n<align=right>16:9",
    " has left the table.",
    "Buy a pipe",
    "This heading shrinks to fit",
};
const Words Chinese{
    "土地拍卖会",
    "正文：租地、找油、高价卖出。0123456789",
    "易读：租地、找油、高价卖出。0123456789",
    "“记住我的话，”镇长说，“那片草地下面有石油。”今晚谁出价 $12'500，谁就能在日出时开钻——只要鼹鼠没有先到……",
    "<color=#a8321f>红色</color>的数字、<size=140%>大号</size>字、<s>$900</s> <color=#2f6b3a>$750</color>，还有一张"
    "<link=map><color=#1f5c8a>地图</color></link><br><align=left>640x360<line-height=0.001>\n<align=right>16:9",
    "离开了牌桌。",
    "购买管道",
    "这个标题会缩小到放得下",
};

void AddColumn(Node& page, float x, const Words& words) {
    // Turns places within the column into places on the page. A column is 870 wide, so starts at
    // 60 and 990 leave a gap of 60.
    const auto area = [&](float left, float bottom, float width, float height) {
        return Rect::At({x + left, bottom}, {width, height});
    };
    AddPanel(page, area(0, 40, 870, 930), "ui/paper");
    Label& heading = AddText(page, area(50, 850, 770, 100), words.Heading, 76, "heading");
    heading.Tint = {};  // the gradient is multiplied by the tint, so it must be white
    heading.Gradient = {Color::FromHex("#ffe9a0"), Color::FromHex("#e08a1e")};
    heading.Outline = 4;
    heading.Shadow = {0, -5};
    AddText(page, area(50, 790, 770, 50), words.Rules, 30);
    AddText(page, area(50, 745, 770, 50), words.Price, 26, "readable");
    AddText(page, area(50, 590, 770, 150), words.Prose, 28);
    AddText(page, area(50, 470, 770, 120), words.Rich, 30);
    // PlainText keeps the <b> and the & in the name from being read as markup. The rest is joined
    // on directly, which is why the English text begins with a space and the Chinese one does not.
    AddText(page, area(50, 425, 770, 40), PlainText("<b>R0ck & Röll</b> 小明") + words.Name, 26);

    AddPanel(page, area(50, 320, 240, 90), "ui/button_teal_normal");
    Label& button = AddText(page, area(60, 326, 220, 80), words.Button, 34);
    button.Align = TextSide::Centre;
    button.Tint = Color::FromHex("#fff3d0");
    button.Outline = 2.5f;
    AddPanel(page, area(310, 320, 510, 90), "ui/ribbon");
    Label& ribbon = AddText(page, area(370, 335, 390, 60), words.Long, 48, "heading");
    // The heading starts at size 48 and shrinks until it fits the width of 390. Without wrapping
    // it has to do so on a single line.
    ribbon.AutoSize = true;
    ribbon.Wraps = false;
    ribbon.Align = TextSide::Centre;
    ribbon.Tint = Color::FromHex("#fff3d0");

    float left = 50;
    for (const float size : {14.f, 18.f, 22.f, 28.f, 32.f, 40.f}) {
        // The boxes grow with the letters: size 14 gets 71.8 and size 40 gets 194. All six
        // together take 759.8, just within the 770 that the other texts use.
        const float width = size * 4.7f + 6;
        AddText(page, area(left, 240, width, 70), words.Button, size).Wraps = false;
        left += width;
    }
    const char* corners[] = {"#c8321e", "#e0a21e", "#1f5c8a", "#2f6b3a"};
    Label& rainbow = AddText(page, area(50, 150, 400, 90), words.Button, 72, "heading");
    // White again, so that the four corner colours appear unchanged.
    rainbow.Tint = {};
    for (const char* corner : corners) rainbow.Gradient.push_back(Color::FromHex(corner));
    Label& turned = AddText(page, area(560, 150, 260, 70), words.Button, 40);
    turned.GetNode().SetAngle(8);
    turned.Outline = 2;
    turned.Tint = Color::FromHex("#ffd766");
    AddText(page, area(50, 80, 770, 60),
            "¥" + Base::FormatNumber(1234567) + "   " + Base::FormatNumber(0.5, {.Decimals = 2}) + "   " +
                Base::FormatSpan(3907) + "   2024/3/15",
            32);
}

}  // namespace

GALLERY_PAGE(text, "Text  文字") {
    AddColumn(page, 60, English);
    AddColumn(page, 990, Chinese);
}
