#include "client/tutorials/TutorialReplayWindow.hpp"

#include <algorithm>

#include "client/level/LevelScript.hpp"
#include "engine/app/App.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(TutorialReplayWindow);
ENGINE_COMPONENT(TutorialReplayCameraController);

void TutorialReplayWindow::SetReplayData(const TutorialReplayData* clip) {
    if (clip == replayData) return;
    replayData = clip;
    isOver = true;
}

void TutorialReplayWindow::Update() {
    if (replayData && replayData->IsSet() && (isOver || !scene)) InitReplay();
}

void TutorialReplayWindow::Disabled() {
    if (scene) scene->Close();
    scene = nullptr;
}

void TutorialReplayWindow::InitReplay() {
    const int width = std::max(16, static_cast<int>(GetNode().GetRect().Width() * RenderScale));
    if (!picture || picture->Width != width) {
        picture = std::make_shared<Engine::RenderTarget>(width, width * 9 / 16, 4);
        GetNode().Require<Engine::Image>().Picture = picture->GetSprite();
    }
    Disabled();
    isOver = false;
    scene = &GetApp().OpenScene("clip", false);
    scene->Target = picture.get();
    scene->Members.Add<std::shared_ptr<Engine::RenderTarget>>(picture);  // it is drawn into as long as the scene is
    scene->Find("hud")->SetActive(replayData->ShowHud);
    auto& level = scene->Find("level")->Require<LevelScript>();
    level.IsShowMeReplay = true;
    level.ReplayData = *replayData;
    Listen(level.LevelResetEvent, [this] { isOver = true; });
    scene->SetActive(true);
}

void TutorialReplayCameraController::Start() {
    const TutorialReplayData& clip = GetLevelScript().ReplayData;
    cameraZoomedOutHeight = static_cast<float>(targetAssetHeight) / pixelsToUnits * 0.5f;
    cameraZoomedOutWidth = cameraZoomedOutHeight * 16 / 9;
    GetCamera().HalfHeight = cameraZoomedOutHeight * clip.CameraZoom;
    GetNode().SetPosition(clip.CameraPosition);
}

}  // namespace Gushmere::Client
