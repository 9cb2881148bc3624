#pragma once
#include <nlohmann/json_fwd.hpp>

#include <vector>

#include "engine/motion/Curve.hpp"

namespace Engine {

class Resources;
struct Sprite;

// How one kind of particles comes, flies and goes: data/particles/<path>.json.
//
//   { "pictures": ["fx/smoke"], "rate": 9, "life": [2, 3], "speed": [50, 80], "direction": [80, 100],
//     "size": [40, 60], "sizeOverLife": [[0, 0.4], [1, 1.6]], "opacityOverLife": [[0, 0], [0.1, 0.7], [1, 0]] }
//
// Lengths are in picture pixels, as in the art; angles in degrees; ranges are [least, most] or one number.
struct ParticleRecipe {
    struct Range {
        float Least = 0, Most = 0;
    };

    std::vector<const Sprite*> Pictures;  // any of them; none: triangles
    float Rate = 0;                       // a second
    int Burst = 0;                        // at once when it begins
    float Seconds = 0;                    // that it goes on for; 0: until stopped
    int Most = 200;                       // alive at a time

    Range Life{1, 1}, Speed, Direction{90, 90}, Size{32, 32};
    Range Angle, Turn;             // how it lies, and turns in a second
    Color FromColor{}, ToColor{};  // any colour between them
    Range Radius, Arc{0, 360};     // begins so far from the node, in this part of the circle
    Vec2 Area;                     // and anywhere in a box of this size
    bool Outwards = false;         // flies away from the node: Direction turns with the place on the arc

    Vec2 Gravity;
    float Drag = 0;        // the part of its speed lost in a second, for slow ones
    bool Points = false;   // lies along its flight
    bool Follows = false;  // moves with its node; else stays behind in the world
    bool Glows = false;    // lightens what is behind

    // Over the part of its life that has passed, 0 to 1; factors.
    Curve SizeOverLife{{0, 1}}, OpacityOverLife{{0, 1}}, Red{{0, 1}}, Green{{0, 1}}, Blue{{0, 1}};

    static ParticleRecipe Read(const nlohmann::json& json, Resources& resources);  // throws, saying where
};

}  // namespace Engine
