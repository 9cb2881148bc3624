#pragma once
#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "client/foundation/content/RecordedLevel.hpp"
#include "core/level/Level.hpp"
#include "engine/maths/Geometry.hpp"

namespace Gushmere::Client {

// Cuts a clip out of a played level: which ticks, what the camera sees, how fast. It knows no panel; `Options` is what
// one edits. A saved clip is one of the game's at once: a tip that names it shows it.
class TutorialReplayMaker {
public:
    explicit TutorialReplayMaker(std::filesystem::path contentFolder) : content(std::move(contentFolder)) {}

    std::string FileName;
    TutorialReplayData Options;  // not yet the clip's

    void StoreReplay(const Gushmere::Level& level);
    void SaveReplay();
    void OpenReplay();
    // The clip with these options, to be watched. Nothing if there is none.
    struct Preview {
        TutorialReplayData Cut;
        RecordedLevel Recording;
    };
    std::optional<Preview> showReplay();

    bool HasReplay() const { return recorded != nullptr; }
    const TutorialReplayData& GetReplayData() const { return replayData; }

    // What it has to say or to ask.
    struct Popup {
        std::string Text;
        bool HasCancelButton = false;
        std::function<void()> OkCallback;
    };
    const std::optional<Popup>& GetPopup() const { return popup; }
    void PressOk();
    void ClosePopup() { popup.reset(); }

    // What a clip's camera sees of the level's world.
    static Engine::Rect GetFrame(const TutorialReplayData& cut);

private:
    bool ApplyChanges();
    void OpenPopup(bool hasCancelButton, std::string text, std::function<void()> okCallback = {});

    std::filesystem::path content;
    TutorialReplayData replayData;
    std::shared_ptr<const Gushmere::ReplayData> recorded;  // the level's own, which may go on
    int price = 0;
    std::optional<Popup> popup;
};

}  // namespace Gushmere::Client
