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

    std::vector<const Sprite*> Pictures;  // a random one for each particle; if empty, particles are triangles
    float Rate = 0;                       // number of new particles per second
    int Burst = 0;                        // number of particles that appear immediately at the start
    float Seconds = 0;                    // how long new particles appear; if 0, until Particles::Stop is called
    int Most = 200;                       // maximum number of particles at the same time

    Range Life{1, 1}, Speed, Direction{90, 90}, Size{32, 32};
    Range Angle, Turn;             // initial rotation, and rotation per second
    Color FromColor{}, ToColor{};  // each particle gets a random colour between these two
    Range Radius, Arc{0, 360};     // particles start at this distance and angle from the node
    Vec2 Area;              // Size of a box around the starting point, in which particles appear at random places.
    bool Outwards = false;  // if set, Direction is relative to the particle's angle in Arc

    Vec2 Gravity;
    float Drag = 0;        // fraction of its speed that a particle loses per second
    bool Points = false;   // rotates particles in the direction of flight
    bool Follows = false;  // particles move with the node instead of staying in the world
    bool Glows = false;    // uses additive blending, so that particles brighten the background

    // Factors over a particle's lifetime, from 0 to 1.
    Curve SizeOverLife{{0, 1}}, OpacityOverLife{{0, 1}}, Red{{0, 1}}, Green{{0, 1}}, Blue{{0, 1}};

    static ParticleRecipe Read(const nlohmann::json& json, Resources& resources);  // throws if the file has a mistake
};

}  // namespace Engine
