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

// Creates a clip from a played level: which ticks it shows, what the camera sees, and how fast it runs. It has no user
// interface; panels edit `Options`. A saved clip is available in the game at once.
class TutorialReplayMaker {
public:
    explicit TutorialReplayMaker(std::filesystem::path contentFolder) : content(std::move(contentFolder)) {}

    std::string FileName;
    TutorialReplayData Options;  // the clip that is being edited, before it is saved

    void StoreReplay(const Gushmere::Level& level);
    void SaveReplay();
    void OpenReplay();
    // The clip with the current options, for a preview. Empty if no level was played.
    struct Preview {
        TutorialReplayData Cut;
        RecordedLevel Recording;
    };
    std::optional<Preview> showReplay();

    bool HasReplay() const { return recorded != nullptr; }

    // A message or a question for the developer.
    struct Popup {
        std::string Text;
        bool HasCancelButton = false;
        std::function<void()> OkCallback;
    };
    const std::optional<Popup>& GetPopup() const { return popup; }
    void PressOk();
    void ClosePopup() { popup.reset(); }

    // Returns the area of the level's world that a clip shows.
    static Engine::Rect GetFrame(const TutorialReplayData& cut);

private:
    bool ApplyChanges();
    void OpenPopup(bool hasCancelButton, std::string text, std::function<void()> okCallback = {});

    std::filesystem::path content;
    TutorialReplayData replayData;
    std::shared_ptr<const Gushmere::ReplayData> recorded;  // the level's own recording, which may continue to grow
    int price = 0;
    std::optional<Popup> popup;
};

}  // namespace Gushmere::Client
