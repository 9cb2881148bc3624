#include <initializer_list>

#include "engine/app/App.hpp"
#include "engine/motion/ClipPlayer.hpp"
#include "engine/motion/Figure.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/text/Label.hpp"
#include "tools/gallery/Widgets.hpp"

using namespace Engine;
using namespace Gallery;

namespace {

struct Strip {
    const char *Figure, *Clips, *Clip;
    float Scale = 1;
    const char* With = nullptr;  // an optional second clip on another channel
    float Left = 0;              // shifts the clip to the left if it extends far to the right
};

// Shows each clip running on the left and as a series of frames beside it.
void ShowStrips(Node& page, std::initializer_list<Strip> strips, float height, int frames) {
    AddPanel(page, {{60, 30}, {1860, 970}});
    float foot = 940 - height;
    for (const Strip& strip : strips) {
        Label& name = AddBox(page, {{90, foot}, {290, foot + 40}}).Add<Label>();
        name.Text = strip.Clip;
        name.FontSize = 23;
        name.Align = TextSide::Left;
        name.Tint = page.GetScene().GetApp().Resources.GetColor("ink");
        const float step = 1400.f / static_cast<float>(frames);
        for (int i = -1; i < frames; ++i) {
            Node& node = page.AddChild();
            node.SetAnchors({0, 0}, {0, 0});
            node.SetPosition({(i < 0 ? 310 : 400 + step * (static_cast<float>(i) + 0.5f)) - strip.Left, foot + 12});
            node.SetScale(strip.Scale);
            if (i < 0) node.SetScale(strip.Scale * 1.1f);
            node.Add<Figure>([&](Figure& figure) { figure.Name = strip.Figure; });
            ClipPlayer& player = node.Add<ClipPlayer>([&](ClipPlayer& made) { made.Clips = strip.Clips; });
            for (const char* clip : {strip.Clip, strip.With}) {
                if (!clip) continue;
                player.Play(clip, i < 0 ? 1 : 0, 0);
                player.SetTime(
                    clip, player.GetLength(clip) * static_cast<float>(std::max(i, 0)) / static_cast<float>(frames));
            }
        }
        foot -= height;
    }
}

}  // namespace

GALLERY_PAGE(clips_people, "People  人物") {
    ShowStrips(page,
               {{"people/joshua", "person", "walk"},
                {"people/daisy", "person", "run"},
                {"people/hamish", "person", "talk", 1, "idle"},
                {"people/mayor", "person", "wave", 1, "idle"},
                {"people/rosita", "person", "point", 1, "idle"},
                {"people/otto", "person", "jump"}},
               148, 12);
}

GALLERY_PAGE(clips_dowser, "Dowser and mole  寻水人与鼹鼠") {
    ShowStrips(page,
               {{"people/dowser_searching", "dowser", "walk", 1.2f},
                {"people/dowser_searching", "dowser", "wait", 1.2f},
                {"people/dowser_searching", "dowser", "bend", 1.2f},
                {"people/dowser", "dowser", "wave", 1.2f},
                {"people/dowser", "dowser", "jump", 1.2f},
                {"world/mole", "mole", "dig", 1.3f}},
               142, 12);
}

GALLERY_PAGE(clips_wagon, "Wagons and rigs  马车与钻机") {
    ShowStrips(page,
               {{"world/wagon_short_blue", "wagon", "stand", 0.9f, nullptr, 40},
                {"world/wagon_short_blue", "wagon", "walk", 0.9f, nullptr, 40},
                {"world/wagon_long_red", "wagon", "trot", 0.8f, nullptr, 45},
                {"world/rig_deep", "rig", "pump", 0.7f}},
               176, 8);
}

GALLERY_PAGE(clips_animals, "Cat and bird  猫和鸟") {
    ShowStrips(page,
               {{"people/cat", "cat", "walk", 1.6f},
                {"people/cat", "cat", "run", 1.6f},
                {"people/cat", "cat", "sit", 1.6f},
                {"people/cat", "cat", "wash", 1.6f},
                {"people/cat", "cat", "jump", 1.6f},
                {"people/bird", "bird", "fly", 2},
                {"people/bird", "bird", "land", 2},
                {"people/bird", "bird", "peck", 2}},
               113, 12);
}

// Templates that contain their own animations. Each frame is a copy of the template, stopped at a different moment.
GALLERY_PAGE(clips_gestures, "Gestures  手势") {
    AddPanel(page, {{60, 30}, {1860, 970}});
    const auto film = [&](const char* layout, const char* clip, int frames, Vec2 place, float step, float scale) {
        Label& name = AddBox(page, {{place.X - 20, place.Y + 34}, {place.X + 260, place.Y + 64}}).Add<Label>();
        name.Text = clip;
        name.FontSize = 20;
        name.Align = TextSide::Left;
        name.Tint = page.GetScene().GetApp().Resources.GetColor("ink");
        for (int i = 0; i < frames; ++i) {
            Node& node = page.AddTemplate(layout);
            node.SetAnchors({0, 0}, {0, 0});
            node.SetPosition(place + Vec2{step * static_cast<float>(i), 0});
            node.SetScale(scale);
            ClipPlayer& player = node.Require<ClipPlayer>();
            player.Play(clip, i == 0 ? 1 : 0, 0);
            player.SetTime(clip, player.GetLength(clip) * static_cast<float>(i) / static_cast<float>(frames));
        }
    };
    const char* const gestures[][2] = {
        {"Tap", "DoubleTap"}, {"TapDragRelease", "TapDragUpRelease"}, {"SwipeSingleAxis", "Point"}};
    float height = 860;
    for (const auto& [left, right] : gestures) {
        film("widgets/finger_pointer", left, 7, {130, height}, 120, 0.6f);
        film("widgets/finger_pointer", right, 7, {1010, height}, 120, 0.6f);
        height -= 150;
    }
}
