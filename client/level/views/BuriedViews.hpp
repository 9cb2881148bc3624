#pragma once
#include "client/level/LevelView.hpp"
#include "engine/render/Image.hpp"

// Views of objects in the ground that can be collected.
namespace Gushmere::Client {

// Base class for views of buried objects. Their size comes from the rules. A collected object disappears with an effect
// and a sound.
template <class T>
class BuriedView : public LevelView<T> {
protected:
    // Scales the picture so that half its longer side equals the radius.
    void FitRadius(Fix32 radius);
    void PickUp(const char* sound, const char* achievement = nullptr);
};

class DiamondScript : public BuriedView<Diamond> {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, sparkle), (float, sparkleGrowSpeed, 2),
                     (float, sparkleGrowSize, 0.5f), (float, sparkleRotateSpeed, 0.5f))

    void Update() override;

protected:
    void Bound() override;
};

class ArtifactScript : public BuriedView<LevelArtifact> {
protected:
    void Bound() override;
};

class GemScript : public BuriedView<DeepModeGem> {
protected:
    void Bound() override;
};

}  // namespace Gushmere::Client
