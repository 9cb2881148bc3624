#pragma once
#include <array>
#include <vector>

#include "client/level/LevelView.hpp"
#include "client/level/ground/EarthGraphic.hpp"

namespace Gushmere::Client {

class SoftShadow;

// Draws the earth over unexplored ground, and removes pieces as the level uncovers them.
class GroundForegroundScript : public LevelComponent {
public:
    // The probability that an uncovered piece of ground emits particles. The first piece in each frame always does.
    GUSHMERE_MEMBERS((float, particleChance, 0.5f),
                     // How much quieter digging becomes when many pieces are uncovered.
                     (float, uncoverSoundIntensityReduction, 0.03f),
                     (int, MaxTileHeight, 20))  // the number of rows that are drawn as one mesh

    void Created() override;
    void Update() override;

private:
    struct Part {
        EarthGraphic* Earth;
        SoftShadow* Shadow;
        bool Changed = false, LacksShadow = true;
    };
    const Engine::Color& ColorOf(int u, int v, size_t panel) const;
    bool IsCovered(int u, int v, size_t panel) const;
    void Rebuild(size_t part);
    // How to draw a single excavated triangle, depending on what is behind it.
    enum class Hole { None, Burrow, Window, Find };
    struct Panel {
        int U = 0, V = 0;
        size_t Side = 0;
    };
    // Returns how many neighbours of a panel are open, and stores one of them in `last`.
    size_t FindOpenBeside(const Panel& of, Panel& last) const;
    Hole GetHoleBehind(const Panel& panel) const;
    Hole GetHole(int u, int v, size_t panel) const;
    const Engine::Color& GetRim(Hole hole) const;
    void RoundHole(EarthGraphic& earth, const WorldTriangle& at, const Engine::Color& color, Hole hole);
    static void FillBurrow(EarthGraphic& earth, const WorldTriangle& at, const Engine::Color& color);
    void AddEdges(EarthGraphic& earth, int u, int v);
    void SpawnParticles();
    void PlayDigSound();
    void DrawShadow();

    std::vector<Engine::Color> triangleColors;
    std::vector<Part> parts;
    std::vector<GroundPanel> tilesToUncover;
    float currentUncoverSoundIntensity = 0;
    std::array<Engine::VoiceId, 6> digSounds{};  // one for each recording of the sound
};

}  // namespace Gushmere::Client
