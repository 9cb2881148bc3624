/*
 * Shows the gallery's pictures one at a time, or lets a script operate one and then quits. Go runs
 * an exhibit, and the stage calls Look at its pictures; Look holds the exhibit there by stepping
 * the app itself until a key is pressed. To go back, Look leaves the exhibit by throwing
 * TurnedBack, and Go starts it again with `first` set to the picture before.
 */
#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <exception>
#include <filesystem>
#include <stdexcept>

#include "client/app/Game.hpp"
#include "client/foundation/start/Start.hpp"
#include "engine/app/App.hpp"
#include "engine/audio/Audio.hpp"
#include "engine/input/Input.hpp"
#include "engine/input/Pointers.hpp"
#include "engine/render/Renderer.hpp"
#include "tools/gallery/Stage.hpp"

using namespace Engine;

namespace {

// Runs an exhibit until it shows the selected picture, then waits until the user continues. Going back restarts the
// exhibit.
class Visit {
public:
    Visit(App& app, const std::string& only, std::filesystem::path script)
        : app(app),
          script(std::move(script)),
          hand(app, 0.1f),
          exhibits(Gallery::GetExhibits(only)),
          stage(
              app, hand, [this](const std::string&) { Look(); }, only) {}

    void Go() {
        for (size_t at = 0; app.IsRunning();) {
            passed = 0;
            app.Renderer.WaitsForCapture = true;
            try {
                Gallery::Show(stage, exhibits[at]);
                first = 0;
                at = (at + 1) % exhibits.size();
                // Back at 0 after a full round without a single stop: no picture matches, and the
                // loop would go on without showing anything.
                if (at == 0 && !hasSeen) throw std::runtime_error("There is no such picture");
            } catch (const TurnedBack&) {
                // From an exhibit's first picture this goes to the first picture of the exhibit
                // before. Adding the size keeps the unsigned `at` from wrapping: of 3 exhibits, 0
                // leads to 2.
                if (first == 0) at = (at + exhibits.size() - 1) % exhibits.size();
                first = std::max(first - 1, 0);
            }
        }
    }

private:
    // Not derived from std::exception, so a handler for errors on the way to Go doesn't catch it.
    struct TurnedBack {};

    void Look() {
        // With `first` at 2, the first two calls return at once and the third stops; `first` then
        // moves along with each further picture.
        if (passed++ < first) return;
        first = passed - 1;
        hasSeen = true;
        app.Renderer.WaitsForCapture = false;
        if (!script.empty()) {
            Hand(app).Play(script);
            app.Quit();
        }
        while (app.IsRunning()) {
            app.Step(1 / 60.f);
            if (app.Pointers.IsTyping()) continue;
            if (app.Input.WentDown(Key::Left)) throw TurnedBack();
            if (app.Input.WentDown(Key::Right)) break;
        }
        // Also leaves the exhibit when the app has quit, as after a script; Go's loop then ends.
        if (!app.IsRunning()) throw TurnedBack();
        app.Renderer.WaitsForCapture = true;
    }

    App& app;
    std::filesystem::path script;
    Hand hand;
    std::vector<Gallery::Exhibit> exhibits;
    Gallery::Stage stage;
    int first = 0, passed = 0;  // the index of the picture to stop at, and the number of pictures passed so far
    bool hasSeen = false;
};

}  // namespace

// gallery [PART-OF-A-NAME] [--language english] [--script FILE]: the arrow keys show the next and the previous picture.
// A script operates the first picture, in the format of Hand::Play.
int main(int count, char** arguments) {
    try {
        std::vector<std::string> words(arguments + 1, arguments + count);
        const auto start = Gushmere::Client::ReadStartOptions(words);
        std::string only;
        std::filesystem::path script;
        for (size_t i = 0; i < words.size(); ++i) {
            if (words[i] == "--script" && i + 1 < words.size()) {
                script = words[++i];
            } else {
                only = words[i];
            }
        }
        // SDL reads this when its video part starts, so it is set before the App exists.
        if (!script.empty()) ::setenv("SDL_VIDEODRIVER", "offscreen", 1);
        AppOptions options = Gushmere::Client::GameOptions();
        options.Title = "Gallery";
        options.FitsDisplay = script.empty();
        options.UserFolder = std::filesystem::temp_directory_path() / "gallery";
        App app(options);
        Gushmere::Client::Begin(app, start);
        if (script.empty()) app.Audio.OpenDevice();
        Visit(app, only, script).Go();
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
