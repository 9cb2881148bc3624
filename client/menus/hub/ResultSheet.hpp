#pragma once
#include "client/online/FrameCosmeticData.hpp"
#include "core/multiplayer/SingleGameMessages.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// What a player earned in an online single game: his sheet drops in, is stamped for something remarkable, and gets the
// laurel if nobody has earned more.
class ResultSheet : public Engine::Component {
public:
    using Player = Multiplayer::Models::SingleGameResult::PlayerResult;
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, sheet), (Engine::Child<Engine::Node>, own),
                     (Engine::Child<FrameCosmeticData>, portrait), (Engine::Child<Engine::Label>, name),
                     (Engine::Child<Engine::Label>, score), (Engine::Child<Engine::Image>, medal),
                     (Engine::Child<Engine::Label>, rank), (Engine::Child<Engine::Image>, badge),
                     (Engine::Child<Engine::Node>, laurel), (Engine::Child<Engine::Node>, banner),
                     (Engine::Child<Engine::Button>, watch), (float, dropHeight, 1100))

    void Setup(const Player& player, int place);  // 0: the best
    bool IsBest() const { return isBest; }
    bool HasBadge() const { return hasBadge; }

    // Nothing of it is seen before they are run.
    Engine::Routine DropIn(int turn);
    Engine::Routine Stamp();
    Engine::Routine Crown();
    void ShowAll();  // at once

private:
    void SetBadge(const std::string& id);
    bool isBest = false, hasBadge = false;
};

std::string GetName(const ResultSheet::Player& player);  // machines are called by their characters

}  // namespace Gushmere::Client
