/*
 * Shows one message at a time about the result of a save. ShowSaveAnim replaces an older message
 * and picks the text key once the cloud promise settles. Slide then holds the message back until
 * the town scene is active and no file is being written, moves it in and out, and destroys its
 * node.
 */
#include "client/campaign/GameSaveAnim.hpp"

#include <algorithm>

#include "client/foundation/running/SceneNames.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/online/CloudSaver.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "engine/app/App.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(GameSaveAnim);

void GameSaveAnim::ShowSaveAnim(bool isSaved, const Engine::Promise<>& cloud) {
    Engine::Node& overlay = GetRunningApp().GetOverlay().GetRoot();
    for (GameSaveAnim* older : overlay.GetAllBelow<GameSaveAnim>()) older->GetNode().Destroy();
    auto& note = overlay.AddTemplate<GameSaveAnim>("Prefabs/GameSavePopup");
    if (!isSaved) return note.PlaySaveAnimation("progress_not_saved");
    const bool hasCloud = CloudSaver::Instance()->HasCloud();
    cloud
        .Then(note, [&note, hasCloud] { note.PlaySaveAnimation(hasCloud ? "progress_saved_cloud" : "progress_saved"); })
        .Catch(note, [&note](const std::exception&) { note.PlaySaveAnimation("progress_saved_nocloud"); });
}

Engine::Routine GameSaveAnim::Slide(const char* textKey) {
    constexpr float Sliding = 0.3f, Standing = 0.7f;
    const auto isInTown = [this] {
        const Engine::Scene* town = GetApp().FindScene(SceneNames::TownSceneName);
        return town && town->IsActive();
    };
    const SavefileHelper& saves = *SavefileHelper::Instance();
    while (!isInTown() || saves.IsWriting()) co_await Engine::NextFrame{};
    // A write can still fail after isSaved was passed as true, so the result on disk overrides the
    // key chosen earlier.
    if (saves.HasFailedWrites()) textKey = "progress_not_saved";
    text->Text = Localization::GetString(textKey);  // set only now, since the language may have changed while waiting
    const float height = rect->GetSize().Y;
    // The whole run takes 2 * 0.3 + 0.7 = 1.3 seconds. At 0.15 and at 1.15 seconds, part is 0.5,
    // which gives half the height; from 0.3 to 1 second it is at least 1 and is cut to 1.
    for (float time = 0; time < 2 * Sliding + Standing; time += GetClock().RealDelta) {
        const float part = std::min(time, 2 * Sliding + Standing - time) / Sliding;
        rect->SetPosition({0, height * std::min(part, 1.f)});
        co_await Engine::NextFrame{};
    }
    GetNode().Destroy();
}

}  // namespace Gushmere::Client
