#pragma once
#include <memory>

#include "client/devtools/Panels.hpp"
#include "client/devtools/clips/TutorialReplayMaker.hpp"
#include "engine/scene/Handle.hpp"
#include "engine/scene/Node.hpp"

namespace Gushmere::Client {

// Creates clips from the current level: see TutorialReplayMaker.
class ClipPanel : public Panel {
public:
    ClipPanel();
    ~ClipPanel() override;
    void Draw() override;
    Engine::Vec2 GetSize() const override { return {500, 470}; }

    const std::shared_ptr<TutorialReplayMaker> Maker;
    void ToggleOptions() { isShowingOptions = !isShowingOptions; }
    void Watch();  // plays the clip in the lower right corner of the screen

private:
    void ShowFrame(Engine::Scene& level);
    void DrawFile();
    void DrawOptions();
    void DrawPopup();

    Engine::Handle<Engine::Node> frame, picture;
    bool isShowingOptions = true;
};

}  // namespace Gushmere::Client
