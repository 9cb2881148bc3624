#include <array>

#include "client/app/GameKind.hpp"
#include "client/campaign/CampaignKind.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/level/LevelView.hpp"
#include "engine/app/App.hpp"
#include "engine/audio/Audio.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

namespace {

constexpr std::array Tunes{"music/derrick_two_step", "music/slow_wagon", "music/saloon_rag",
                           "music/lantern_waltz",    "music/ember_rush", "music/lamp_below"};
constexpr float Fade = 1.5f;

}  // namespace

// Plays a random piece of music repeatedly, and a special one in the last month. Deep mode has no music.
class LevelMusicPlayer : public LevelComponent {
public:
    void Start() override {
        if (GetLevelScript().isDeepMode()) return;
        auto tune = static_cast<size_t>(GetScene().Random.Range(0, static_cast<int>(Tunes.size())));
        if (IsFromTown(Tunes[tune])) tune = (tune + 1) % Tunes.size();
        if (!IsLastMonth()) Play(Tunes[tune], true);
        StartRoutine(AccompanyLastMonth());
    }

    void Disabled() override { GetApp().Audio.Stop(voice, Fade); }

private:
    // Returns whether the player has just heard this music in the campaign's town.
    static bool IsFromTown(std::string_view path) {
        const auto* campaign = GameKind::Now().IsCampaign() ? CampaignManager::Instance()->CampaignData() : nullptr;
        return campaign && CampaignKind::Of(*campaign->Campaign).Music == path;
    }

    bool IsLastMonth() const {
        constexpr int Days = 31;
        const Level& level = GetLevel();
        return !level.Data().Done && level.LeaseEndTime() - level.CurrentTime() <= level.DayDuration() * Days;
    }

    // Plays the last month's music, which is as long as a month. Begins it again if a diamond prolongs the lease.
    Routine AccompanyLastMonth() {
        for (;;) {
            co_await Until{[this] { return IsLastMonth(); }};
            Play("music/last_barrels", false);
            co_await Until{[this] { return !IsLastMonth(); }};
        }
    }

    // Music that doesn't loop belongs to the calendar, so it stops while the game is paused.
    void Play(std::string_view path, bool loops) {
        Audio& audio = GetApp().Audio;
        audio.Stop(voice, Fade);
        voice = audio.Play(audio.GetSound(path), {.Loops = loops, .PlaysWhilePaused = loops});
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
