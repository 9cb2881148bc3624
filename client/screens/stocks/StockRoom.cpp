#include "client/screens/stocks/StockRoom.hpp"

#include "client/campaign/CampaignManager.hpp"
#include "client/foundation/running/Sounds.hpp"
#include "client/publisher/RichPresence.hpp"
#include "engine/scene/Node.hpp"

namespace Gushmere::Client {

int StockRoom::GetSeed() const {
    return static_cast<int>(MixSeed(SeedPurpose::Rivals, Data().Seed, static_cast<uint64_t>(Data().Occasion)));
}

void StockRoom::UpdateFriendStatus() {
    Social::RichPresence::GetProvider().SetDetailParameter(Social::DetailParameter::StockAuction);
}

void StockRoom::BeginSale() {
    Listen(GetApp().FocusLost, [this] { away = TimeManager::Of(GetScene()).Hold(); });
    Listen(GetApp().FocusGained, [this] { away = {}; });
    UpdateFriendStatus();
}

void StockRoom::RecordSale() {
    CampaignManager::Instance()->SaveCurrentCampaign(false);
    auto& presence = Social::RichPresence::GetProvider();
    presence.SetSharesParameter(Player().Stocks);
    presence.SetMoneyParameter(Player().Money());
}

void StockRoom::AnimateWinner(const Campaign::TenantData& winner, float soundDelay) {
    const bool isPlayer = &winner == &Player();
    PlaySound(*this, isPlayer ? "games/win" : "money/register", {.Delay = soundDelay});
    // Draws the fanfare in front of the wall and behind the boards.
    if (isPlayer) GetNode().AddTemplate("screens/stocks/fanfare").SetIndex(1);
}

Engine::Routine StockRoom::ShowExit(std::vector<Engine::Handle<Engine::Node>> ways) {
    constexpr float Moment = 3;
    for (const auto& way : ways) way->SetActive(false);
    co_await Engine::Seconds{Moment};
    for (const auto& way : ways) way->SetActive(true);
}

}  // namespace Gushmere::Client
