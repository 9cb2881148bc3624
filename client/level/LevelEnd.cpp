#include <algorithm>
#include <chrono>
#include <cmath>
#include <future>

#include "base/Log.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/level/CameraController.hpp"
#include "client/level/LastLevel.hpp"
#include "client/level/LessonLocks.hpp"
#include "client/level/LevelScript.hpp"
#include "client/level/PlacementMode.hpp"
#include "client/level/PlayedLevel.hpp"
#include "client/level/ground/GroundForegroundScript.hpp"
#include "engine/app/App.hpp"
#include "engine/render/Renderer.hpp"
#include "engine/scene/Scene.hpp"
#include "engine/ui/Canvas.hpp"

// Saves a level when the player leaves it, and records its result at the end.
namespace Gushmere::Client {

// Makes the ground accessible at all depths. By the end of a full lease it already is, but the player may have returned
// the lease early.
static void OpenGround(Level& level) {
    const LevelConfig& rules = level.Config();
    const Fix32 middle = rules.LevelHeight / 2, thick(100);
    level.Data().Ground.UncoverSquare({Fix32::Zero(), middle}, rules.LevelHalfWidth * 2, rules.LevelHeight, thick);
}

bool LevelScript::SaveLevelProgress(bool saveToCloud) {
    return LessonLocks::Of(GetScene()).Any(&LessonLock::Saving) || loadingError || level->Data().Done || HasOverrides ||
           played->SaveProgress(*level, saveToCloud);
}

// Saves after each command, and otherwise every few seconds of level time, so that fast-forwarding can't cost more
// progress than usual.
void LevelScript::SaveDuringLevel() {
    constexpr double LongestWait = 8;
    if (!level->ReplayRecordingEnabled) return;
    const int tick = level->Data().CurrentTick;
    const size_t commands = level->Replay->Commands.size();
    if (commands == saved.Commands && (tick - saved.Tick) * level->Config().TickDelay.Double() < LongestWait) return;
    SaveLevelProgress(false);
    saved = {tick, level->Replay->Commands.size()};
}

void LevelScript::Destroyed() {
    if (!level) return;
    SaveLevelProgress(false);
    if (!IsShowMeReplay && !GetApp().Members.IsEnding()) LastLevel::Instance()->Keep(*level);
}

void LevelScript::OnLastMonthEnded() {
    isFastForwarding = false;
    if (isReplaySkipping || IsShowMeReplay) return;
    SceneSwitcher& scenes = *SceneSwitcher::Instance();
    if (!IsReplay() && played->IsInitialTutorial) return scenes.LeaveFirstLesson();
    PlaySound("level/end");
    if (!IsReplay() && !HasOverrides) played->SaveResult(*level);
    // The scene is already closing if a server has refused the result.
    if (!GetScene().IsClosing()) StartRoutine(EndLevel());
}

Engine::Routine LevelScript::EndLevel() {
    GetScene().GetRoot().SetTouchable(false);  // clicks have no effect any more
    PlacementMode::Of(GetScene()).End();       // the screenshot mustn't show a building that isn't placed yet
    if (level->Stats) {
        Engine::Routine photo = RecordScreenshot();
        co_await photo;
        if (GetScene().IsClosing()) co_return;  // the scene closes if the server has refused the result
        if (!IsReplay()) played->UpdateSavedStats(*level->Stats);
    }
    SceneSwitcher::Instance()->FinishLevel(*level);
}

// Takes a picture of the whole land without the interface, prices and signs.
Engine::Routine LevelScript::RecordScreenshot() {
    isReplaySkipping = true;  // prevents sounds while the screenshot is taken
    OpenGround(*level);
    co_await Engine::NextFrame{};  // waits until the camera has updated
    isReplaySkipping = false;
    const CameraController& view = CameraController::Of(GetScene());
    const Engine::Camera& seen = view.GetCamera();
    const float halfHeight = seen.HalfHeight / view.zoomFactor();  // the player may have zoomed in
    const Engine::PixelRect pixels = seen.GetPixelRect();
    const int width = std::min(pixels.Width, static_cast<int>(std::lround(pixels.Height * 16 / 9.f)));
    Engine::RenderTarget target(width, pixels.Height, 4);
    Engine::Node& node = GetNode().AddChild("photographer");
    // Shows the whole depth, even if the lease ended before all of it was open.
    const float bottom = GushmereHelper::Of(GetScene()).ToWorldPosition({Fix32(0), level->Config().LevelHeight}).Y;
    node.SetWorldPosition({0, bottom + halfHeight});
    Engine::Camera& camera = node.Add<Engine::Camera>();
    camera.HalfHeight = halfHeight;
    camera.ClearColor = seen.ClearColor;
    camera.Target = &target;
    constexpr int Signs = 8;  // the layer of the signs, which the screenshot leaves out
    for (Engine::Canvas* sign : GetScene().GetRoot().GetAllBelow<Engine::Canvas>()) {
        if (sign->InWorld) sign->GetNode().SetRenderLayer(Signs);
    }
    for (GroundForegroundScript* earth : GetScene().GetRoot().GetAllBelow<GroundForegroundScript>()) {
        if (Engine::Node* dust = earth->GetNode().Find("falling")) dust->SetRenderLayer(Signs);
    }
    camera.SeenLayers &= ~(1 << Signs);
    co_await Engine::EndOfFrame{};
    // Compresses the picture on another thread, because that takes a third of a second.
    Engine::Renderer& renderer = GetApp().Renderer;
    auto packing = std::async(std::launch::async, [photo = renderer.Capture(target)] { return photo.ToPng(); });
    camera.Target = nullptr;
    camera.SetEnabled(false);
    node.Destroy();
    while (renderer.LoadsInBackground && packing.wait_for(std::chrono::seconds(0)) != std::future_status::ready)
        co_await Engine::NextFrame{};
    try {
        level->Stats->Screenshot = packing.get();
    } catch (const std::exception& error) {  // the report appears without a picture
        Base::Log("LevelScript").Error("The level's picture can't be taken: {}", error.what());
    }
}

}  // namespace Gushmere::Client
