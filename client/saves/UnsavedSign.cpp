#include "client/saves/UnsavedSign.hpp"

#include <utility>

#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/popups/LoadingOverlay.hpp"
#include "client/foundation/running/PromiseTimer.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/saves/Save.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

static void AskToLeaveUnsaved(std::function<void()> leave) {
    struct Question {
        Engine::Handle<GlobalPopup> Open;
    };
    auto& question = GetRunningApp().Members.GetOrAdd<Question>();
    if (question.Open) question.Open->Destroy();
    GlobalPopupConfig config =
        GlobalPopupConfig::Question(Localization::GetString("unsaved_leave"), "unsaved_leave_yes", "unsaved_leave_no");
    config.HeaderText = Localization::GetString("unsaved_title");
    config.HighlightsOk = true;
    config.OkButtonCallback = {Engine::NoOwner, [leave = std::move(leave)] {
                                   leave();
                                   if (!GetRunningApp().IsRunning()) GetFileWriter().GiveUp();
                               }};
    question.Open = GlobalPopup::Display(std::move(config));
}

ENGINE_COMPONENT(UnsavedSign);

void UnsavedSign::Update() {
    SavefileHelper& saves = *SavefileHelper::Instance();
    rect->SetActive(saves.HasFailedWrites());
    saves.AnnounceConflicts();
}

void UnsavedSign::Leave(std::function<void()> leave) {
    SavefileHelper& saves = *SavefileHelper::Instance();
    if (saves.FinishWriting(Patience)) return leave();
    // Doesn't try again after waiting, because a disk that takes long to fail would then keep the player waiting.
    const auto isWriting = [&saves](const auto&) { return saves.IsWriting(); };
    const auto finish = [&saves, leave = std::move(leave)] {
        saves.HasFailedWrites() ? AskToLeaveUnsaved(leave) : leave();
    };
    if (!saves.IsWriting()) return finish();
    LoadingOverlay::During([&] {
        return PromiseTimer::Instance()->WaitWhile(Engine::NoOwner, isWriting);
    }).Then(Engine::NoOwner, finish);
}

}  // namespace Gushmere::Client
