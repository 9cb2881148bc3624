#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <exception>
#include <filesystem>
#include <string_view>

#include "client/app/Game.hpp"
#include "client/foundation/running/Start.hpp"
#include "engine/app/App.hpp"
#include "engine/input/Hand.hpp"
#include "tools/gallery/Page.hpp"

using namespace Engine;

namespace {

int Run(std::string_view wanted, const std::filesystem::path& folder, const std::filesystem::path& script,
        const Gushmere::Client::StartOptions& start) {
    std::vector<Gallery::Page>& pages = Gallery::GetPages();
    std::sort(pages.begin(), pages.end(), [](const auto& a, const auto& b) { return a.Name < b.Name; });
    const auto first = std::find_if(pages.begin(), pages.end(), [&](const auto& page) { return page.Name == wanted; });
    if (!wanted.empty() && first == pages.end()) {
        std::fprintf(stderr, "There is no page \"%.*s\"\n", static_cast<int>(wanted.size()), wanted.data());
        return 1;
    }
    if (!folder.empty() || !script.empty()) ::setenv("SDL_VIDEODRIVER", "offscreen", 1);
    AppOptions options = Gushmere::Client::GameOptions();
    options.Title = "Gallery";
    options.FitsDisplay = folder.empty() && script.empty();
    options.UserFolder = std::filesystem::temp_directory_path() / "gallery";
    App app(options);
    Gushmere::Client::Begin(app, start);
    if (!folder.empty()) {
        Hand hand(app);
        for (const Gallery::Page& page : pages) {
            if (!wanted.empty() && page.Name != wanted) continue;
            Gallery::Show(app, page);
            hand.Step(3);
            hand.Save(folder / (page.Name + ".png"));
        }
        return 0;
    }
    size_t shown = first == pages.end() ? 0 : static_cast<size_t>(first - pages.begin());
    Gallery::Show(app, pages[shown]);
    if (!script.empty()) {
        Hand hand(app);
        hand.Step(2);
        hand.Play(script);
        return 0;
    }
    app.Audio.OpenDevice();
    while (app.IsRunning()) {
        app.Step(1 / 60.f);
        const int turn = static_cast<int>(app.Input.WentDown(Key::Right)) - app.Input.WentDown(Key::Left);
        if (turn == 0 || app.Pointers.IsTyping()) continue;
        shown = (shown + pages.size() + static_cast<size_t>(turn)) % pages.size();
        Gallery::Show(app, pages[shown]);
    }
    return 0;
}

}  // namespace

// gallery [PAGE] [--language english] [--save FOLDER | --script FILE]: arrow keys turn the pages; --save writes them as
// pictures; a script works the page as Hand::Play says.
int main(int count, char** arguments) {
    try {
        std::vector<std::string> words(arguments + 1, arguments + count);
        const auto start = Gushmere::Client::ReadStartOptions(words);
        std::string page;
        std::filesystem::path folder, script;
        for (size_t i = 0; i < words.size(); ++i) {
            if (words[i] == "--save" && i + 1 < words.size()) {
                folder = words[++i];
            } else if (words[i] == "--script" && i + 1 < words.size()) {
                script = words[++i];
            } else {
                page = words[i];
            }
        }
        return Run(page, folder, script, start);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
