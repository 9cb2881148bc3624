#pragma once
#include <memory>
#include <optional>
#include <vector>

#include "client/foundation/content/RecordedLevel.hpp"
#include "client/foundation/widgets/ClipWindow.hpp"
#include "engine/render/Image.hpp"
#include "engine/scene/Scene.hpp"

namespace Gushmere::Client {

class ClipLevel;

// Plays a clip repeatedly within the Image on the same node, as a second level in a separate scene. The next repetition
// is prepared in small steps while the current one is running.
//
//   replayWindow->SetReplayData(tip.GetReplay());
//
// A recording that isn't saved yet can be passed directly, together with the settings of the clip.
class TutorialReplayWindow : public ClipWindow {
public:
    GUSHMERE_MEMBERS((float, RenderScale, 1))  // pixels of the picture per unit of width

    void SetReplayData(const TutorialReplayData* clip) override;
    // Shows a recording that isn't saved yet. It always starts from the beginning.
    void SetReplayData(const TutorialReplayData& cut, RecordedLevel recording);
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
    Engine::Handle<Engine::Scene> scene, nextScene;  // `nextScene` is activated node by node while it is invisible
    std::vector<Engine::Handle<Engine::Node>> asleep;
    std::shared_ptr<ClipLevel> nextLevel;
    bool isOver = false;
};

}  // namespace Gushmere::Client
