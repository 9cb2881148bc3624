#pragma once
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "engine/maths/Random.hpp"
#include "engine/motion/ParticleRecipe.hpp"
#include "engine/render/Graphic.hpp"
#include "engine/scene/Fields.hpp"

namespace Engine {

// One particle that code starts by hand; what isn't said comes from the recipe. In the node's own space and units.
struct ParticleStart {
    Vec2 Position;
    std::optional<Vec2> Velocity{};
    std::optional<float> Size{}, Angle{}, Life{};
    std::optional<Color> Tint{};
};

// Smoke, drops, coins: many small pictures or triangles that come from this node. The recipe says how.
class Particles : public Graphic {
public:
    GUSHMERE_DERIVED_MEMBERS(Graphic, (std::string, Recipe),  // a file of data/particles
                             (bool, Plays, true),             // from the start; else call Play
                             (float, WarmUp),                 // seconds that it seems to have played for already
                             (float, RateFactor, 1),          // of the recipe's amount, for new ones, at any moment
                             (float, SpeedFactor, 1),         // so for speed
                             (float, SizeFactor, 1), (Color, StartTint),  // of new ones; Tint colours all
                             (bool, RealTime))                            // whatever the scene's time scale and pause

    Particles() { BlocksTouch = false; }

    void Play();                    // from the beginning, with its burst
    void Stop() { emits = false; }  // those that are there live on
    void SetPlaying(bool plays) {   // may be called each frame
        if (plays != emits) plays ? Play() : Stop();
    }
    void Clear() { list.clear(); }  // none are left
    bool IsPlaying() const { return emits; }
    size_t Count() const { return list.size(); }

    void Emit(int count);
    void Emit(const ParticleStart& start);
    // They begin anywhere on these triangles, three points each, in the node's own space.
    void SetMesh(std::span<const Vec2> triangles);

    void Enabled() override;
    void Update() override;
    void Draw(Painter& painter) override;

private:
    struct Particle {
        Vec2 At, Way;
        float Age, Life, Size, Angle, Turn;
        Color Tint;
        const Sprite* Picture;
    };

    const ParticleRecipe* GetRecipe();
    float Choose(const ParticleRecipe::Range& range) { return random.Range(range.Least, range.Most); }
    Vec2 ChoosePlace(const ParticleRecipe& recipe, float& turn);
    Vec2 ChooseOnMesh();
    void Move(const ParticleRecipe& recipe, float seconds);
    void AddPicture(const Particle& one, const Sprite& picture, float size, float angle, const Color& tint,
                    const Transform& toNode);

    std::string loadedRecipe;
    const ParticleRecipe* recipe = nullptr;
    std::vector<Particle> list;  // in the world, or in the node's space if they follow it
    std::vector<Vec2> mesh;
    std::vector<float> meshAreas;   // each with those before it
    std::vector<MeshPoint> points;  // of one picture
    std::vector<uint32_t> indices;
    Random random;
    float time = 0, due = 0;
    bool emits = false, hasBegun = false;
};

}  // namespace Engine
