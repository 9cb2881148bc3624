#include "client/town/street/StreetSounds.hpp"

#include <algorithm>

#include "client/campaign/CampaignKind.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/campaign/TownState.hpp"
#include "engine/app/App.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(StreetSounds);

namespace {

constexpr float Fade = 0.6f;  // the duration of a fade, in seconds

bool IsAnythingBuilt() {
    const auto town = TownState::Now();
    return town && std::ranges::any_of(town->Definition().Buildings, [&](const Campaign::CampaignBuilding& building) {
               return building.Occasion == town->Data.Occasion + 1;
           });
}

}  // namespace

void StreetSounds::Start() {
    PlayMusic({});
    Audio& audio = GetApp().Audio;
    const PlayOptions options{.Volume = loudness, .Loops = true};
    ambience.push_back(audio.Play(audio.GetSound(CampaignKind::Now().Ambience), options));
    if (IsAnythingBuilt()) ambience.push_back(audio.Play(audio.GetSound("town/building_site"), options));
}

void StreetSounds::PlayMusic(std::string_view path) {
    Audio& audio = GetApp().Audio;
    Change(!path.empty() ? audio.GetSound(path) : music ? music : audio.GetSound(CampaignKind::Now().Music), true);
}

void StreetSounds::PlayOnce(std::string_view path) { Change(GetApp().Audio.GetSound(path), false); }

void StreetSounds::Change(const Sound* tune, bool loops) {
    GetApp().Audio.Stop(musicVoice, Fade);
    musicVoice = GetApp().Audio.Play(tune, {.Loops = loops});
    playing = tune->Path;
    playsOnce = !loops;
}

void StreetSounds::Update() {
    if (playsOnce && !GetApp().Audio.IsPlaying(musicVoice)) PlayMusic({});
}

void StreetSounds::SetMuted(bool muted) {
    for (const VoiceId voice : ambience) GetApp().Audio.SetVolume(voice, muted ? 0.f : loudness, Fade);
}

void StreetSounds::Disabled() {
    GetApp().Audio.Stop(musicVoice, Fade);
    for (const VoiceId voice : ambience) GetApp().Audio.Stop(voice, Fade);
}

}  // namespace Gushmere::Client
