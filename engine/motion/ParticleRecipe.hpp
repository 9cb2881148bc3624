#pragma once
#include <nlohmann/json_fwd.hpp>

#include <vector>

#include "engine/motion/Curve.hpp"

namespace Engine {

class Resources;
struct Sprite;

// Describes how a kind of particles appears, moves and disappears. Read from data/particles/<path>.json:
//
//   { "pictures": ["fx/smoke"], "rate": 9, "life": [2, 3], "speed": [50, 80], "direction": [80, 100],
//     "size": [40, 60], "sizeOverLife": [[0, 0.4], [1, 1.6]], "opacityOverLife": [[0, 0], [0.1, 0.7], [1, 0]] }
//
// Lengths are in picture pixels, angles in degrees. Ranges are [least, most] or a single number.
struct ParticleRecipe {
    struct Range {
        float Least = 0, Most = 0;
    };

    std::vector<const Sprite*> Pictures;  // chosen at random; triangles if empty
    float Rate = 0;                       // new particles in a second
    int Burst = 0;                        // particles that appear at the start
    float Seconds = 0;                    // duration; 0 until stopped
    int Most = 200;                       // limit for particles at the same time

    Range Life{1, 1}, Speed, Direction{90, 90}, Size{32, 32};
    Range Angle, Turn;             // rotation at the start, and rotation in a second
    Color FromColor{}, ToColor{};  // each particle gets a random colour between them
    Range Radius, Arc{0, 360};     // particles start at this distance and angle from the node
    Vec2 Area;                     // and are scattered in a box of this size
    bool Outwards = false;         // Direction is relative to the particle's angle on the arc

    Vec2 Gravity;
    float Drag = 0;        // share of the speed that is lost in a second
    bool Points = false;   // rotates in the direction of flight
    bool Follows = false;  // moves with its node instead of staying in the world
    bool Glows = false;    // brightens the background

    // Factors over a particle's lifetime, from 0 to 1.
    Curve SizeOverLife{{0, 1}}, OpacityOverLife{{0, 1}}, Red{{0, 1}}, Green{{0, 1}}, Blue{{0, 1}};

    static ParticleRecipe Read(const nlohmann::json& json, Resources& resources);  // throws if the file has a mistake
};

}  // namespace Engine
