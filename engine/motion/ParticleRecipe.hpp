#pragma once
#include <nlohmann/json_fwd.hpp>

#include <vector>

#include "base/Fields.hpp"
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
    Color FromColor{}, ToColor{};         // each particle gets a random colour between these two
    Curve Red{{0, 1}}, Green{{0, 1}}, Blue{{0, 1}};  // factors over a particle's lifetime, from 0 to 1

    // In the file, the names of these fields begin with a small letter.
    GUSHMERE_MEMBERS((float, Rate),     // number of new particles per second
                     (int, Burst),      // number of particles that appear immediately at the start
                     (float, Seconds),  // how long new particles appear; if 0, until Particles::Stop is called
                     (int, Most, 200),  // maximum number of particles at the same time
                     (Range, Life, {1, 1}), (Range, Speed), (Range, Direction, {90, 90}), (Range, Size, {32, 32}),
                     (Range, Angle), (Range, Turn),  // initial rotation, and rotation per second
                     // Particles start at this distance and angle from the node.
                     (Range, Radius), (Range, Arc, {0, 360}),
                     (Vec2, Area),      // size of the box around the start, in which particles appear at random places
                     (bool, Outwards),  // if set, Direction is relative to the particle's angle in Arc
                     (Vec2, Gravity), (float, Drag),  // fraction of its speed that a particle loses per second
                     (bool, Points),                  // rotates particles in the direction of flight
                     (bool, Follows),                 // particles move with the node instead of staying in the world
                     (bool, Glows),  // uses additive blending, so that particles brighten the background
                     (Curve, SizeOverLife, {{0, 1}}), (Curve, OpacityOverLife, {{0, 1}}))  // factors, like Red

    static ParticleRecipe Read(const nlohmann::json& json, Resources& resources);  // throws if the file has a mistake
};

}  // namespace Engine
