#pragma once
#include <string>
#include <vector>

#include "client/foundation/looks/SheetAnimations.hpp"
#include "client/online/FrameCosmeticData.hpp"
#include "core/multiplayer/SingleGameMessages.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// A player's result in an online game of one level. The sheet drops in and is stamped if the player has earned a badge.
// It also gets a laurel wreath if no result is better.
class ResultSheet : public Engine::Component {
public:
    using Player = Multiplayer::Models::SingleGameResult::PlayerResult;
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, sheet), (Engine::Child<Engine::Node>, own),
                     (Engine::Child<FrameCosmeticData>, portrait), (Engine::Child<Engine::Label>, name),
                     (Engine::Child<Engine::Label>, score), (Engine::Child<Engine::Image>, medal),
                     (Engine::Child<Engine::Label>, rank), (Engine::Child<BadgeStamp>, badge),
                     (Engine::Child<WinnerLaurel>, laurel), (Engine::Child<Engine::Node>, banner),
                     (Engine::Child<Engine::Particles>, dustParticles), (Engine::Child<Engine::Button>, watch),
                     (float, dropHeight, 1100))

    void Setup(const Player& player, int place);  // `place` is the player's rank, counted from 0
    bool IsBest() const { return isBest; }
    bool HasBadge() const { return badge->HasStamp(); }

    // These animations show the sheet, its stamp and the crown of the best result. The sheet is invisible until the
    // first one starts.
    Engine::Routine DropIn(int turn) { return DropSheet(*this, *sheet, *dustParticles, dropHeight, 0.55f, turn); }
    Engine::Routine Stamp() { return badge->Press(); }
    Engine::Routine Crown() { return laurel->Crown(*banner); }
    void ShowAll();  // shows the complete sheet without animations

private:
    bool isBest = false;
};

// Returns the user's name or, for an AI, the name of its character.
std::string GetName(const ResultSheet::Player& player);

// The results of an online game of one level, with a sheet for each player. The lowest result appears first.
class MatchResult : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, rows), (std::string, sheet, "menus/hub/result_sheet"),
                     (Engine::Child<Engine::Label>, missing),  // how many players have no result
                     (Engine::Child<Engine::Button>, close), (Engine::Child<Engine::Touchable>, skipOverlay),
                     (float, dropDelay, 0.7f), (float, stampDelay, 0.3f))

    void Created() override;
    // Shows the result and records that the player has seen it. If the player returns from watching a recording, the
    // result appears without an animation.
    void Show(const Multiplayer::Models::SingleGameInfo& game, const Multiplayer::Models::SingleGameResult& result,
              bool isKnown = false);

private:
    void ShowMissing(const Multiplayer::Models::SingleGameInfo& game,
                     const Multiplayer::Models::SingleGameResult& result);
    Engine::Routine Display();
    void SkipAnimations();
    Engine::Routine Watch(int match, std::string server, ResultSheet::Player player);
    std::vector<Engine::Handle<ResultSheet>> sheets;  // the lowest result comes first
};

}  // namespace Gushmere::Client
