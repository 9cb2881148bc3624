/*
 * Prepares the levels in which rows of objects are shown, and points the camera at them. Show
 * loads a level, hides parts of it and calls the row's Fill, which sets frame, adds objects and
 * calls TakePicture. Clear makes room for another row in the same level.
 */
#include "tools/gallery/game/level/Objects.hpp"

#include <algorithm>

#include "client/level/CameraController.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

namespace Gallery {

// A static inside the function is created on the first call, so OBJECTS rows can register their
// kinds from any file, whatever order the files' globals are initialised in.
std::vector<std::string>& GetShownKinds() {
    static std::vector<std::string> kinds;
    return kinds;
}

void Objects::Show(Stage& where, const ObjectsOptions& options) {
    stage = &where;
    for (const char* look : {"fertile", "snow"}) {
        province = options.IsDeep ? "deepmode" : look;
        scene = &PlayLevel(where, province, 0, options.Rules);
        TheLevel().Data().Money = Fix64(30000);
        for (const char* part : {"hud", "upgrades", "balloons"}) scene->Find(part)->SetActive(false);
        if (!options.ShowsLand) {
            for (const char* part : {"land/lava", "land/rocks"}) scene->Find(part)->SetActive(false);
            Engine::Node& views = LevelScript::Of(*scene).GetNode();
            for (size_t i = 0; i < views.ChildCount(); ++i) views.GetChild(i).SetActive(false);
        }
        Fill();
        if (options.IsDeep) return;
    }
}

void Objects::TakePicture(const std::string& state, float seconds) {
    CameraController& camera = CameraController::Of(*scene);
    const Engine::Rect seen = camera.GetCamera().GetView();
    camera.isZoomedIn = true;  // keeps the camera in place, as far as the ground is open
    const bool isClosed = frame.Min.Y < camera.groundHeight && !TheLevel().Data().ShowsWholeGround;
    if (isClosed) TheLevel().CheatShowGround();
    // Zooms by the larger ratio so that the whole frame fits: 1.5 times the view's width at equal
    // height gives 1.5.
    camera.GetCamera().HalfHeight *= std::max(frame.Width() / seen.Width(), frame.Height() / seen.Height());
    camera.GetNode().SetPosition(frame.Centre());
    stage->Hand.Wait(seconds);
    stage->Save(state.empty() ? province : province + "-" + state);
}

void Objects::Clear() {
    for (const auto& node : shown) {
        if (node) node->Destroy();
    }
    shown.clear();
}

// For 4 objects 50 apart this gives -75, -25, 25 and 75, a row centred on 0.
Fix32 Objects::GetPlace(int number, int count, int apart) { return Fix32((2 * number - count + 1) * apart / 2); }

}  // namespace Gallery
