#include <deque>

#include "client/tutorials/TutorialReplayWindow.hpp"
#include "engine/app/App.hpp"
#include "engine/text/Label.hpp"
#include "tools/gallery/Stage.hpp"

using namespace Gushmere::Client;

// Shows each clip as nine frames, from beginning to end.
PICTURES(clip) {
    constexpr int Columns = 3, Frames = 9;
    constexpr float Width = 608, Height = 342, Gap = 14;
    for (const TutorialReplayData& clip : ClipList::Get()) {
        if (!stage.IsWanted(clip.ReplayData)) continue;
        stage.Clear();
        Engine::Node& canvas = stage.OpenCanvas();
        std::deque<TutorialReplayData> moments;
        for (int i = 0; i < Frames; ++i) {
            TutorialReplayData& moment = moments.emplace_back(clip);
            moment.StartTick += (clip.EndTick - clip.StartTick) * i / (Frames - 1);
            moment.EndTick += 1000;
            moment.PlaybackSpeed = 0.3f;  // slow playback, so that the picture hardly changes
            Engine::Node& node = canvas.AddChild();
            node.SetSize({Width, Height});
            node.SetPosition({static_cast<float>(i % Columns - 1) * (Width + Gap),
                              static_cast<float>(1 - i / Columns) * (Height + Gap)});
            node.Add<Engine::Image>();
            node.Add<TutorialReplayWindow>().SetReplayData(&moment);
        }
        stage.Hand.Step(12);
        stage.Save(clip.ReplayData);
        stage.Clear();
    }
}
