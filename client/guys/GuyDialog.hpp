#pragma once
#include <functional>
#include <optional>
#include <string>
#include <utility>

#include "client/foundation/content/GuyMapping.hpp"
#include "engine/async/Promise.hpp"
#include "engine/maths/Geometry.hpp"
#include "engine/scene/Handle.hpp"

namespace Engine {
class Node;
}

namespace Gushmere::Client {

// What somebody has to say: he walks in, speaks, and walks out when the player has answered. Fill in what you need and
// hand it to the scene's GuyManager.
struct GuyDialog {
    using Callback = std::function<void()>;

    GuyDialog(std::string guyID, Engine::Vec2 spawn, Engine::Vec2 target, Engine::PromiseOwner owner = Engine::NoOwner)
        : GuyID(std::move(guyID)), Spawn(spawn), Target(target), Owner(std::move(owner)) {}

    std::string GuyID;           // of content/guys.json
    Engine::Vec2 Spawn, Target;  // places of the world
    Engine::PromiseOwner Owner;  // once it is destroyed, no callback is called
    std::string Dialog;          // localized; none: he only walks in, and stays until something closes the dialog

    Callback StartWalkCallback;  // he comes
    Callback OnOpenCallback;     // he has arrived, the panel opens next
    Callback OkButtonCallback;   // these two run before the dialog closes
    Callback CancelButtonCallback;
    Callback CloseDialogCallback;  // however it was closed
    Callback EndWalkCallback;      // he is gone

    bool PauseGame = false;  // the game stands while the panel is open
    bool HasOkButton = false;
    bool HasCancelButton = false;
    bool ZoomOut = false;
    bool UnselectBuyButtons = false;
    bool LetsWork = false;  // on the land the player builds on meanwhile, until OK, or until he lets time fly
    bool WalkGuy = true;    // false: only the panel is seen
    Engine::Handle<Engine::Node> Mouth;    // then: where the words of somebody come from who is there already
    Engine::Handle<Engine::Node> Subject;  // what he speaks of: a touch there is no OK
    std::function<Engine::Node*()> Asked;  // what he asks for can be pressed, and his words stay
    std::function<bool()> IsDone;          // until then, or until the player has answered
    std::function<bool()> MaySpeak;        // asked when his turn comes: what he waited with may be out of date
    std::function<std::string()> Renew;    // then: what he says by now
    bool Stays = false;                    // afterwards he waits where he stands, for more to say: GuyManager::SendOff
    bool AlwaysLast = false;               // waits until no other kind is left
    bool IsIntroduction = false;           // who turns to him meanwhile needs none
    float Haste = 1;                       // some walk faster
    std::optional<Engine::Vec2> Exit;      // where he leaves to, if not to where he came from

    // The game stands until he has heard an OK, and nothing else can be pressed.
    bool IsOnlyTold() const { return PauseGame && HasOkButton && !HasCancelButton; }

    const GuyMap* Guy = nullptr;  // the manager fills it in
};

}  // namespace Gushmere::Client
