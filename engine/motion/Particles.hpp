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

// A single particle that is started by code, in the node's own space and units. Missing values come from the recipe.
struct ParticleStart {
    Vec2 Position;
    std::optional<Vec2> Velocity{};
    std::optional<float> Size{}, Angle{}, Life{};
    std::optional<Color> Tint{};
};

// Emits particles such as smoke, drops or coins from its node. The recipe describes them.
class Particles : public Graphic {
public:
    GUSHMERE_DERIVED_MEMBERS(Graphic, (std::string, Recipe),  // path of a file in data/particles
                             (bool, Plays, true),             // whether emission starts without a call of Play
                             (float, WarmUp),                 // how many seconds are simulated before the first picture
                             (float, RateFactor, 1),          // factor for the recipe's rate
                             (float, SpeedFactor, 1),         // factor for the speed of new particles
                             // SizeFactor and StartTint only affect new particles. Tint affects all of them.
                             (float, SizeFactor, 1), (Color, StartTint),
                             (bool, RealTime))  // uses real time, even if the scene is paused or fast-forwarded

    Particles() { BlocksTouch = false; }

    void Play();                    // starts emission from the beginning, including the burst
    void Stop() { emits = false; }  // stops emission; existing particles live to their end
    void SetPlaying(bool plays) {   // starts or stops emission; may be called in each frame
        if (plays != emits) plays ? Play() : Stop();
    }
    void Clear() { list.clear(); }  // removes all particles
    bool IsPlaying() const { return emits; }
    size_t Count() const { return list.size(); }

    void Emit(int count);
    void Emit(const ParticleStart& start);
    // Lets particles start at random points of these triangles. Each triangle is given by three points in the node's
    // own space.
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
    std::vector<Particle> list;  // in world space; if the recipe sets Follows, in the node's own space
    std::vector<Vec2> mesh;
    std::vector<float> meshAreas;   // cumulative areas of the triangles
    std::vector<MeshPoint> points;  // buffer, reused for each picture
    std::vector<uint32_t> indices;
    Random random;
    float time = 0, due = 0;
    bool emits = false, hasBegun = false;
};

}  // namespace Engine
