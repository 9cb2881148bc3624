#include "client/town/street/StreetSounds.hpp"

#include <algorithm>
#include <utility>

#include "client/campaign/CampaignKind.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/campaign/TownState.hpp"
#include "engine/app/App.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(StreetSounds);

constexpr float Fade = 0.6f;  // the duration of a fade, in seconds

static bool IsAnythingBuilt() {
    const auto town = TownState::Now();
    return town && std::ranges::any_of(town->Definition().Buildings, [&](const Campaign::CampaignBuilding& building) {
               return building.Occasion == town->Data.Occasion + 1;
           });
}

void StreetSounds::Enabled() {
    PlayMusic({});
    Audio& audio = GetApp().Audio;
    const PlayOptions options{.Volume = loudness, .Loops = true};
    ambience.push_back(audio.Play(audio.GetSound(CampaignKind::Now().Ambience), options));
    if (IsAnythingBuilt()) ambience.push_back(audio.Play(audio.GetSound("town/building_site"), options));
}

void StreetSounds::PlayMusic(std::string_view path) {
    Audio& audio = GetApp().Audio;
    if (!path.empty()) return Change(audio.GetSound(path), {.Loops = true});
    Change(music ? music : audio.GetSound(CampaignKind::Now().Music),
           {.Volume = leftAt > 0 ? 0.f : 1.f, .From = leftAt, .Loops = true});
    audio.SetVolume(musicVoice, 1, Fade);
    isOwn = true;
}

void StreetSounds::PlayOnce(std::string_view path) { Change(GetApp().Audio.GetSound(path), {.Loops = false}); }

void StreetSounds::Change(const Sound* tune, const PlayOptions& options) {
    StopMusic();
    musicVoice = GetApp().Audio.Play(tune, options);
    playing = tune->Path;
    playsOnce = options.Loops == false;
}

void StreetSounds::StopMusic() {
    Audio& audio = GetApp().Audio;
    if (std::exchange(isOwn, false)) leftAt = audio.GetPosition(musicVoice);
    audio.Stop(musicVoice, Fade);
}

void StreetSounds::Update() {
    if (playsOnce && !GetApp().Audio.IsPlaying(musicVoice)) PlayMusic({});
}

void StreetSounds::SetMuted(bool muted) {
    for (const VoiceId voice : ambience) GetApp().Audio.SetVolume(voice, muted ? 0.f : loudness, Fade);
}

void StreetSounds::Disabled() {
    StopMusic();
    for (const VoiceId voice : std::exchange(ambience, {})) GetApp().Audio.Stop(voice, Fade);
}

}  // namespace Gushmere::Client
