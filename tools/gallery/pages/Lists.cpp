/*
 * Shows a long list and a wheel, whose rows are filled by callbacks that get a row and its index,
 * and a button with its tooltip already open.
 */
#include "engine/app/App.hpp"
#include "engine/render/Image.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/List.hpp"
#include "engine/ui/Toggle.hpp"
#include "engine/ui/Tooltip.hpp"
#include "engine/ui/Wheel.hpp"
#include "tools/gallery/Widgets.hpp"

using namespace Engine;
using namespace Gallery;

GALLERY_PAGE(lists, "Lists and wheels  列表与滚轮") {
    AddPanel(page, {{60, 40}, {860, 970}});
    Node& list = AddWidget(page, "list", {110, 505});
    list.SetSize({700, 830});
    list.Require<List>().Show(60, [](ListRow& row, size_t i) {
        row.Get<Label>("label").Text = "Parcel 地块 " + std::to_string(i + 1);
        // Set for every index, not just for 2, so that a row filled again for another index does
        // not keep the mark.
        row.Get<Toggle>(".").On = i == 2;
    });

    AddPanel(page, {{900, 560}, {1860, 970}});
    Wheel& wheel = AddWidget(page, "wheel", {980, 765}).Require<Wheel>();
    wheel.Show(12, [](ListRow& row, size_t i) { row.Get<Label>("label").Text = std::to_string(i); });
    wheel.JumpTo(4);
    Node& button = AddWidget(page, "button", {1340, 700}, "Scanner 扫描仪");
    Node& hint = button.AddTemplate("widgets/tooltip", "tip");
    hint.SetAnchors({0.5f, 1}, {0.5f, 1});
    hint.Find<Label>("label")->Text = "Finds what lies below the grass. 看清草地下面有什么。";
    // Shown at once, as nobody points at the button while the page is being pictured.
    button.Add<Tooltip>([&](Tooltip& tooltip) { tooltip.tip = hint; }).Show();
}
