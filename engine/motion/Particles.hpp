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

// Shows particles such as smoke, drops or coins, which come from this node. The recipe describes them.
class Particles : public Graphic {
public:
    GUSHMERE_DERIVED_MEMBERS(Graphic, (std::string, Recipe),              // a file of data/particles
                             (bool, Plays, true),                         // starts by itself
                             (float, WarmUp),                             // seconds that are simulated in advance
                             (float, RateFactor, 1),                      // these factors can be changed at any time
                             (float, SpeedFactor, 1),                     // and apply to new particles
                             (float, SizeFactor, 1), (Color, StartTint),  // for new particles; Tint applies to all
                             (bool, RealTime))                            // ignores the scene's time scale and pauses

    Particles() { BlocksTouch = false; }

    void Play();                    // starts again, including the burst
    void Stop() { emits = false; }  // existing particles stay until their time is over
    void SetPlaying(bool plays) {   // may be called in each frame
        if (plays != emits) plays ? Play() : Stop();
    }
    void Clear() { list.clear(); }  // removes all particles
    bool IsPlaying() const { return emits; }
    size_t Count() const { return list.size(); }

    void Emit(int count);
    void Emit(const ParticleStart& start);
    // Lets particles start anywhere on these triangles, given by three points each in the node's own space.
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
    std::vector<Particle> list;  // in world space, or in the node's own space if the recipe says Follows
    std::vector<Vec2> mesh;
    std::vector<float> meshAreas;   // cumulative areas of the triangles
    std::vector<MeshPoint> points;  // reused for each picture
    std::vector<uint32_t> indices;
    Random random;
    float time = 0, due = 0;
    bool emits = false, hasBegun = false;
};

}  // namespace Engine
