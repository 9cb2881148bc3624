#include "client/menus/hub/MultiplayerHelpMenu.hpp"

#include <fmt/format.h>

#include "client/foundation/texts/Localization.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(MultiplayerHelpMenu);

void MultiplayerHelpMenu::Created() {
    Listen(leftButton->Clicked, [this] { ShowPage(page - 1); });
    Listen(rightButton->Clicked, [this] { ShowPage(page + 1); });
    Listen(confirmButton->Clicked, [this] { Finished.Raise(*this, 0); });
}

void MultiplayerHelpMenu::ShowPage(int index) {
    const int count = static_cast<int>(pages.size());
    page = index;
    for (int i = 0; i < count; ++i) pages[static_cast<size_t>(i)]->SetActive(i == index);
    text->Text = Localization::GetString(fmt::format("mp_help_{}", index + 1));
    pageNumber->Text = fmt::format("{} / {}", index + 1, count);
    leftButton->Interactable = index > 0;
    rightButton->Interactable = index + 1 < count;
    confirmButton->GetNode().SetActive(IsFirstTimeTutorial);
}

}  // namespace Gushmere::Client
