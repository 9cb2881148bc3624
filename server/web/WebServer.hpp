#pragma once
#include <memory>
#include <string>

#include "server/GameServer.hpp"

namespace Gushmere::Server {

// A game server for the network, by HTTPS with a key of its own; without TLS where its settings say so.
class WebServer {
public:
    WebServer(GameServer& server, int port);  // 0: any that is free. Throws where the port is taken
    ~WebServer();
    int Port() const;

private:
    struct Inner;
    std::unique_ptr<Inner> inner;
};

}  // namespace Gushmere::Server
