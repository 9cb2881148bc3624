#pragma once
#include <memory>
#include <optional>
#include <vector>

#include "client/foundation/content/RecordedLevel.hpp"
#include "client/foundation/widgets/ClipWindow.hpp"
#include "client/level/CameraController.hpp"
#include "engine/render/Image.hpp"
#include "engine/scene/Scene.hpp"

namespace Gushmere::Client {

class ClipLevel;

// On an Image, in which a show-me clip plays again and again while it is shown: a second level, in a scene of its own.
// The next round is made meanwhile, a little in each frame.
//
//   replayWindow->SetReplayData(&tip.Replay);
//
// A recording that lies in no file yet is given with its cut.
class TutorialReplayWindow : public ClipWindow {
public:
    GUSHMERE_MEMBERS((float, RenderScale, 1))  // pixels of the picture for each unit of width

    void SetReplayData(const TutorialReplayData* clip) override;
    void SetReplayData(const TutorialReplayData& cut, RecordedLevel recording);  // always begins anew
    void Update() override;
    void Disabled() override;

private:
    void PrepareNext();
    void PrepareLevel();
    void LoadNext();
    bool WakeNext();
    void InitReplay();
    void DropNext();

    bool HasClip() const { return replayData && (recorded || replayData->IsSet()); }

    const TutorialReplayData* replayData = nullptr;
    TutorialReplayData ownCut;
    std::optional<RecordedLevel> recorded;
    std::shared_ptr<Engine::RenderTarget> picture;
    Engine::Handle<Engine::Scene> scene, nextScene;  // the latter comes to life unseen, node by node
    std::vector<Engine::Handle<Engine::Node>> asleep;
    std::shared_ptr<ClipLevel> nextLevel;
    bool isOver = false;
};

// Looks where the clip says. The whole width of a level is a zoom of 1.
class TutorialReplayCameraController : public CameraController {
public:
    void Look();
    void Start() override {}
    void LateUpdate() override {}
};

}  // namespace Gushmere::Client
