#pragma once
#include "client/online/MultiplayerManager.hpp"

namespace Engine {
class HttpError;
}

namespace Gushmere::Client {

// A challenge's score that the server hasn't accepted yet. It lies on the disk until the server has it, or surely never
// will. The server books it once, however often it is sent.
class ScoreSender {
public:
    explicit ScoreSender(Engine::PromiseOwner owner) : owner(std::move(owner)) {}

    static bool IsWaiting(int challengeID);

    // The challenge of the day: a score of an earlier one comes too late and is forgotten. Call it again after a login.
    void Send(int challengeID);
    Base::Event<ScoreSender, int> Sent;  // it counts now, or never will

private:
    void Post();
    void TryLater();
    void TellIfLost(int earlier);

    Engine::PromiseOwner owner;
    int challenge = -1;
    int waits = 0;  // only the newest goes on
    float pause = 0;
    bool isUnderWay = false;
};

}  // namespace Gushmere::Client
