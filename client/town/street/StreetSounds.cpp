#include "client/town/street/StreetSounds.hpp"

#include "client/campaign/CampaignManager.hpp"
#include "engine/app/App.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(StreetSounds);

namespace {

constexpr float Fade = 0.6f;  // seconds

std::string GetTune() {
    const CampaignManager& campaigns = *CampaignManager::Instance();
    return campaigns.IsVantrel()       ? "music/ember_rush"
           : campaigns.IsUnderground() ? "music/lamp_below"
                                       : "music/main_street";
}

}  // namespace

void StreetSounds::Start() {
    PlayMusic({});
    if (ambience) ambienceVoice = GetApp().Audio.Play(ambience, {.Loops = true});
}

void StreetSounds::PlayMusic(std::string_view path) {
    Audio& audio = GetApp().Audio;
    audio.Stop(musicVoice, Fade);
    const Sound* tune = !path.empty() ? audio.GetSound(path) : music ? music : audio.GetSound(GetTune());
    musicVoice = audio.Play(tune, {.Loops = true});
}

void StreetSounds::SetMuted(bool muted) { GetApp().Audio.SetVolume(ambienceVoice, muted ? 0.f : 1.f, Fade); }

void StreetSounds::Disabled() {
    GetApp().Audio.Stop(musicVoice, Fade);
    GetApp().Audio.Stop(ambienceVoice, Fade);
}

}  // namespace Gushmere::Client
