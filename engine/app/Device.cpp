#include "engine/app/Device.hpp"

#include <SDL.h>

#include <utility>

#include <algorithm>
#include <cctype>

#include "base/Log.hpp"

namespace Engine {
// The device's vibration motor and motion sensor. Each is opened when it is first used, since most games need neither.
struct Device::Parts {
    SDL_Haptic* Haptic = nullptr;
    SDL_Sensor* Sensor = nullptr;
    bool TriedHaptic = false, TriedSensor = false;

    void OpenHaptic() {
        if (std::exchange(TriedHaptic, true) || SDL_InitSubSystem(SDL_INIT_HAPTIC) != 0) return;
        for (int i = 0; i < SDL_NumHaptics() && !Haptic; ++i) {
            Haptic = SDL_HapticOpen(i);
            if (Haptic && SDL_HapticRumbleInit(Haptic) != 0) SDL_HapticClose(std::exchange(Haptic, nullptr));
        }
    }
    void OpenSensor() {
        if (std::exchange(TriedSensor, true) || SDL_InitSubSystem(SDL_INIT_SENSOR) != 0) return;
        for (int i = 0; i < SDL_NumSensors() && !Sensor; ++i) {
            if (SDL_SensorGetDeviceType(i) == SDL_SENSOR_ACCEL) Sensor = SDL_SensorOpen(i);
        }
    }
    ~Parts() {
        if (Haptic) SDL_HapticClose(Haptic);
        if (Sensor) SDL_SensorClose(Sensor);
    }
};

Device::Device() : parts(std::make_unique<Parts>()) {}
Device::~Device() = default;

bool IsWebAddress(std::string_view url) {
    const size_t colon = url.find("://");
    std::string scheme(url.substr(0, colon == std::string_view::npos ? 0 : colon));
    std::ranges::transform(scheme, scheme.begin(), [](unsigned char c) { return std::tolower(c); });
    const bool isClean = std::ranges::none_of(url, [](unsigned char c) { return c <= ' ' || c == 127; });
    return isClean && (scheme == "http" || scheme == "https") && url.size() > colon + 3;
}

bool Device::OpenUrl(const std::string& url) {
    if (!IsWebAddress(url)) {
        Base::Log("Device").Warn("\"{}\" isn't opened: it is no web address", url);
        return false;
    }
    if (SDL_OpenURL(url.c_str()) == 0) return true;
    Base::Log("Device").Warn("\"{}\" can't be opened: {}", url, SDL_GetError());
    return false;
}

std::vector<std::string> Device::GetLanguages() {
    std::vector<std::string> languages;
    SDL_Locale* const all = SDL_GetPreferredLocales();
    for (const SDL_Locale* one = all; one && one->language; ++one) languages.emplace_back(one->language);
    SDL_free(all);
    return languages;
}

void Device::Vibrate(float seconds, float strength) {
    parts->OpenHaptic();
    if (parts->Haptic && seconds > 0) {
        SDL_HapticRumblePlay(parts->Haptic, std::clamp(strength, 0.f, 1.f), static_cast<Uint32>(seconds * 1000));
    }
}

Device::Motion Device::GetMotion() {
    parts->OpenSensor();
    if (!parts->Sensor) return {0, -1, 0};
    SDL_SensorUpdate();
    float values[3] = {};
    if (SDL_SensorGetData(parts->Sensor, values, 3) != 0) return {0, -1, 0};
    // The sensor measures the force that holds the device up, which is opposite to gravity.
    return {-values[0] / SDL_STANDARD_GRAVITY, -values[1] / SDL_STANDARD_GRAVITY, -values[2] / SDL_STANDARD_GRAVITY};
}

}  // namespace Engine
