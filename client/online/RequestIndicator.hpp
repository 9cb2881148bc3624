#pragma once
#include "client/online/RequestHelper.hpp"
#include "engine/scene/Component.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// Shows that a server is being asked; from 4 seconds on it says so in words. One lies over all scenes.
class RequestIndicator : public Engine::Component {
public:
    GUSHMERE_MEMBERS((float, minDisplaySeconds, 0.6f),  // so that it never just flashes up
                     (Engine::Child<Engine::Label>, requestNotification), (Engine::Child<Engine::Node>, animation))

    void RequestStarted(const RequestHelper& options);  // for every request; it looks at the client's count for the end
    void Created() override;
    void Update() override;

private:
    std::string GetMessage(double elapsed) const;
    double lastRequestStart = 0;
    int lastRequestTimeout = 0, lastRequestRetries = 0;
};

}  // namespace Gushmere::Client
