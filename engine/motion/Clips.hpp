#pragma once
#include <nlohmann/json_fwd.hpp>

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/motion/Curve.hpp"

namespace Engine {

class Resources;
struct Sprite;

// An animation for one kind of figure. Parts are moved relative to their normal place, so that many figures can share a
// clip.
struct Clip {
    enum class Property { X, Y, Angle, ScaleX, ScaleY, Opacity, Red, Green, Blue, Visible, Picture };
    struct Track {
        std::string Part;
        Property What;
        Curve Values;
        std::vector<const Sprite*> Pictures;  // only for Property::Picture, where Values are indices into this list
        float Delay = 0, Length = 1;          // in seconds
        float At(float time) const;
    };
    struct Event {
        float Time;
        std::string Name;
    };

    std::string Name, Channel = "body", Then;
    float Length = 1;
    bool Loops = false;
    std::vector<Track> Tracks;
    std::vector<Event> Events;  // ordered by time
};

// The clips of a file, data/clips/<path>.json:
//
//   { "walk": { "length": 0.8, "loops": true,
//               "tracks": { "leg angle": [[0, -25], [0.4, 25], [0.8, -25]],
//                           "body head y": [[0, 0], [0.2, 4], [0.4, 0], [0.6, 4], [0.8, 0]] },
//               "events": [[0, "step"], [0.4, "step"]] } }
//
// The name of a track has one or more parts and a property: `x`, `y` (in picture pixels), `angle` (in degrees),
// `scale`, `scaleX`, `scaleY`, `opacity` (factors), `color` (multiplied), `visible` (true or false) or `sprite`. Smooth
// curves join the keys, [second, value]; a third element, "linear" or "hold", makes the next section straight or flat.
// Clips of different channels ("channel": "face") play at the same time. "then" names the clip that follows.
class ClipSet {
public:
    // Returns the clip with this name, or null.
    const Clip* Find(std::string_view name) const;
    const std::vector<Clip>& GetAll() const { return clips; }
    // Reads the clips of a figure. If the file has a mistake, throws an exception that says where.
    static ClipSet Read(const nlohmann::json& json, Resources& resources);

private:
    std::vector<Clip> clips;
};

}  // namespace Engine
