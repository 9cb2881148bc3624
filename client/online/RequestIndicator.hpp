#pragma once
#include "client/online/RequestHelper.hpp"
#include "engine/scene/Component.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// Shows that the game is waiting for a server, and after 4 seconds also with a text. There is one for all scenes.
class RequestIndicator : public Engine::Component {
public:
    GUSHMERE_MEMBERS((float, minDisplaySeconds, 0.6f),  // so that it doesn't just flash up
                     (Engine::Child<Engine::Label>, requestNotification), (Engine::Child<Engine::Node>, animation))

    void RequestStarted(const RequestHelper& options);  // call it for every request; the end is detected automatically
    void Created() override;
    void Update() override;

private:
    std::string GetMessage(double elapsed) const;
    double lastRequestStart = 0;
    int lastRequestTimeout = 0, lastRequestRetries = 0;
};

}  // namespace Gushmere::Client
