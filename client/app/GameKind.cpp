#include "client/app/GameKind.hpp"

#include <algorithm>
#include <array>

#include "client/app/SceneSwitcher.hpp"
#include "client/saves/SaveRecords.hpp"

namespace Gushmere::Client {
namespace {

struct GameRow {
    GameType Type;
    bool NeedsServer;
    MenuState Menu;
    SingleGameSaveType Slot;  // the save that stores unfinished levels of this game type
};
constexpr std::array Games{
    GameRow{GameType::SingleGame, false, MenuState::START, SingleGameSaveType::SingleGame},
    GameRow{GameType::Plain, false, MenuState::START, SingleGameSaveType::SingleGame},
    GameRow{GameType::Challenge, false, MenuState::START, SingleGameSaveType::WeeklyChallenge},
    GameRow{GameType::Drillfest, false, MenuState::START, SingleGameSaveType::DrillfestChallenge},
    GameRow{GameType::OnlineGame, true, MenuState::MULTIPLAYER, SingleGameSaveType::MultiplayerSingleGame},
    GameRow{GameType::Campaign, false, MenuState::START, SingleGameSaveType::SingleGame},
    GameRow{GameType::OnlineCampaign, true, MenuState::MULTIPLAYER, SingleGameSaveType::SingleGame}};

const GameRow& Find(GameType type) { return *std::ranges::find(Games, type, &GameRow::Type); }

}  // namespace

const GameKind& GameKind::Now() { return SceneSwitcher::Instance()->HandOver.Kind; }

bool GameKind::NeedsServer() const { return Find(Type).NeedsServer; }
MenuState GameKind::GetMenu() const { return Find(Type).Menu; }
SingleGameSaveType GameKind::GetSaveType() const { return Find(Type).Slot; }

}  // namespace Gushmere::Client
