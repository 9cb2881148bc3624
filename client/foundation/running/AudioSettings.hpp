#pragma once
#include <string>
#include <utility>

#include "client/foundation/running/Singleton.hpp"
#include "engine/scene/Component.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

enum class AudioSetting { SfxVolume, AmbientVolume, MusicVolume };
inline Engine::EnumNames NamesOf(AudioSetting) { return {"sfxVolume", "ambientVolume", "musicVolume"}; }

// The player's three volume settings, stored as factors from 0 to 1.
class AudioSettings : public Singleton<AudioSettings> {
public:
    float GetAudioSetting(AudioSetting setting) const;
    void SetAudioSetting(AudioSetting setting, float value);
    void Apply();  // applies the stored values when the game starts

    static float GetAttenuation(float factor);  // converts a volume factor to decibels, from -80 (silent) to 0
};

// A value that controls a group of the mixer.
template <class T>
struct AudioParameter {
    std::string mixer, key;  // the group, and the name under which it stores the value
    T value{};
};

// A volume that is applied to a group of the mixer and stored in the preferences.
class FloatAudioParameter : public AudioParameter<float> {
public:
    static constexpr float MIN_VOLUME_DB = -80, MAX_VOLUME_DB = 0;

    FloatAudioParameter(std::string mixer, std::string key, float value, std::string preferenceName)
        : AudioParameter{std::move(mixer), std::move(key), value}, playerPref(std::move(preferenceName)) {}
    void UpdateParameters(float volume);              // for other editions
    static float GetAttenuation(float volumeFactor);  // like AudioSettings::GetAttenuation, but without an upper limit

private:
    std::string playerPref;
};

// Lets the slider on the same node control one volume, in ten steps:
//
//   "components": { "AudioGroupAttenuationSlider": { "setting": "musicVolume", "displayText": "percent" } }
class AudioGroupAttenuationSlider : public Engine::Component {
public:
    GUSHMERE_MEMBERS((AudioSetting, setting, AudioSetting::SfxVolume), (Engine::Handle<Engine::Label>, displayText),
                     (const Engine::Sound*, changeSound))

    static std::string GetVolumeDisplay(float volume);  // converts 7 to "70 %"
    void Created() override;

private:
    void SetAndStoreAudioAttenuation(float volume);
};

}  // namespace Gushmere::Client
