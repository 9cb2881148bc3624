#include "client/tutorials/TutorialReplayWindow.hpp"

#include <algorithm>
#include <exception>
#include <utility>

#include "base/Log.hpp"
#include "client/level/CameraController.hpp"
#include "client/level/ClipLevel.hpp"
#include "client/level/LevelScript.hpp"
#include "engine/app/App.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(TutorialReplayWindow);

// Controls the camera of a clip. A zoom of 1 shows the whole width of the level.
class TutorialReplayCameraController : public CameraController {
public:
    void Look() {
        const TutorialReplayData& clip = GetLevelScript().ReplayData;
        cameraZoomedOutHeight = static_cast<float>(targetAssetHeight) / pixelsToUnits * 0.5f;
        cameraZoomedOutWidth = cameraZoomedOutHeight * 16 / 9;
        GetCamera().HalfHeight = cameraZoomedOutHeight * clip.CameraZoom;
        GetNode().SetPosition(clip.CameraPosition);
    }

    void Start() override {}
    void LateUpdate() override {}
};
ENGINE_COMPONENT(TutorialReplayCameraController);

void TutorialReplayWindow::SetReplayData(const TutorialReplayData* clip) {
    if (clip == replayData) return;
    Disabled();
    replayData = clip;
    recorded.reset();
}

void TutorialReplayWindow::SetReplayData(const TutorialReplayData& cut, RecordedLevel recording) {
    Disabled();
    ownCut = cut;
    replayData = &ownCut;
    recorded = std::move(recording);
}

void TutorialReplayWindow::Update() {
    do {
        PrepareNext();
    } while (!scene && HasClip());  // prepares the clip's first run within one frame, later runs gradually
}

// Prepares a small part of the clip's next repetition, so that no frame takes long.
void TutorialReplayWindow::PrepareNext() {
    if (!HasClip()) return;
    if (nextScene) {
        if (WakeNext() && (isOver || !scene)) InitReplay();
        return;
    }
    try {
        PrepareLevel();
    } catch (const std::exception& error) {
        constexpr Base::Log log("TutorialReplayWindow");
        log.Error("The clip \"{}\" can't be shown: {}", replayData->ReplayData, error.what());
        replayData = nullptr;
    }
}

void TutorialReplayWindow::Disabled() {
    if (scene) scene->Close();
    scene = nullptr;
    DropNext();
}

void TutorialReplayWindow::DropNext() {
    if (nextScene) nextScene->Close();
    nextScene = nullptr;
    nextLevel = nullptr;
    asleep.clear();
}

void TutorialReplayWindow::PrepareLevel() {
    constexpr int TicksPerFrame = 60;
    if (!nextLevel) {
        nextLevel =
            recorded ? std::make_shared<ClipLevel>(*replayData, *recorded) : std::make_shared<ClipLevel>(*replayData);
    } else if (nextLevel->Prepare(TicksPerFrame)) {
        LoadNext();
    }
}

void TutorialReplayWindow::LoadNext() {
    const int width = std::max(16, static_cast<int>(GetNode().GetRect().Width() * RenderScale));
    if (!picture || picture->Width != width) {
        picture = std::make_shared<Engine::RenderTarget>(width, width * 9 / 16, 4);
    }
    nextScene = &GetApp().OpenScene("clip", false);
    nextScene->Target = picture.get();
    // The picture must exist as long as the scene draws into it.
    nextScene->Members.Add<std::shared_ptr<Engine::RenderTarget>>(picture);
    auto& level = nextScene->Find("level")->Require<LevelScript>();
    level.IsShowMeReplay = true;
    level.ReplayData = *replayData;
    level.PreparedClip = std::exchange(nextLevel, nullptr);
    Listen(level.LevelResetEvent, [this] { isOver = true; });
    nextScene->Find("hud")->SetActive(replayData->ShowHud);
    nextScene->SetPaused(true);
    // Deactivates everything on the land. The nodes are then activated one by one, because drawing all of them at once
    // would take too long.
    const Engine::Node& land = *nextScene->Find("land");
    for (size_t i = 0; i < land.ChildCount(); ++i) {
        land.GetChild(i).SetActive(false);
        asleep.emplace_back(land.GetChild(i));
    }
    std::ranges::reverse(asleep);
}

// Prepares the clip's next repetition by activating one more node per call. Returns true when all nodes are active.
bool TutorialReplayWindow::WakeNext() {
    if (!nextScene->IsActive()) {
        nextScene->SetActive(true);
        // Hides the clip's next repetition while its nodes are being activated. The window keeps showing the previous
        // one.
        nextScene->Find("camera")->SetActive(false);
        return false;
    }
    if (asleep.empty()) return true;
    asleep.back()->SetActive(true);
    asleep.pop_back();
    return false;
}

void TutorialReplayWindow::InitReplay() {
    if (scene) scene->Close();
    scene = std::exchange(nextScene, nullptr);
    scene->Find("camera")->SetActive(true);
    // The camera must be in position before the first picture is drawn.
    scene->Find<TutorialReplayCameraController>("camera")->Look();
    scene->SetPaused(false);
    isOver = false;
    GetNode().Require<Engine::Image>().Picture = picture->GetSprite();
}

}  // namespace Gushmere::Client
