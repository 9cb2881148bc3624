#pragma once
#include <exception>
#include <functional>
#include <string>
#include <vector>

#include "client/foundation/content/Tip.hpp"
#include "client/foundation/widgets/TipPicture.hpp"
#include "engine/async/Promise.hpp"
#include "engine/render/Image.hpp"
#include "engine/scene/Component.hpp"
#include "engine/scene/Scene.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// Lies over the change from one scene to the next and gives advice meanwhile. SceneSwitcher shows it. What the next
// scene can't open without is queued first:
//
//   LoadingScreenManager::Instance().AddLoadingPromise([] { return server.AskForLevel(); });
//   SceneSwitcher::Instance()->LoadSingleGame();
//
// The promise is asked for after the loader's reset, so it may hand over the level. If it fails, the player is told and
// goes back to where he came from.
class LoadingScreenManager : public Engine::Component {
public:
    GUSHMERE_MEMBERS((float, spinnerSpeed, 100),  // degrees a second
                     (float, spinnerSpeedSmall, 100), (Engine::Child<Engine::Node>, spinnerImage),
                     (Engine::Child<Engine::Node>, spinnerImageSmall), (Engine::Child<Engine::Node>, loadingObject),
                     (Engine::Child<Engine::Button>, continueObject),
                     (Engine::Child<Engine::Node>, tip),  // all that frames it
                     (Engine::Child<TipPicture>, picture), (Engine::Child<Engine::Label>, nameText),
                     (Engine::Child<Engine::Label>, bodyText))

    static LoadingScreenManager& Instance();
    static bool IsShown();            // somebody is on his way already
    static bool SkipLoadingScreen();  // the player's wish: no advice, and the scene opens by itself

    using PromiseFactory = std::function<Engine::Promise<>()>;
    void AddLoadingPromise(PromiseFactory factory) { promisesToExecute.push_back(std::move(factory)); }

    void Load(std::string scene);  // instead of what it was loading
    static void Deactivate();      // if it is there
    void ShowTip(const Tip* shown);

    void Created() override;
    void Update() override;

private:
    Engine::Routine LoadScene(std::string name);
    void CheckLoaded(bool isLoaded);
    void OpenLoadedScene();
    void Leave(std::exception_ptr failure);
    void LeaveWithResult();

    bool opensByItself = false;
    std::vector<PromiseFactory> promisesToExecute;
    Engine::RoutineHandle loading;
    Engine::Handle<Engine::Scene> loaded;
};

}  // namespace Gushmere::Client
