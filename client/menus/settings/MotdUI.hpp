#pragma once
#include <string>
#include <vector>

#include "client/online/MultiplayerManager.hpp"
#include "engine/scene/Fields.hpp"
#include "engine/scene/Node.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// Shows messages from the server's host, one after another. Hidden if there are none.
class MotdUI : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, panel), (Engine::Child<Engine::Label>, messageText),
                     (Engine::Child<Engine::Label>, counterText), (float, nextMessageDelay, 5))

    void Start() override;
    void Update() override;

private:
    void ShowMessage(size_t index);

    std::vector<Models::MotdItem> motdItems;
    size_t currentIndex = 0;
    float nextMessageTimer = 0;
};

}  // namespace Gushmere::Client
