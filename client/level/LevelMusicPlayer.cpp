#include "client/level/LevelMusicPlayer.hpp"

#include <array>

#include "engine/app/App.hpp"
#include "engine/audio/Audio.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(LevelMusicPlayer);
ENGINE_COMPONENT(LevelAmbiencePlayer);

namespace {

constexpr std::array Tunes{"music/derrick_two_step", "music/slow_wagon", "music/saloon_rag",
                           "music/lantern_waltz",    "music/ember_rush", "music/lamp_below"};
constexpr float Fade = 1.5f;

}  // namespace

void LevelMusicPlayer::Start() {
    if (GetLevelScript().isDeepMode()) return;
    Play(GetScene().Random.Choose(Tunes), true);
    StartRoutine(WaitForLastMonth());
}

Routine LevelMusicPlayer::WaitForLastMonth() {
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

void LevelMusicPlayer::Play(std::string_view path, bool loops) {
    Audio& audio = GetApp().Audio;
    audio.Stop(voice, Fade);
    voice = audio.Play(audio.GetSound(path), {.Loops = loops});
}

void LevelMusicPlayer::Disabled() { GetApp().Audio.Stop(voice, Fade); }

void LevelAmbiencePlayer::Start() {
    Audio& audio = GetApp().Audio;
    const std::string_view group = GetLevelScript().isDeepMode() ? "music" : "";
    voice =
        audio.Play(audio.GetSound("ambience/" + GetLevelScript().GetBackgroundName()), {.Loops = true, .Group = group});
}

void LevelAmbiencePlayer::Disabled() { GetApp().Audio.Stop(voice, Fade); }

}  // namespace Gushmere::Client
