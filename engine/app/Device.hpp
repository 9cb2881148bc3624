#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

// Hardware features that not every device has. If a feature is missing, its method does nothing, or returns the values
// of a device at rest.
class Device {
public:
    Device();
    ~Device();

    // Opens a page in the player's browser. Addresses other than http and https are refused and logged.
    bool OpenUrl(const std::string& url);
    void Vibrate(float seconds, float strength = 1);

    // Returns the system's preferred languages, best first, such as "en" and "zh". Empty if unknown.
    static std::vector<std::string> GetLanguages();

    struct Motion {
        float X = 0, Y = 0, Z = 0;  // acceleration in g; 0, -1, 0 if the device is held still and upright
    };
    Motion GetMotion();

private:
    struct Parts;
    std::unique_ptr<Parts> parts;
};

// Returns true for http and https addresses, which may be passed to the system's browser.
bool IsWebAddress(std::string_view url);

}  // namespace Engine
