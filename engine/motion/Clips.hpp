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

// One movement of one kind of figure: what each part does over a few seconds. Parts are moved away from where they
// rest, so one clip fits many figures.
struct Clip {
    enum class Property { X, Y, Angle, ScaleX, ScaleY, Opacity, Red, Green, Blue, Visible, Picture };
    struct Track {
        std::string Part;
        Property What;
        Curve Values;
        std::vector<const Sprite*> Pictures;  // Values are numbers in here
        float Delay = 0, Length = 1;          // seconds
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
    std::vector<Event> Events;  // in order of time
};

// The clips of one file, data/clips/<path>.json:
//
//   { "walk": { "length": 0.8, "loops": true,
//               "tracks": { "leg angle": [[0, -25], [0.4, 25], [0.8, -25]],
//                           "body head y": [[0, 0], [0.2, 4], [0.4, 0], [0.6, 4], [0.8, 0]] },
//               "events": [[0, "step"], [0.4, "step"]] } }
//
// A track names parts and what changes: `x`, `y` (picture pixels from the rest), `angle` (degrees), `scale`, `scaleX`,
// `scaleY`, `opacity` (factors), `color` (multiplied), `visible` (true or false) or `sprite`. Keys are [second, value];
// curves run smoothly through them, [second, value, "linear"] and [second, value, "hold"] say how it goes on from
// there. Clips of different channels ("channel": "face") play at the same time; "then" names the clip that follows.
class ClipSet {
public:
    // Null if there is none of this name.
    const Clip* Find(std::string_view name) const;
    const std::vector<Clip>& GetAll() const { return clips; }
    // Throws, saying where, if something is wrong.
    static ClipSet Read(const nlohmann::json& json, Resources& resources);

private:
    std::vector<Clip> clips;
};

}  // namespace Engine
