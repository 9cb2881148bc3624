#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <exception>
#include <filesystem>
#include <string_view>

#include "engine/app/App.hpp"
#include "engine/app/Folders.hpp"
#include "engine/input/Hand.hpp"
#include "engine/render/Image.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Canvas.hpp"
#include "tools/gallery/Page.hpp"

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

namespace {

void Show(App& app, const Gallery::Page& page) {
    for (Scene* scene : app.GetScenes()) {
        if (scene != &app.GetOverlay()) scene->Close();
    }
    Node& canvas = app.OpenEmptyScene(page.Name).GetRoot().AddChild(page.Name);
    canvas.Add<Canvas>();
    Image& table = Gallery::AddBox(canvas, {{-400, -400}, {2960, 1480}}).Add<Image>();
    table.Picture = app.Resources.GetSprite("ui/table");
    table.Shape = Image::Form::Tiled;
    Label& heading = Gallery::AddBox(canvas, {{60, 980}, {1860, 1070}}).Add<Label>();
    heading.Text = page.Heading;
    heading.Font = "heading";
    heading.FontSize = 60;
    heading.Align = TextSide::Left;
    heading.Tint = app.Resources.GetColor("cream");
    heading.Outline = 4;
    page.Fill(canvas);
}

int Run(std::string_view wanted, const std::filesystem::path& folder, const std::filesystem::path& script) {
    std::vector<Gallery::Page>& pages = Gallery::GetPages();
    std::sort(pages.begin(), pages.end(), [](const auto& a, const auto& b) { return a.Name < b.Name; });
    const auto first = std::find_if(pages.begin(), pages.end(), [&](const auto& page) { return page.Name == wanted; });
    if (!wanted.empty() && first == pages.end()) {
        std::fprintf(stderr, "There is no page \"%.*s\"\n", static_cast<int>(wanted.size()), wanted.data());
        return 1;
    }
    if (!folder.empty() || !script.empty()) ::setenv("SDL_VIDEODRIVER", "offscreen", 1);
    App app({.Title = "Gallery",
             .DataFolder = FindFolder("data", GUSHMERE_SOURCE_DIR "/data"),
             .BuiltFolder = FindFolder("built", GUSHMERE_BUILT_DIR),
             .UserFolder = std::filesystem::temp_directory_path() / "gallery"});
    if (!folder.empty()) {
        Hand hand(app);
        for (const Gallery::Page& page : pages) {
            if (!wanted.empty() && page.Name != wanted) continue;
            Show(app, page);
            hand.Step(3);
            hand.Save(folder / (page.Name + ".png"));
        }
        return 0;
    }
    size_t shown = first == pages.end() ? 0 : static_cast<size_t>(first - pages.begin());
    Show(app, pages[shown]);
    if (!script.empty()) {
        Hand hand(app);
        hand.Step(2);
        hand.Play(script);
        return 0;
    }
    while (app.IsRunning()) {
        app.Step(1 / 60.f);
        const int turn = static_cast<int>(app.Input.WentDown(Key::Right)) - app.Input.WentDown(Key::Left);
        if (turn == 0 || app.Pointers.IsTyping()) continue;
        shown = (shown + pages.size() + static_cast<size_t>(turn)) % pages.size();
        Show(app, pages[shown]);
    }
    return 0;
}

}  // namespace

// gallery [PAGE] [--save FOLDER | --script FILE]: arrow keys turn the pages; --save writes them as pictures; a script
// works the page as Hand::Play says.
int main(int count, char** words) {
    std::string_view page;
    std::filesystem::path folder, script;
    for (int i = 1; i < count; ++i) {
        if (std::string_view(words[i]) == "--save" && i + 1 < count) {
            folder = words[++i];
        } else if (std::string_view(words[i]) == "--script" && i + 1 < count) {
            script = words[++i];
        } else {
            page = words[i];
        }
    }
    try {
        return Run(page, folder, script);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
