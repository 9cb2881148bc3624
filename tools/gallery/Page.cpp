#include "tools/gallery/Page.hpp"

#include "engine/app/App.hpp"
#include "engine/render/Image.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Canvas.hpp"

using namespace Engine;

std::vector<Gallery::Page>& Gallery::GetPages() {
    static std::vector<Page> pages;
    return pages;
}

Node& Gallery::AddBox(Node& page, const Rect& area) {
    Node& node = page.AddChild();
    node.SetAnchors({0, 0}, {0, 0});
    node.SetPivot({0, 0});
    node.SetPosition(area.Min);
    node.SetSize(area.Size());
    return node;
}

void Gallery::Show(App& app, const Page& page) {
    for (Scene* scene : app.GetScenes()) {
        if (scene != &app.GetOverlay()) scene->Close();
    }
    Node& overlay = app.GetOverlay().GetRoot();
    for (size_t i = overlay.ChildCount(); i > 0; --i) overlay.GetChild(i - 1).Destroy();
    Node& canvas = app.OpenEmptyScene(page.Name).GetRoot().AddChild(page.Name);
    canvas.Add<Canvas>();
    Image& table = AddBox(canvas, {{-400, -400}, {2960, 1480}}).Add<Image>();
    table.Picture = app.Resources.GetSprite("ui/table");
    table.Shape = Image::Form::Tiled;
    Label& heading = AddBox(canvas, {{60, 980}, {1860, 1070}}).Add<Label>();
    heading.Text = page.Heading;
    heading.Font = "heading";
    heading.FontSize = 60;
    heading.Align = TextSide::Left;
    heading.Tint = app.Resources.GetColor("cream");
    heading.Outline = 4;
    page.Fill(canvas);
}
