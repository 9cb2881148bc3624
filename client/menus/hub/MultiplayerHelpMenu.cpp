#include "client/menus/hub/MultiplayerHelpMenu.hpp"

#include <fmt/format.h>

#include "client/foundation/texts/Localization.hpp"
#include "client/online/MultiplayerManager.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(MultiplayerHelpMenu);

void MultiplayerHelpMenu::Created() {
    for (size_t i = 0; i < pages.size(); ++i) {
        Engine::Node& indicator = IndicatorBallContainer->AddTemplate("menus/hub/page_indicator", "PageIndicator");
        indicatorActiveImages.emplace_back(*indicator.Find("ActiveImage"));
    }
    Listen(leftButton->Clicked, [this] { ShowPage(page - 1); });
    Listen(rightButton->Clicked, &MultiplayerHelpMenu::OnPressNext);
    Listen(confirmButton->Clicked, &MultiplayerHelpMenu::OnPressNext);
}

// The last page explains how to start a server for friends. Players who have joined one don't need it.
size_t MultiplayerHelpMenu::CountPages() const {
    return pages.size() - (MultiplayerManager::Instance()->BaseURL == InternalServerAddress ? 0 : 1);
}

void MultiplayerHelpMenu::OnPressNext() {
    if (page + 1 < CountPages()) return ShowPage(page + 1);
    Finished.Raise(*this, 0);
}

void MultiplayerHelpMenu::ShowPage(size_t index) {
    page = index;
    for (size_t i = 0; i < pages.size(); ++i) {
        pages[i]->SetActive(i == index);
        indicatorActiveImages[i]->SetActive(i == index);
        indicatorActiveImages[i]->GetParent()->SetActive(i < CountPages());
    }
    text->Text = Localization::GetString(fmt::format("mp_help_{}", index + 1));
    const bool isLast = index + 1 == CountPages();
    leftButton->Interactable = index > 0;
    rightButton->Interactable = IsFirstTimeTutorial || !isLast;
    confirmButton->GetNode().SetActive(IsFirstTimeTutorial && isLast);
}

}  // namespace Gushmere::Client
