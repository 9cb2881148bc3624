#pragma once
#include <vector>

#include "client/level/LevelView.hpp"
#include "client/level/ground/EarthGraphic.hpp"

namespace Gushmere::Client {

class SoftShadow;

// The earth that hides what nobody has explored yet. It goes piece by piece, as the level uncovers it.
class GroundForegroundScript : public LevelComponent {
public:
    GUSHMERE_MEMBERS((float, particleChance, 0.5f),                   // that a piece after the first of a frame falls
                     (float, uncoverSoundIntensityReduction, 0.03f),  // much digging at once gets quieter
                     (int, MaxTileHeight, 20))                        // rows that are drawn anew together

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
    enum class Hole { None, Burrow, Window, Find };  // an open panel by itself, and what is behind it
    struct Panel {
        int U = 0, V = 0;
        size_t Side = 0;
    };
    size_t FindOpenBeside(const Panel& of, Panel& last) const;  // how many there are
    Hole LookBehind(const Panel& panel) const;
    Hole GetHole(int u, int v, size_t panel) const;
    const Engine::Color& GetRim(Hole hole) const;
    void RoundHole(EarthGraphic& earth, const WorldTriangle& at, const Engine::Color& color, Hole hole);
    static void FillBurrow(EarthGraphic& earth, const WorldTriangle& at, const Engine::Color& color);
    void AddEdges(EarthGraphic& earth, int u, int v);
    void SpawnParticles();
    void DrawShadow();

    std::vector<Engine::Color> triangleColors;
    std::vector<Part> parts;
    std::vector<GroundPanel> tilesToUncover;
    float currentUncoverSoundIntensity = 0;
};

// The same earth beyond the level's sides and below its end.
class ForegroundCover : public LevelComponent {
public:
    static constexpr int Padding = 10;  // cells
    void Created() override;
};

}  // namespace Gushmere::Client
