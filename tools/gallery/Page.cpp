/*
 * Builds the shared frame of a page in a fixed order: canvas, tiled background, heading. The
 * canvas is returned so that the page can fill it.
 */
#include "tools/gallery/Page.hpp"

#include "engine/app/App.hpp"
#include "engine/render/Image.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/text/Label.hpp"

using namespace Engine;

Node& Gallery::AddBox(Node& page, const Rect& area) {
    Node& node = page.AddChild();
    // With anchors and pivot at zero, the rectangle needs no conversion: {{60, 980}, {1860, 1070}}
    // becomes position (60, 980) and size 1800 x 90.
    node.SetAnchors({0, 0}, {0, 0});
    node.SetPivot({0, 0});
    node.SetPosition(area.Min);
    node.SetSize(area.Size());
    return node;
}

Node& Gallery::OpenPage(Stage& stage, const std::string& title) {
    App& app = stage.App;
    Node& canvas = stage.OpenCanvas();
    // Reaches past the 1920 x 1080 canvas: 400 units at the left, bottom and top, 1040 at the
    // right.
    Image& table = AddBox(canvas, {{-400, -400}, {2960, 1480}}).Add<Image>();
    table.Picture = app.Resources.GetSprite("ui/table");
    table.Shape = Image::Form::Tiled;
    Label& heading = AddBox(canvas, {{60, 980}, {1860, 1070}}).Add<Label>();
    heading.Text = title;
    heading.Font = "heading";
    heading.FontSize = 60;
    heading.Align = TextSide::Left;
    heading.Tint = app.Resources.GetColor("cream");
    heading.Outline = 4;
    return canvas;
}
