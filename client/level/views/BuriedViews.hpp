#pragma once
#include "client/level/LevelView.hpp"
#include "engine/render/Image.hpp"

// What lies in the ground until somebody picks it up.
namespace Gushmere::Client {

// Base of such a view: as large as the rules say, gone with a gleam and a sound.
template <class T>
class BuriedView : public LevelView<T> {
protected:
    // So that half of the picture's longer side is the radius.
    void FitRadius(Fix32 radius);
    void PickUp(const char* sound, const char* achievement);
};

class DiamondScript : public BuriedView<Diamond> {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, sparkle), (float, sparkleGrowSpeed, 2),
                     (float, sparkleGrowSize, 0.5f), (float, sparkleRotateSpeed, 0.5f))

    void Update() override;

protected:
    void Bound() override;
};

class GemScript : public BuriedView<DeepModeGem> {
protected:
    void Bound() override;
};

}  // namespace Gushmere::Client
