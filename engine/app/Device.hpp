#pragma once
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

// What a phone has and a desk may lack: everything here does nothing, or answers "at rest", where it isn't there.
class Device {
public:
    Device();
    ~Device();

    // Opens a page in the player's browser. Only http and https; others are refused and logged.
    bool OpenUrl(const std::string& url);
    void Vibrate(float seconds, float strength = 1);

    // The languages that the player set up the system with, dearest first: "en", "zh". None if it doesn't say.
    static std::vector<std::string> GetLanguages();

    struct Motion {
        float X = 0, Y = 0, Z = 0;  // of gravity's strength; held still and upright it is 0, -1, 0
    };
    Motion GetMotion();

    // Tests and tools shake the device by this; an empty one gives it back to its sensor.
    void SetMotion(std::optional<Motion> motion) { given = motion; }

private:
    struct Parts;
    std::unique_ptr<Parts> parts;
    std::optional<Motion> given;
};

// Whether an address may be handed to the system's browser.
bool IsWebAddress(std::string_view url);

}  // namespace Engine
