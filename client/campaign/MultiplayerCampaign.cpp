/*
 * Answers questions about the open online campaign from two stored records, LastCampaignStatus and
 * LastOccasionData, and sends the player's bids. Either record may be absent; the queries that
 * need it then return null, false, zero or an empty list. A missing user name is requested once
 * and kept in UserNameMap, and NameLoaded tells labels to read it again. Bids go through Book,
 * which changes the local money and status only after the request has succeeded, and then raises
 * Moved.
 */
#include "client/campaign/MultiplayerCampaign.hpp"

#include <algorithm>
#include <limits>
#include <utility>

#include "base/Log.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/campaign/TenantNames.hpp"
#include "client/foundation/running/PromiseTimer.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/online/Cosmetics.hpp"
#include "core/campaign/TenantData.hpp"
#include "engine/text/RichText.hpp"

namespace Gushmere::Client {

constexpr float NameDelay = 10;  // seconds until a failed request for a name is repeated

// Returns a pointer into the list, or null if the logged-in user has no entry. As a template it
// serves both statuses and infos, and if the list isn't const, the entry can be changed through
// the pointer, which Book needs.
template <class List>
static auto* FindUser(List& list) {
    const int user = MultiplayerManager::Instance()->Session.UserID;
    const auto found = std::ranges::find_if(list, [&](const auto& one) { return one.UserID == user; });
    return found == list.end() ? nullptr : &*found;
}

const MultiplayerCampaign::PlayerStatus* MultiplayerCampaign::CurrentPlayerStatus() const {
    return LastCampaignStatus ? FindUser(LastCampaignStatus->PlayerStatuses) : nullptr;
}

const MultiplayerCampaign::PlayerInfo* MultiplayerCampaign::CurrentPlayerInfo() const {
    return LastOccasionData ? FindUser(LastOccasionData->PlayerInfo) : nullptr;
}

// Returns at once in each case: for a seat without a user, from the player's own session, from the
// cached names or, failing these, with a placeholder while the name is being requested.
std::string MultiplayerCampaign::GetUserName(const PlayerInfo& info) const {
    if (info.UserID == -1) {
        const bool isFree = !info.IsBot || info.TenantName.empty();
        return isFree ? Localization::GetString("multiplayer_waiting_for_player") : GetTenantName(info.TenantName);
    }
    const LoginSession& own = MultiplayerManager::Instance()->Session;
    if (info.UserID == own.UserID && !own.Username.empty()) return Engine::PlainText(own.Username);
    const auto known = UserNameMap.find(info.UserID);
    if (known != UserNameMap.end()) {  // an empty name is replaced by that of the player's character
        return known->second.empty() ? GetTenantName(info.TenantName) : Engine::PlainText(known->second);
    }
    Instance()->RequestName(info.UserID);  // requesting a name doesn't change the campaign
    return "...";
}

// The label is held by a handle and tested each time, because it can be gone when a name arrives.
// The info is copied, so a later change of the seat isn't followed.
void FollowName(Engine::Component& owner, const MultiplayerCampaign::PlayerInfo& info, Engine::Label& label) {
    MultiplayerCampaign& online = *MultiplayerCampaign::Instance();
    const auto show = [info, &online, text = Engine::Handle<Engine::Label>(label)] {
        if (text) text->Text = online.GetUserName(info);
    };
    show();
    owner.Listen(online.NameLoaded, show);
}

// Requests a user's name. Since cards call this function in each frame, a failed request is only repeated after a
// while.
void MultiplayerCampaign::RequestName(int userID) {
    // The entry of a failed request stays for another NameDelay, 10 seconds, and so turns away the
    // calls of the following frames.
    if (nameRequests.contains(userID)) return;
    FindUserNameForUser(userID).Catch(Engine::NoOwner, [this, userID](const std::exception& error) {
        Base::Log("MultiplayerCampaign").Info("A player's name couldn't be loaded: {}", error.what());
        PromiseTimer::Instance()->WaitFor(NameDelay).Then(Engine::NoOwner,
                                                          [this, userID] { nameRequests.erase(userID); });
    });
}

Engine::Promise<std::string> MultiplayerCampaign::FindUserNameForUser(int userID) {
    const auto asked = nameRequests.find(userID);
    if (asked != nameRequests.end()) return asked->second;
    // Keeps the promise that Then returns and not the bare request, so everyone who shares it
    // finds UserNameMap filled when it resolves.
    const auto name = MultiplayerManager::Instance()
                          ->Ask(Endpoints::FindUser, {{"id", std::to_string(userID)}}, {}, {.ShowSpinner = false})
                          .Then(Engine::NoOwner, [this, userID](const Models::FindUser& user) {
                              // Must come before the event, because listeners read the name from
                              // the map.
                              UserNameMap[userID] = user.DisplayName;
                              NameLoaded.Raise(*this, userID);
                              return user.DisplayName;
                          });
    return nameRequests[userID] = name;
}

// Shows the other players' new names and cosmetics. The player's own ones are changed on this device, so the answer to
// an earlier request could be older.
void MultiplayerCampaign::UpdateLooks(const Models::CampaignStatus& status) {
    for (const auto& [user, name, cosmetics] : status.UserLooks.Value) {
        if (user == MultiplayerManager::Instance()->Session.UserID) continue;
        if (std::exchange(UserNameMap[user], name) != name) NameLoaded.Raise(*this, user);
        CosmeticsManager::Instance()->SetCosmeticIds(user, cosmetics);
    }
}

std::string MultiplayerCampaign::DescribeFreeSeats(const std::string& key, DateTime filled) {
    constexpr int64_t Minute = 60 * DateTime::TicksPerSecond;
    const int64_t left = filled.Ticks - DateTime::Now().Ticks;
    if (left <= 0) return Localization::GetString(key);
    // Rounds up: with 61 seconds left it shows 2 minutes, with 60 it shows 1, and it never shows
    // 0.
    return Localization::GetString(key + "_minutes", {"minutes", std::to_string((left + Minute - 1) / Minute)});
}

std::vector<MultiplayerCampaign::PlayerStatus> MultiplayerCampaign::ActivePlayers() const {
    std::vector<PlayerStatus> players;
    if (!LastCampaignStatus) return players;
    std::ranges::copy_if(LastCampaignStatus->PlayerStatuses, std::back_inserter(players),
                         [](const PlayerStatus& player) { return player.KnockoutOccasion < 1; });
    return players;
}

bool MultiplayerCampaign::HasFreeSeat() const {
    return LastCampaignStatus && std::ranges::any_of(LastCampaignStatus->PlayerStatuses,
                                                     [](const auto& one) { return one.UserID == -1 && !one.IsBot; });
}

bool MultiplayerCampaign::PlayerKnockedOut() const {
    const PlayerStatus* player = CurrentPlayerStatus();
    return player && player->KnockoutOccasion > 0;
}

int MultiplayerCampaign::NumRemainingPlayers() const {
    if (!LastOccasionData) return 0;
    return static_cast<int>(
        std::ranges::count_if(LastOccasionData->PlayerInfo, [](const auto& one) { return !one.KnockoutOccasion; }));
}

// A majority of the stocks wins at once, even with rivals left. Otherwise the last player who
// isn't knocked out wins: knockout years 2, 0 and 3 give the second player, but 0, 0 and 3 give
// null, as two remain.
const MultiplayerCampaign::PlayerInfo* MultiplayerCampaign::FindWinner() const {
    if (!LastOccasionData) return nullptr;
    const PlayerInfo* last = nullptr;
    for (const PlayerInfo& info : LastOccasionData->PlayerInfo) {
        if (Gushmere::Campaign::HasMajority(info.Stocks)) return &info;
        if (!info.KnockoutOccasion) last = &info;
    }
    return NumRemainingPlayers() == 1 ? last : nullptr;
}

bool MultiplayerCampaign::PlayerWon() const {
    const PlayerInfo* player = CurrentPlayerInfo();
    // Both pointers lead into the list of LastOccasionData, so comparing addresses compares
    // players. Without the test for null, having neither a winner nor an entry of one's own would
    // count as a victory.
    return player && FindWinner() == player;
}

// Stricter than FindWinner: a rival who is merely the last one left doesn't count, only one with a
// majority.
bool MultiplayerCampaign::RivalWon() const {
    const PlayerInfo* winner = FindWinner();
    return winner && winner != CurrentPlayerInfo() && Gushmere::Campaign::HasMajority(winner->Stocks);
}

// A player who has been knocked out follows the others. If they stand at 5 and 6, the result is 6;
// if all stand at 6, it is 7, the year that comes next.
int MultiplayerCampaign::DisplayOccasion() const {
    const PlayerStatus* player = CurrentPlayerStatus();
    if (!player) return 0;
    if (player->KnockoutOccasion <= 0) return player->PlayerOccasion;
    const auto others = ActivePlayers();
    if (others.empty()) return player->PlayerOccasion;
    const auto [first, last] = std::ranges::minmax(others, {}, &PlayerStatus::PlayerOccasion);
    return last.PlayerOccasion + (first.PlayerOccasion == last.PlayerOccasion ? 1 : 0);
}

bool MultiplayerCampaign::IsEndgame() const {
    const auto* campaign = CampaignManager::Instance()->Campaign();
    // With 10 years at most, the end game starts at 11. For a knocked-out player this already
    // holds when all others stand at 10, because DisplayOccasion adds one.
    return campaign && DisplayOccasion() >= campaign->GetMaxOccasions() + 1;
}

// The member pointer picks the land or the stock auction. The year is that of the campaign loaded
// on this device, whereas IsAuctionOver gets it from its caller.
bool MultiplayerCampaign::HasBid(int32_t PlayerStatus::*latest) const {
    const PlayerStatus* player = CurrentPlayerStatus();
    const auto* data = CampaignManager::Instance()->CampaignData();
    return player && data && player->*latest >= data->Occasion;
}

bool MultiplayerCampaign::IsAuctionOver(int occasion, int32_t PlayerStatus::*latest) const {
    const PlayerStatus* player = CurrentPlayerStatus();
    return player && (player->*latest >= occasion || player->PlayerOccasion > occasion);
}

// A year counts once all remaining players have played its level and bid in both auctions of the
// year after. With levels at 5 and auctions at 6, the result is 5; if one stock auction is still
// at 5, it is 4.
int MultiplayerCampaign::MaxRecapOccasion(const std::vector<PlayerStatus>& players) {
    int level = std::numeric_limits<int>::max(), auctions = level;
    for (const PlayerStatus& player : players) {
        if (player.KnockoutOccasion >= 1) continue;
        level = std::min(level, player.LatestLevelPlayedOccasion);
        auctions = std::min({auctions, player.LatestLandOccasion, player.LatestStockOccasion});
    }
    return level == std::numeric_limits<int>::max() ? 0 : std::min(level, auctions - 1);
}

int MultiplayerCampaign::GetEndgameStockAuctionRecapOccasion() const {
    const auto* campaign = CampaignManager::Instance()->Campaign();
    int latest = std::numeric_limits<int>::max();
    for (const PlayerStatus& player : ActivePlayers()) {
        latest = std::min(latest, player.LatestStockOccasion - 1);
        // In the end game, a player may win before the last auction. That auction then doesn't take place.
        const bool isInEndgame = campaign && player.PlayerOccasion > campaign->GetMaxOccasions();
        // With 10 years at most, a player in year 12 whose latest stock auction is 12 gives
        // min(11, 10) = 10.
        if (isInEndgame) latest = std::min(latest, player.PlayerOccasion - 2);
    }
    return latest == std::numeric_limits<int>::max() ? 0 : latest;
}

int MultiplayerCampaign::GetRecapOccasion() const {
    if (IsEndgame()) return GetEndgameStockAuctionRecapOccasion();
    return LastCampaignStatus ? MaxRecapOccasion(LastCampaignStatus->PlayerStatuses) : 0;
}

const Multiplayer::Models::OccasionRecap* MultiplayerCampaign::FindRecap(int occasion) const {
    const auto& save = CampaignManager::Instance()->CampaignSave;
    if (!save || !save->MultiplayerData) return nullptr;
    const auto& recaps = save->MultiplayerData->OccasionRecaps;
    const auto found = std::ranges::find(recaps, occasion, &Multiplayer::Models::OccasionRecap::Occasion);
    return found == recaps.end() ? nullptr : &*found;
}

std::vector<MultiplayerCampaign::PlayerInfo> MultiplayerCampaign::GetPlayersOfRecap(int occasion) const {
    std::vector<PlayerInfo> players;
    if (!LastOccasionData || !LastCampaignStatus) return players;
    for (const PlayerInfo& info : LastOccasionData->PlayerInfo) {
        const auto& all = LastCampaignStatus->PlayerStatuses;
        const auto status = std::ranges::find(all, info.PlayerID, &PlayerStatus::PlayerID);
        if (status == all.end()) continue;
        // For the recap of year 4, a knockout in year 5 drops the player and one in year 6 keeps
        // them.
        if (status->KnockoutOccasion == 0 || status->KnockoutOccasion > occasion + 1) players.push_back(info);
    }
    // If the year's recap contains players who left later, shows them as users and not as the AIs that replaced them.
    const auto* recap = FindRecap(occasion);
    for (PlayerInfo& info : players) {
        if (!recap || info.UserID != -1 || info.OldUserID == -1) continue;
        const bool wasThere = std::ranges::any_of(recap->PlayerRecaps, [&info](const auto& own) {
            return own.PlayerID == info.PlayerID && own.UserID == info.OldUserID;
        });
        if (!wasThere) continue;
        // Changes only the returned copy; LastOccasionData still has the AI in this seat.
        info.UserID = info.OldUserID;
        info.IsBot = false;
    }
    return players;
}

// ---- Requests

Engine::Promise<> MultiplayerCampaign::Book(const Engine::Promise<>& sent, int occasion, int money,
                                            int32_t PlayerStatus::*latest) {
    CampaignManager& campaigns = *CampaignManager::Instance();
    // Remembered now, since another game may be open when the answer arrives, and its money must
    // not pay for this bid.
    const int game = campaigns.MultiplayerGameID;
    // This handler hangs on the request itself, beside the returned promise, so a failure raises
    // BidRefused and still reaches the caller.
    sent.Catch(Engine::NoOwner, [this, game](const std::exception&) { BidRefused.Raise(*this, game); });
    return sent.Then(Engine::NoOwner, [this, &campaigns, occasion, money, latest, game] {
        auto* data = campaigns.CampaignData();
        PlayerStatus* player = LastCampaignStatus ? FindUser(LastCampaignStatus->PlayerStatuses) : nullptr;
        if (game != campaigns.MultiplayerGameID || !data || !player) return;
        // If the next year has begun in the meantime, its data already includes the payment.
        if (data->Occasion == occasion) data->ActivePlayer().AddMoney(-money);
        // Takes the maximum, so that a late answer can't set back a status that already names a
        // later year.
        player->*latest = std::max(player->*latest, occasion);
        statusFilter.Newest = statusFilter.Asked + 1;  // the running requests may have been answered before the bid
        Moved.Raise(*this, game);
    });
}

Engine::Promise<> MultiplayerCampaign::SendStockBid(int occasion, int offer) {
    return Book(StockAuctionOffer(occasion, offer), occasion, offer, &PlayerStatus::LatestStockOccasion);
}

Engine::Promise<> MultiplayerCampaign::SendLandBids(int occasion, std::vector<Campaign::DesiredBid> bids) {
    // Only the highest bid is booked: 30, 50 and 20 cost 50, not 100. It has to be found before
    // the bids are moved into the request.
    int highest = 0;
    for (const auto& bid : bids) highest = std::max(highest, bid.MaxBid);
    return Book(OfferOnEstates(occasion, {std::move(bids)}), occasion, highest, &PlayerStatus::LatestLandOccasion);
}

}  // namespace Gushmere::Client
