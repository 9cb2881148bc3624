#pragma once
#include <functional>
#include <optional>
#include <string>
#include <utility>

#include "client/foundation/content/GuyMapping.hpp"
#include "engine/async/Promise.hpp"
#include "engine/maths/Geometry.hpp"
#include "engine/scene/Handle.hpp"

namespace Gushmere::Client {

// A speech: somebody walks in, speaks, and leaves when the player has answered. Set the necessary fields and pass it to
// the scene's GuyManager.
struct GuyDialog {
    using Callback = std::function<void()>;

    GuyDialog(std::string guyID, Engine::Vec2 spawn, Engine::Vec2 target, Engine::PromiseOwner owner = Engine::NoOwner)
        : GuyID(std::move(guyID)), Spawn(spawn), Target(target), Owner(std::move(owner)) {}

    std::string GuyID;           // an entry in content/guys.json
    Engine::Vec2 Spawn, Target;  // positions in the world
    Engine::PromiseOwner Owner;  // no callback is called after this object was destroyed
    std::string Dialog;  // translated; if it is empty, the figure only walks in and stays until the dialog is closed

    Callback StartWalkCallback;  // called when the figure begins to walk
    Callback OnOpenCallback;     // called when the figure has arrived, before its text appears
    Callback OkButtonCallback;   // OkButtonCallback and CancelButtonCallback are called before the dialog closes.
    Callback CancelButtonCallback;
    Callback CloseDialogCallback;  // called whichever way the dialog was closed
    Callback EndWalkCallback;      // called when the figure has left

    bool PauseGame = false;  // pauses the game while the panel is open
    bool HasOkButton = false;
    bool HasCancelButton = false;
    bool ZoomOut = false;
    bool UnselectBuyButtons = false;
    // Lets the player continue to build during the speech, until OK is pressed or time is fast-forwarded.
    bool AllowsWork = false;
    bool WalkGuy = true;                   // if false, only the panel is shown, without a figure
    bool UseSecondaryPanel = false;        // shows the text in the scene's second speech panel, if there is one
    Engine::Handle<Engine::Node> Mouth;    // the speaker's mouth; only used if WalkGuy is false
    Engine::Handle<Engine::Node> Subject;  // the object that the speech explains; clicking it doesn't press OK
    // The object that the speech asks the player to click. The click doesn't close the text.
    std::function<Engine::Node*()> Asked;
    std::function<bool()> IsDone;           // ends the speech when it returns true, or when the player has answered
    std::function<bool()> IsStillRelevant;  // called before the speech begins; false cancels the speech
    std::function<std::string()> GetUpdatedText;  // returns an updated text before the speech begins
    bool Stays = false;                           // the speaker stays until GuyManager::DismissSpeaker is called
    bool AlwaysLast = false;                      // waits until only dialogs with this flag are left
    bool IsIntroduction = false;                  // introduces the speaker; skipped if the player already knows them
    float WalkSpeedFactor = 1;                    // multiplies the walking speed
    float Scale = 1;                              // the size of the figure; smaller in the distance
    std::optional<Engine::Vec2> Exit;             // where the speaker goes after the speech; empty: back to Spawn

    // Returns whether the speech pauses the game and can only be confirmed.
    bool IsMessageOnly() const { return PauseGame && HasOkButton && !HasCancelButton; }

    const GuyMap* Guy = nullptr;  // the speaker's entry in GuyMapping; set by GuyManager
};

}  // namespace Gushmere::Client
