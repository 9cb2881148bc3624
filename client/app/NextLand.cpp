/*
 * Goes straight on to another level on update, raising the seed of the present level input by one,
 * for example from 7 to 8, or starting with seed 1 if there is no input.
 */
#include "client/app/LevelWords.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "engine/scene/Component.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

// Between two levels: one land follows the other.
class NextLand : public Engine::Component {
public:
    void Update() override {
        SceneSwitcher& scenes = *SceneSwitcher::Instance();
        scenes.Reset();
        scenes.LevelGenInput = MakeLevelInput(scenes.LevelGenInput ? scenes.LevelGenInput->Seed + 1 : 1);
        scenes.DeepModeLevelGenInput.reset();
        scenes.LoadLevel();
    }
};

ENGINE_COMPONENT(NextLand);

}  // namespace Gushmere::Client
