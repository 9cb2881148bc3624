/*
 * Pictures every sound as a button, spread over numbered pages. ShowSounds fills one page with a
 * slice of the sound paths, and each SoundButton remembers the voice it started, which decides
 * both its colour and what the next click does.
 */
#include <string>
#include <vector>

#include "engine/app/App.hpp"
#include "engine/audio/Audio.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"
#include "tools/gallery/Widgets.hpp"

using namespace Engine;
using namespace Gallery;

namespace {

constexpr size_t Columns = 6, Rows = 13, PerPage = Columns * Rows;

// Plays a sound; a second click stops a loop.
class SoundButton : public Component {
public:
    const Sound* Heard = nullptr;
    void Created() override { Listen(GetNode().Require<Button>().Clicked, &SoundButton::Turn); }
    void Update() override {
        // Asked on every update, because a sound can also end by itself without a click.
        GetNode().Find<Label>("label")->Tint =
            GetApp().Resources.GetColor(GetApp().Audio.IsPlaying(voice) ? "red" : "ink");
    }
    // Keeps a loop from playing on after its button has gone.
    void Disabled() override { GetApp().Audio.Stop(voice, 0.3f); }

private:
    // Stops a loop that is playing; in all other cases it starts the sound, so a short sound can
    // be clicked again before it ends.
    void Turn() {
        Audio& audio = GetApp().Audio;
        if (Heard->Loops && audio.IsPlaying(voice)) {
            audio.Stop(voice, 0.3f);
        } else {
            voice = audio.Play(Heard);
        }
    }
    VoiceId voice = 0;
};

void ShowSounds(Node& page, size_t number) {
    Audio& audio = page.GetScene().GetApp().Audio;
    const std::vector<std::string> paths = audio.GetSoundPaths();
    for (size_t i = 0; i < PerPage && number * PerPage + i < paths.size(); ++i) {
        const std::string& path = paths[number * PerPage + i];
        // Fills columns from top to bottom: i = 14 is column 1, row 1, at x = 348 and y = 860.
        const Vec2 place{40 + 308 * static_cast<float>(i / Rows), 930 - 70 * static_cast<float>(i % Rows)};
        Node& node = AddWidget(page, "button_paper", place, path);
        node.SetSize({300, 64});
        Label& label = *node.Find<Label>("label");
        label.FontSize = 17;
        label.MinFontSize = 12;
        node.Add<SoundButton>([&](SoundButton& made) { made.Heard = audio.GetSound(path); });
    }
}

}  // namespace

// Shows all sounds on as many pages as necessary. No test compares them, because every new sound would change them.
PICTURES(sounds) {
    const size_t count = stage.App.Audio.GetSoundPaths().size();
    // Page numbers start at 0 here and at 1 in the title. With 78 places, 78 sounds take one page
    // and 79 take two.
    for (size_t page = 0; page * PerPage < count; ++page) {
        const std::string number = std::to_string(page + 1);
        ShowSounds(OpenPage(stage, "Sounds  声音 " + number), page);
        stage.Save(number);
        stage.Clear();
    }
}
