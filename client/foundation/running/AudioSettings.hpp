#pragma once
#include <string>

#include "client/foundation/running/Singleton.hpp"
#include "engine/scene/Component.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

enum class AudioSetting { SfxVolume, AmbientVolume, MusicVolume };
inline Engine::EnumNames NamesOf(AudioSetting) { return {"sfxVolume", "ambientVolume", "musicVolume"}; }

// The player's three volumes: factors from 0 to 1, remembered.
class AudioSettings : public Singleton<AudioSettings> {
public:
    float GetAudioSetting(AudioSetting setting) const;
    void SetAudioSetting(AudioSetting setting, float value);
    void Apply();  // what is remembered, at the start

    static float GetAttenuation(float factor);  // in decibels, from -80 (silent) to 0
};

// Makes the slider beside it set one volume, in ten steps:
//
//   "components": { "AudioGroupAttenuationSlider": { "setting": "musicVolume", "displayText": "percent" } }
class AudioGroupAttenuationSlider : public Engine::Component {
public:
    GUSHMERE_MEMBERS((AudioSetting, setting, AudioSetting::SfxVolume), (Engine::Handle<Engine::Label>, displayText),
                     (const Engine::Sound*, changeSound))

    static std::string GetVolumeDisplay(float volume);  // 7 gives "70 %"
    void Start() override;

private:
    void SetAndStoreAudioAttenuation(float volume);
};

}  // namespace Gushmere::Client
