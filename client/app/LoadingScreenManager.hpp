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

// Covers the change between two scenes and shows tips meanwhile. SceneSwitcher opens it. If the next scene depends on
// requests, add them first:
//
//   LoadingScreenManager::Instance().AddLoadingPromise([] { return server.AskForLevel(); });
//   SceneSwitcher::Instance()->LoadSingleGame();
//
// The function is called after the scene change has reset HandOver, so it can set the level. If the request fails, the
// player gets a message and returns to the previous scene.
class LoadingScreenManager : public Engine::Component {
public:
    GUSHMERE_MEMBERS((float, spinnerSpeed, 100),  // the speed of the loading indicator, in degrees per second
                     (float, spinnerSpeedSmall, 100), (Engine::Child<Engine::Node>, spinnerImage),
                     (Engine::Child<Engine::Node>, spinnerImageSmall), (Engine::Child<Engine::Node>, loadingObject),
                     (Engine::Child<Engine::Button>, continueObject),
                     (Engine::Child<Engine::Node>, tip),  // the node with the tip and its frame
                     (Engine::Child<TipPicture>, picture), (Engine::Child<Engine::Label>, nameText),
                     (Engine::Child<Engine::Label>, bodyText))

    static LoadingScreenManager& Instance();
    static bool IsShown();            // whether the loading screen is open, because the scene is changing
    static bool SkipLoadingScreen();  // the player's setting to skip tips and open scenes at once

    using PromiseFactory = std::function<Engine::Promise<>()>;
    void AddLoadingPromise(PromiseFactory factory) { promisesToExecute.push_back(std::move(factory)); }

    void Load(std::string scene);  // opens a scene; replaces one that is still being loaded
    static void Deactivate();      // closes the loading screen if it is shown, and runs OnSceneLoadedActions once
    std::vector<std::function<void()>> OnSceneLoadedActions;  // for other editions
    void ShowTip(const Tip* shown);

    void Created() override { Listen(continueObject->Clicked, &LoadingScreenManager::OpenLoadedScene); }
    void Update() override;

private:
    Engine::Routine LoadScene(std::string name);
    void CheckLoaded(bool isLoaded);
    void OpenLoadedScene();
    void Leave(std::exception_ptr failure);
    void LeaveWithResult(const std::exception& error);

    std::vector<PromiseFactory> promisesToExecute;
    Engine::RoutineHandle loading;
    Engine::Handle<Engine::Scene> loaded;
};

}  // namespace Gushmere::Client
