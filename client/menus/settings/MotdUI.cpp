#include <algorithm>
#include <vector>

#include "base/Log.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/online/MultiplayerManager.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// Shows messages from the server's host, one after another. Hidden if there are none.
class MotdUI : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, panel), (Engine::Child<Engine::Label>, messageText),
                     (Engine::Child<Engine::Label>, counterText), (float, nextMessageDelay, 5))

    void Start() override {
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

    void Update() override {
        if (motdItems.empty()) return;
        nextMessageTimer -= GetClock().Delta;
        if (nextMessageTimer <= 0) ShowMessage((currentIndex + 1) % motdItems.size());
    }

private:
    void ShowMessage(size_t index) {
        currentIndex = index;
        messageText->Text = motdItems.at(index).Message;
        counterText->Text = std::to_string(index + 1) + "/" + std::to_string(motdItems.size());
        nextMessageTimer = nextMessageDelay;
    }

    std::vector<Models::MotdItem> motdItems;
    size_t currentIndex = 0;
    float nextMessageTimer = 0;
};
ENGINE_COMPONENT(MotdUI);

}  // namespace Gushmere::Client
