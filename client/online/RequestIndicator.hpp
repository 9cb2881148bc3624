#pragma once
#include "client/online/RequestHelper.hpp"
#include "engine/scene/Component.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// Shows that the game is waiting for a server, and after 4 seconds also a text. All scenes share one indicator.
class RequestIndicator : public Engine::Component {
public:
    GUSHMERE_MEMBERS((float, minDisplaySeconds, 0.6f),  // long enough that the indicator doesn't just flash up
                     (Engine::Child<Engine::Label>, requestNotification), (Engine::Child<Engine::Node>, animation))

    // Must be called at the start of every request. The end of the request is detected automatically.
    void RequestStarted(const RequestHelper& options);
    void Created() override;
    void Update() override;

private:
    std::string GetMessage(double elapsed) const;
    double lastRequestStart = 0;
    int lastRequestTimeout = 0, lastRequestRetries = 0;
};

}  // namespace Gushmere::Client
