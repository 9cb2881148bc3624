#include "client/devtools/clips/TutorialReplayMaker.hpp"

#include <algorithm>
#include <cctype>
#include <nlohmann/json.hpp>

#include "base/Log.hpp"
#include "client/devtools/clips/ClipFiles.hpp"

namespace Gushmere::Client {

constexpr Base::Log log("TutorialReplayMaker");

static bool IsName(const std::string& name) {
    return !name.empty() && std::ranges::all_of(name, [](unsigned char c) {
        return c < 128 && (std::isalnum(c) || c == '_' || c == '-');
    });
}

// Reloads the list of clips. Windows that are showing a clip keep the old one.
static void ReloadClips() {
    auto& records = Contents::Instance()->Records;
    auto old = records.extract("clips");
    if (!old) return;
    old.key() = "clips before " + std::to_string(records.size());
    records.insert(std::move(old));
}

void TutorialReplayMaker::StoreReplay(const Gushmere::Level& level) {
    if (!level.Replay) return OpenPopup(false, "This level isn't recorded.");
    recorded = level.Replay;
    price = level.Data().EstatePrice;
    replayData = {};
    replayData.EndTick = level.Data().CurrentTick;
    Options = replayData;
}

bool TutorialReplayMaker::ApplyChanges() {
    if (!recorded) return false;
    if (Options.StartTick < 0 || Options.EndTick <= Options.StartTick) {
        OpenPopup(false, "A clip ends after it begins.");
        return false;
    }
    replayData = Options;
    return true;
}

std::optional<TutorialReplayMaker::Preview> TutorialReplayMaker::showReplay() {
    if (!ApplyChanges()) return {};
    return Preview{replayData, {std::make_shared<Gushmere::ReplayData>(*recorded), price}};
}

void TutorialReplayMaker::SaveReplay() {
    if (!ApplyChanges()) return;
    const std::string name = FileName;
    if (!IsName(name)) return OpenPopup(false, "A clip's name holds letters, digits, \"_\" and \"-\".");
    if (recorded->ReplayVersion != Gushmere::Level::LATEST_REPLAY_VERSION)
        return OpenPopup(false, "This level follows older rules, in which clips aren't shown.");
    TutorialReplayData cut = replayData;
    cut.ReplayData = name;
    const auto write = [this, cut, recording = ClipFiles::DescribeLevel(*recorded, price)] {
        try {
            ClipFiles::Write(content, cut, recording);
            ReloadClips();
        } catch (const std::exception& error) {
            log.Error("{} isn't saved: {}", cut.ReplayData, error.what());
            OpenPopup(false, std::string("The clip isn't saved: ") + error.what());
        }
    };
    if (!std::filesystem::exists(ClipFiles::GetRecordingFile(content, name))) return write();
    // The misspelling is required.
    OpenPopup(true, "A file with this name already exsists!\nPress OK to overwrite.", write);
}

void TutorialReplayMaker::OpenReplay() {
    // The misspelling is required.
    const std::string notFound = "No file with the name: " + FileName + " hase been found!";
    if (!IsName(FileName)) return OpenPopup(false, notFound);
    try {
        const std::vector<TutorialReplayData> cuts = ClipFiles::ReadCuts(content);
        const TutorialReplayData* cut = FindIn(cuts, &TutorialReplayData::ReplayData, FileName);
        if (!cut || !std::filesystem::exists(ClipFiles::GetRecordingFile(content, FileName)))
            return OpenPopup(false, notFound);
        RecordedLevel opened = ClipFiles::ReadRecording(content, FileName);
        recorded = std::move(opened.Data);
        price = opened.Price;
        Options = replayData = *cut;
    } catch (const std::exception& error) {
        log.Error("{} can't be opened: {}", FileName, error.what());
        OpenPopup(false, "The clip can't be opened: " + std::string(error.what()));
    }
}

void TutorialReplayMaker::OpenPopup(bool hasCancelButton, std::string text, std::function<void()> okCallback) {
    popup = Popup{std::move(text), hasCancelButton, std::move(okCallback)};
}

void TutorialReplayMaker::PressOk() {
    const auto callback = popup ? std::move(popup->OkCallback) : nullptr;
    ClosePopup();  // closes this popup first, because the callback may open another one
    if (callback) callback();
}

Engine::Rect TutorialReplayMaker::GetFrame(const TutorialReplayData& cut) {
    const Engine::Vec2 half{59.99737f * cut.CameraZoom, 33.75f * cut.CameraZoom};
    return {cut.CameraPosition - half, cut.CameraPosition + half};
}

}  // namespace Gushmere::Client
