#include "client/foundation/popups/Questions.hpp"

#include "client/foundation/running/PromiseTimer.hpp"
#include "client/foundation/running/SceneNames.hpp"
#include "client/foundation/widgets/DeactivateWithEscape.hpp"
#include "engine/scene/Scene.hpp"

namespace Gushmere::Client {

bool IsCalm() {
    const auto isOpen = [](const char* name) {
        const Engine::Scene* scene = GetRunningApp().FindScene(name);
        return scene && scene->IsActive();
    };
    if (isOpen(SceneNames::StartupSceneName) || isOpen(SceneNames::MenuSceneName)) return true;
    // The town's auctions and games would go on behind a popup.
    return isOpen(SceneNames::TownSceneName) && !DeactivateWithEscape::AnyInStack();
}

Engine::Promise<> WaitForCalm() {
    if (IsCalm()) return Engine::Promise<>::Resolved();
    return PromiseTimer::Instance()->WaitUntil(Engine::NoOwner, [](const auto&) { return IsCalm(); });
}

Engine::Promise<bool> AskPlayer(const Engine::PromiseOwner& owner, GlobalPopupConfig popup) {
    Engine::Promise<bool> answer;
    popup.OkButtonCallback = {owner, [answer]() mutable { answer.Resolve(true); }};
    popup.CancelButtonCallback = {owner, [answer]() mutable { answer.Resolve(false); }};
    const Engine::Handle<GlobalPopup> shown = GlobalPopup::Display(std::move(popup));
    for (const auto& button : {shown->okButton, shown->cancelButton}) {
        Engine::Node& node = button->GetNode();
        node.SetSize({350, node.GetSize().Y});
    }
    PromiseTimer::Instance()
        ->WaitWhile(owner, [shown](const auto&) { return static_cast<bool>(shown); })
        .Then(owner, [answer]() mutable {
            if (!answer.IsSettled()) answer.Reject(UnansweredError());
        });
    return answer;
}

}  // namespace Gushmere::Client
