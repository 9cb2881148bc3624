#include <array>

#include "client/level/LevelView.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

constexpr std::array Tunes{"music/derrick_two_step", "music/slow_wagon", "music/saloon_rag",
                           "music/lantern_waltz",    "music/ember_rush", "music/lamp_below"};
constexpr float Fade = 1.5f;

// Plays a random piece of music repeatedly, and a special one in the last month. Deep mode has no music.
class LevelMusicPlayer : public LevelComponent {
public:
    void Start() override {
        if (GetLevelScript().isDeepMode()) return;
        Play(GetScene().Random.Choose(Tunes), true);
        StartRoutine(WaitForLastMonth());
    }

    void Disabled() override { GetApp().Audio.Stop(voice, Fade); }

private:
    Routine WaitForLastMonth() {
        const LevelConfig& rules = GetLevel().Config();
        int lastDay = -1;  // the last day before the final month; calculated by the loop
        for (int month = 0; month < rules.LastMonth - 1 && month < rules.Calendar.Count(); ++month) {
            lastDay += rules.Calendar[month];
        }
        do {
            co_await Seconds{1};
        } while (GetLevel().CurrentDay() < lastDay);
        Play("music/last_barrels", false);
    }

    void Play(std::string_view path, bool loops) {
        Audio& audio = GetApp().Audio;
        audio.Stop(voice, Fade);
        voice = audio.Play(audio.GetSound(path), {.Loops = loops});
    }

    VoiceId voice = 0;
};
ENGINE_COMPONENT(LevelMusicPlayer);

// Plays the ambient sounds of the land.
class LevelAmbiencePlayer : public LevelComponent {
public:
    void Start() override {
        Audio& audio = GetApp().Audio;
        const std::string_view group = GetLevelScript().isDeepMode() ? "music" : "";
        voice = audio.Play(audio.GetSound("ambience/" + GetLevelScript().GetBackgroundName()),
                           {.Volume = 0, .Loops = true, .Group = group});
        audio.SetVolume(voice, 1, Fade);
    }

    void Disabled() override { GetApp().Audio.Stop(voice, Fade); }

private:
    VoiceId voice = 0;
};
ENGINE_COMPONENT(LevelAmbiencePlayer);

}  // namespace Gushmere::Client
