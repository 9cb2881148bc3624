#pragma once
#include <memory>
#include <string>

#include "server/GameServer.hpp"

namespace Gushmere::Server {

// A game server for the network. It uses HTTPS with its own key, or plain HTTP if the settings require it.
class WebServer {
public:
    WebServer(GameServer& server, int port);  // port 0 chooses a free one; throws if the port is in use
    ~WebServer();
    int Port() const;

private:
    struct Inner;
    std::unique_ptr<Inner> inner;
};

}  // namespace Gushmere::Server
