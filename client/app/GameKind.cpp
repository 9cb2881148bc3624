#include "client/app/GameKind.hpp"

#include "client/app/SceneSwitcher.hpp"
#include "client/saves/SaveRecords.hpp"

namespace Gushmere::Client {

const GameKind& GameKind::Now() { return SceneSwitcher::Instance()->HandOver.Kind; }

SingleGameSaveType GameKind::GetSaveType() const {
    if (IsChallenge()) return SingleGameSaveType::WeeklyChallenge;
    if (IsMpSingleGame()) return SingleGameSaveType::MultiplayerSingleGame;
    return Type == GameType::Drillfest ? SingleGameSaveType::DrillfestChallenge : SingleGameSaveType::SingleGame;
}

}  // namespace Gushmere::Client
