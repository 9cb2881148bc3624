#include "engine/app/App.hpp"
#include "engine/render/Image.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/List.hpp"
#include "engine/ui/Toggle.hpp"
#include "engine/ui/Tooltip.hpp"
#include "engine/ui/Wheel.hpp"
#include "engine/ui/ZoomArea.hpp"
#include "tools/gallery/Widgets.hpp"

using namespace Engine;
using namespace Gallery;

namespace {

// Land to drag and to zoom, with a mark on it.
void AddMap(Node& page, const Rect& area) {
    Resources& resources = page.GetScene().GetApp().Resources;
    Node& frame = AddBox(page, area);
    Node& view = frame.AddChild();
    view.SetAnchors({0, 0}, {1, 1});
    view.SetSize({-28, -30});
    view.SetClips(true);
    Node& land = view.AddChild();
    land.SetSize(area.Size());
    land.Add<Image>().Picture = resources.GetSprite("area/valley");
    Node& mark = land.AddChild();
    mark.SetSize({60, 60});
    mark.SetPosition({60, 20});
    mark.Add<Image>().Picture = resources.GetSprite("hud/rig");
    view.Add<ZoomArea>([&](ZoomArea& map) { map.content = land; }).LookAt({60, 20}, 1.5f);
    Image& border = frame.AddChild().Add<Image>();
    border.GetNode().SetAnchors({0, 0}, {1, 1});
    border.Picture = resources.GetSprite("ui/portrait_frame");
    border.BlocksTouch = false;
}

}  // namespace

GALLERY_PAGE(lists, "Lists, wheels and maps  列表、滚轮与地图") {
    AddPanel(page, {{60, 40}, {860, 970}});
    Node& list = AddWidget(page, "list", {110, 505});
    list.SetSize({700, 830});
    list.Require<List>().Show(60, [](ListRow& row, size_t i) {
        row.Get<Label>("label").Text = "Parcel 地块 " + std::to_string(i + 1);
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
    button.Add<Tooltip>([&](Tooltip& tooltip) { tooltip.tip = hint; }).Show();

    AddMap(page, {{900, 40}, {1860, 545}});
}
