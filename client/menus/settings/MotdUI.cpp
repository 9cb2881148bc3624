#include "client/menus/settings/MotdUI.hpp"

#include <algorithm>

#include "base/Log.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "engine/scene/Clock.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(MotdUI);

void MotdUI::Start() {
    panel->SetActive(false);
    MultiplayerManager::Instance()
        ->Ask(Endpoints::GetLatestMotd, {{"language", Localization::LanguageName}}, {}, {.ShowSpinner = false})
        .Then(this,
              [this](const Models::GetLatestMotd& answer) {
                  Base::Log("MotdUI").Info("received result {0} items", answer.MotdItems.size());
                  motdItems = answer.MotdItems;
                  std::erase_if(motdItems, [](const Models::MotdItem& item) {
                      return item.VisibleUntil <= DateTime::Now().Ticks;
                  });
                  for (Models::MotdItem& item : motdItems) std::ranges::replace(item.Message, '#', '\n');
                  if (motdItems.empty()) return;
                  panel->SetActive(true);
                  ShowMessage(0);
              })
        .Catch(this, [](const std::exception&) {});  // if the request fails, no messages are shown
}

void MotdUI::ShowMessage(size_t index) {
    currentIndex = index;
    messageText->Text = motdItems.at(index).Message;
    counterText->Text = std::to_string(index + 1) + "/" + std::to_string(motdItems.size());
    nextMessageTimer = nextMessageDelay;
}

void MotdUI::Update() {
    if (motdItems.empty()) return;
    nextMessageTimer -= GetClock().Delta;
    if (nextMessageTimer <= 0) ShowMessage((currentIndex + 1) % motdItems.size());
}

}  // namespace Gushmere::Client
