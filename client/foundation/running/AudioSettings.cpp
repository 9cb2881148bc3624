#include "client/foundation/running/AudioSettings.hpp"

#include <algorithm>
#include <cmath>

#include "base/Format.hpp"
#include "engine/audio/Audio.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/ui/Slider.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(AudioGroupAttenuationSlider);

namespace {

constexpr float VolumeSteps = 10;

struct Volume {
    std::string_view Preference;
    std::vector<std::string_view> Groups;  // the mixer groups whose volume this setting controls
};
const Volume& VolumeOf(AudioSetting setting) {
    static const Volume volumes[] = {
        {"Settings.Audio.Sfx", {"effects", "interface", "voices"}},
        {"Settings.Audio.Ambient", {"ambience"}},
        {"Settings.Audio.Music", {"music"}},
    };
    return volumes[static_cast<size_t>(setting)];
}

void SetGroupVolume(AudioSetting setting, float factor) {
    for (const std::string_view group : VolumeOf(setting).Groups)
        GetRunningApp().Audio.SetGroupDecibels(group, AudioSettings::GetAttenuation(factor));
}

}  // namespace

float AudioSettings::GetAttenuation(float factor) {
    return factor > 0 ? std::clamp(20 * std::log10(factor), -80.f, 0.f) : -80;
}

float AudioSettings::GetAudioSetting(AudioSetting setting) const {
    return GetRunningApp().Preferences.GetFloat(VolumeOf(setting).Preference, 1);
}

void AudioSettings::SetAudioSetting(AudioSetting setting, float value) {
    SetGroupVolume(setting, value);
    GetRunningApp().Preferences.SetFloat(VolumeOf(setting).Preference, value);
}

void AudioSettings::Apply() {
    for (const auto setting : {AudioSetting::SfxVolume, AudioSetting::AmbientVolume, AudioSetting::MusicVolume})
        SetGroupVolume(setting, GetAudioSetting(setting));
}

void FloatAudioParameter::UpdateParameters(float volume) {
    value = volume;
    GetRunningApp().Audio.SetGroupDecibels(mixer, GetAttenuation(volume));
    GetRunningApp().Preferences.SetFloat(playerPref, volume);
}

float FloatAudioParameter::GetAttenuation(float volumeFactor) {
    return volumeFactor > 0 ? 20 * std::log10(volumeFactor) : MIN_VOLUME_DB;
}

std::string AudioGroupAttenuationSlider::GetVolumeDisplay(float volume) {
    return Base::FormatNumber(std::clamp(volume, 0.f, VolumeSteps) * 100 / VolumeSteps) + " %";
}

void AudioGroupAttenuationSlider::Created() {
    auto& slider = GetNode().Require<Engine::Slider>();
    slider.Whole = true;
    slider.Max = VolumeSteps;
    slider.Value = AudioSettings::Instance()->GetAudioSetting(setting) * VolumeSteps;
    if (displayText) displayText->Text = GetVolumeDisplay(slider.Value);
    Listen(slider.Changed, [this](Engine::Slider&, float volume) { SetAndStoreAudioAttenuation(volume); });
}

void AudioGroupAttenuationSlider::SetAndStoreAudioAttenuation(float volume) {
    if (changeSound) GetApp().Audio.Play(changeSound);
    AudioSettings::Instance()->SetAudioSetting(setting, volume / VolumeSteps);
    if (displayText) displayText->Text = GetVolumeDisplay(volume);
}

}  // namespace Gushmere::Client
