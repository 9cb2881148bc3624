/*
 * Turns the server's last two answers and the save into the messages that an online town still has
 * to announce. CollectNews runs a NewsDesk through its announcers in a fixed order, and Take then
 * hands over the list. Collecting mostly leaves the save alone: RecordAsHeard stores a message's
 * leaver, bankrupt player or topic later, and the next collection skips what is stored there. The
 * announcers dereference both answers and the player's own status without checking, so these must
 * have arrived before.
 */
#include "client/mpcampaign/TownNews.hpp"

#include <algorithm>
#include <array>
#include <iterator>

#include "base/Log.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/campaign/TenantNames.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "engine/scene/Clock.hpp"

namespace Gushmere::Client {

namespace {

using PlayerInfo = MultiplayerCampaign::PlayerInfo;
using PlayerStatus = MultiplayerCampaign::PlayerStatus;
using Values = Localization::Values;

template <class List, class Item>
bool Has(const List& told, const Item& item) {
    return std::ranges::find(told, item) != told.end();
}
// Adds the item only if it is missing, so recording the same message twice leaves one entry in the
// save.
template <class List, class Item>
void Keep(List& told, const Item& item) {
    if (!Has(told, item)) told.emplace_back(item);
}

constexpr Base::Log log("TownNews");

// Logs the plain type first. The second line renames a win before round 1, so "PlayerWon" in round
// 0 becomes "PreEndgameWin", while "RivalLost" keeps its name in any round.
void LogEvent(std::string_view type, int round) {
    const bool isEarlyWin = round < 1 && type.ends_with("Won");
    log.Info("{}", type);
    log.Info("Handling multiplayer endgame event '{0}' round {1}", isEarlyWin ? "PreEndgameWin" : type, round);
}

// Returns the user's name, or the tenant's name if the user's name hasn't arrived yet.
std::string NameOfUser(const MultiplayerCampaign& online, int userID, const std::string& tenant) {
    const auto known = online.UserNameMap.find(userID);
    // A user ID of -1 and an entry with an empty name both lead to the tenant's name.
    const bool isKnown = userID != -1 && known != online.UserNameMap.end() && !known->second.empty();
    return isKnown ? online.GetUserName(PlayerInfo{.UserID = userID}) : GetTenantName(tenant);
}
std::string NameOf(const MultiplayerCampaign& online, const PlayerInfo& info) {
    return NameOfUser(online, info.UserID, info.TenantName);
}

// Returns a pointer into the last occasion data, or null for an unknown ID. Callers compare it by
// address with CurrentPlayerInfo(), so a copy of the entry wouldn't do. Don't keep it once that
// data is replaced.
const PlayerInfo* FindInfo(const MultiplayerCampaign& online, int playerID) {
    const auto& all = online.LastOccasionData->PlayerInfo;
    const auto found = std::ranges::find(all, playerID, &PlayerInfo::PlayerID);
    return found == all.end() ? nullptr : &*found;
}

// Returns whether the names of all players are known, and requests those that are missing.
bool AreNamesKnown() {
    const MultiplayerCampaign& online = *MultiplayerCampaign::Instance();
    // Without data there are no players to name, so nobody has to wait.
    if (!online.LastOccasionData) return true;
    bool areKnown = true;
    for (const PlayerInfo& info : online.LastOccasionData->PlayerInfo) {
        // The previous user of a seat is included because the message about a leaver uses that
        // name.
        for (const int user : {info.UserID, info.OldUserID}) {
            if (user == -1 || online.UserNameMap.contains(user)) continue;
            online.GetUserName(PlayerInfo{.UserID = user});
            // The loop goes on after a missing name, so that a single pass requests all of them.
            areKnown = false;
        }
    }
    return areKnown;
}

// Collects the town's news in the order in which it is announced.
class NewsDesk {
public:
    // Keeps references to the town and its campaign, so the desk must not outlive either.
    explicit NewsDesk(const OnlineTown& town) : town(town), online(town.Online) {}

    // Adds a message for each seat whose previous user left or was kicked, unless the save already
    // lists the seat's player ID. The ID isn't stored here but travels in Leaver, so a message
    // that the player never finishes comes again.
    void AnnounceLeavers() {
        const auto& players = online.LastOccasionData->PlayerInfo;
        for (const PlayerInfo& info : players) {
            using enum Multiplayer::LeaveReason;
            if (info.OldUserID == -1 || info.LeaveReason == NotLeft) continue;
            auto& notified = town.Save.MultiplayerData->LeaveNotifiedPlayerIDs;
            if (Has(notified, info.PlayerID)) continue;
            if (info.LeaveReason != Left && info.LeaveReason != AfkKicked) {
                log.Error("Unknown leave reason: {}", static_cast<int>(info.LeaveReason));
                // An unknown reason has no message that could be heard, so the ID is stored at
                // once. Otherwise the error would be logged again at each collection.
                Keep(notified, info.PlayerID);
                continue;
            }
            const Values who{"name", NameOfUser(online, info.OldUserID, info.TenantName), "tenant",
                             GetTenantName(info.TenantName)};
            const bool hasLeft = info.LeaveReason == Left;
            std::string text =
                Localization::GetStringWithOptionalValues(hasLeft ? "mp_player_left" : "mp_player_afk_kicked", who);
            // Counts the seats that aren't bots. If a player leaves and at most one such seat
            // remains, the message also says that the penalty for leaving is off. After a kick
            // this addition is left out.
            const auto people = std::ranges::count(players, false, &PlayerInfo::IsBot);
            if (hasLeft && people <= 1) text += "<br><br>" + Localization::GetString("mp_disabled_leaving_penalty");
            news.push_back({.Speaker = BuildingType::TOWNHALL, .Text = text, .Leaver = info.PlayerID});
        }
    }

    // Joins each bankrupt status with its seat by player ID. A status without a seat is skipped
    // and not recorded, so it can still be announced once the data fits.
    void AnnounceBankrupts() {
        for (const PlayerStatus& status : online.LastCampaignStatus->PlayerStatuses) {
            if (!IsBankrupt(status)) continue;
            const PlayerInfo* info = FindInfo(online, status.PlayerID);
            if (!info || Has(town.Save.MultiplayerData->BankruptcyNotifiedPlayerIDs, status.PlayerID)) continue;
            const std::string text =
                info == online.CurrentPlayerInfo()
                    ? Localization::GetString("mp_bankrupt_you")
                    : Localization::GetString("mp_bankrupt_rival", {"player", NameOf(online, *info)});
            news.push_back({.Speaker = BuildingType::BANK, .Text = text, .Bankrupt = status.PlayerID});
        }
    }

    void IntroduceEndgame() {
        constexpr const char* Introduction = "introduce_area5start_mayor_done";
        // IsNews must come last in such conditions, because it opens the topic. If it were asked
        // before the end game, the topic would stay without messages and Take would record it as
        // announced.
        if (online.IsEndgame() && IsNews(Introduction)) Say(Introduction);
    }

    // Announces a tie, in which two players own half of the town each.
    void AnnounceTie() {
        // IsHalfAndHalf is only true if there is a winner, which makes the dereference of `winner`
        // below valid.
        if (!IsHalfAndHalf() || !IsNews("mp_endgame_tie")) return;
        const PlayerInfo* winner = online.FindWinner();
        const bool isPlayer = winner == online.CurrentPlayerInfo();
        Say(isPlayer ? "narrative_endgame_winner_human_tie" : "narrative_endgame_winner_rival_tie",
            {"tenant", NameOf(online, *winner)});
    }

    // Announces the current round of the end game, in which one player is knocked out and the others can buy their
    // shares. Invites players who were knocked out to stay.
    void AnnounceRound() {
        const PlayerStatus& player = *online.CurrentPlayerStatus();
        // Rounds count from the last regular year: with 20 regular years, a knockout in year 22
        // belongs to round 2. A result below 0 means a knockout before the last regular year.
        const int lastYear = town.Definition().GetMaxOccasions(), round = player.KnockoutOccasion - lastYear;
        // A knockout year of 0 means that the player is still in the game.
        if (player.KnockoutOccasion > 0 && IsNewRound(player.KnockoutOccasion)) {
            if (round >= 0 && !IsBankrupt(player)) {  // bankrupt players have been told by the bank
                LogEvent("PlayerLost", round);
                // There are texts for two rounds only, so round 0 uses the first and round 3 the
                // second.
                Say("narrative_endgame_round" + std::to_string(std::clamp(round, 1, 2)) + "_loser_human_mp",
                    {"tenant", NameOf(online, *online.CurrentPlayerInfo())});
            }
            // Also said to bankrupt players and after early knockouts. As the last message of the
            // topic, it is the one that marks the round as announced.
            Say("narrative_endgame_loser_continue");
        }
        int newest = 0;
        for (const PlayerStatus& status : online.LastCampaignStatus->PlayerStatuses) {
            newest = std::max(newest, status.KnockoutOccasion);
        }
        // If the player was knocked out in this same year, the topic is already open and
        // IsNewRound returns false. Players thus don't hear about the other losers of their own
        // round.
        if (newest > lastYear && IsNewRound(newest)) AnnounceLosers(newest, newest - lastYear);
    }

    // Announces which players can win the campaign by buying the shares that are for sale.
    void AnnounceMatchPoint() {
        const PlayerInfo* player = online.CurrentPlayerInfo();
        const bool isFinal = online.NumRemainingPlayers() == 2 && online.IsEndgame();
        if (isFinal || online.PlayerKnockedOut() || !town.IsDue(Due::Shares)) return;
        std::vector<std::string> rivals;
        bool isPlayerOne = false;
        for (const PlayerInfo& info : online.LastOccasionData->PlayerInfo) {
            // Adds the shares for sale to those a player holds: 30 held and 25 for sale are tested
            // as 55. Players who have been knocked out can't win and are skipped.
            if (info.KnockoutOccasion || !Campaign::HasMajority(info.Stocks + online.LastOccasionData->CurrentStocks)) {
                continue;
            }
            if (&info == player) {
                isPlayerOne = true;
            } else {
                rivals.push_back(NameOf(online, info));
            }
        }
        // Leaves before IsNews, so that a year without candidates doesn't open a topic. The topic
        // contains the year, so a later year can be announced anew.
        if (!isPlayerOne && rivals.empty()) return;
        if (!IsNews("mp_matchpoint_" + std::to_string(online.LastOccasionData->PlayerOccasion))) return;
        if (rivals.empty()) return Say("mp_matchpoint_you");
        if (isPlayerOne) return Say("mp_matchpoint_you_and_opponent", {"player", rivals.front()});
        if (rivals.size() == 1) return Say("mp_matchpoint_1opponent", {"player", rivals.front()});
        // The cases of no rival and of one rival have returned above, so both indexes exist.
        Say("mp_matchpoint_2opponents", {"player1", rivals[0], "player2", rivals[1]});
    }

    void IntroduceArea() {
        constexpr std::array Introductions{"introduce_area2start_mayor_area2_mp", "introduce_area3start_mayor_area3_mp",
                                           "introduce_area4start_mayor_area4"};
        if (!town.IsDue(Due::Land) || town.Player().HasEstate() || online.PlayerKnockedOut() ||
            online.ActivePlayers().size() < 2) {
            return;
        }
        const int area = town.Data.GetCurrentAreaIndex();
        // The area is new only if the previous year still belonged to a lower one. In later years
        // of the same area both indexes are equal and nothing is announced.
        const bool isNew = area > 0 && town.Definition().GetAreaIndex(town.Data.Occasion - 1) < area;
        if (!isNew || area > std::ssize(Introductions)) return;
        // If the provinces have an unusual order, the announcement is chosen by the province's name instead of
        // its number.
        const std::string byProvince = "mp_new_land_" + town.Definition().GetProvince(town.Data.Occasion);
        const bool isUsual = town.Definition().Areas.front().Province == "fertile";
        // Area 0 is the start and has no introduction, so area 1 uses index 0 and area 3 uses
        // index 2. The check above has ruled out all others.
        const std::string key = isUsual ? Introductions[static_cast<size_t>(area - 1)] : byProvince;
        if (IsNews(key)) Say(key, {}, Due::Land);
    }

    // Returns the collected messages. A topic counts as announced once its last message has been read. A topic without
    // messages counts as announced immediately.
    std::vector<TownNews> Take() {
        for (const std::string& topic : topics) {
            TownNews* last = nullptr;
            for (TownNews& one : news) {
                if (one.Topic != topic) continue;
                // Of two messages on one topic, the first loses its topic and the second keeps it.
                // If the player leaves between them, both are announced again.
                if (last) last->Topic.clear();
                last = &one;
            }
            // This happens, for example, when AnnounceLosers stays silent because the player has
            // already bid.
            if (!last) Keep(town.Save.TutorialData.CompletedTutorials, topic);
        }
        // Empties the desk's list, so call Take once, after all announcers.
        return std::move(news);
    }

private:
    // The message joins the topic opened last, so an IsNews call must have returned true before.
    // Without one, `topics` is empty and back() is undefined.
    void Say(const std::string& key, const Values& values = {}, std::optional<Due> then = {}) {
        news.push_back({.Speaker = BuildingType::TOWNHALL,
                        .Text = Localization::GetStringWithOptionalValues(key, values),
                        .Then = then,
                        .Topic = topics.back()});
    }
    // Returns whether the topic hasn't been announced yet. If so, the messages that are added next belong to it.
    bool IsNews(const std::string& topic) {
        // The save covers earlier visits, and `topics` covers what this desk has opened but the
        // player hasn't heard yet.
        if (Has(town.Save.TutorialData.CompletedTutorials, topic) || Has(topics, topic)) return false;
        topics.push_back(topic);
        return true;
    }
    bool IsNewRound(int occasion) { return IsNews("mp_endgame_" + std::to_string(occasion)); }

    // Returns whether a player was knocked out by bankruptcy. If all remaining players went bankrupt together, one of
    // them still counts as the winner.
    bool IsBankrupt(const PlayerStatus& status) const {
        // A limit below 1 switches bankruptcy off.
        const int most = town.Definition().MaxBankruptOccasions;
        const PlayerInfo* winner = online.FindWinner();
        return most >= 1 && status.BankruptOccasions >= most && !(winner && winner->PlayerID == status.PlayerID);
    }
    bool IsHalfAndHalf() const {
        return online.FindWinner() &&
               std::ranges::count(online.LastOccasionData->PlayerInfo, 50, &PlayerInfo::Stocks) == 2;
    }

    // Reports the rivals knocked out in the given year. Those without shares get a message each,
    // which comes before the joint message about the sellers. The caller has already opened the
    // round's topic, and `round` is at least 1.
    void AnnounceLosers(int occasion, int round) {
        // Players who have already bid for the shares of those who were knocked out needn't be told about them.
        if (!online.PlayerKnockedOut() && online.PlayerMadeStockBid()) return;
        LogEvent("RivalLost", round);
        const auto& players = online.LastCampaignStatus->PlayerStatuses;
        if (std::ranges::count(players, occasion, &PlayerStatus::KnockoutOccasion) > 1)
            log.Info("More Than 1 Rival lost");
        std::vector<std::string> sellers;
        for (const PlayerStatus& status : players) {
            const PlayerInfo* info = status.KnockoutOccasion == occasion ? FindInfo(online, status.PlayerID) : nullptr;
            if (!info) continue;
            if (info->Stocks > 0) {
                sellers.push_back(NameOf(online, *info));
            } else {
                Say("narrative_endgame_0_stocks", {"tenant", NameOf(online, *info)});
            }
        }
        if (sellers.empty()) return;
        // The message leads to the shares screen only while a bid is still due.
        const auto then = town.IsDue(Due::Shares) ? std::optional(Due::Shares) : std::nullopt;
        const std::string share = std::to_string(online.LastOccasionData->CurrentStocks);
        if (sellers.size() > 1) {  // never more than two, because the game ends when three have lost
            return Say("mp_endgame_two_losers", {"one", sellers[0], "other", sellers[1], "share", share}, then);
        }
        // The third text serves all rounds from 3 on.
        Say("narrative_endgame_round" + std::to_string(std::min(round, 3)) + "_loser_rival",
            {"tenant", sellers[0], "share", share}, then);
    }

    const OnlineTown& town;
    const MultiplayerCampaign& online;
    std::vector<TownNews> news;
    std::vector<std::string> topics;
};

}  // namespace

bool AreAnswersOfSameYear(const MultiplayerCampaign& online) {
    const PlayerStatus* player = online.CurrentPlayerStatus();
    // Either lookup can return null, and the code below needs both results.
    if (!player || !online.CurrentPlayerInfo()) return false;
    if (player->PlayerOccasion != online.LastOccasionData->PlayerOccasion) return false;
    return std::ranges::all_of(online.LastCampaignStatus->PlayerStatuses, [&](const PlayerStatus& status) {
        const PlayerInfo* info = FindInfo(online, status.PlayerID);
        // A differing user means that the seat changed hands between the two answers. A missing
        // knockout year in one answer equals 0 in the other.
        return info && info->UserID == status.UserID && info->KnockoutOccasion.value_or(0) == status.KnockoutOccasion;
    });
}

// Ends when the names are there or after three seconds: a wait begun at 10 gives up once the clock
// passes 13. Messages then use the tenant's name for whoever is missing. The clock is held by
// reference and must outlive the routine.
Engine::Routine WaitForNames(const Engine::SceneClock& clock) {
    constexpr double Patience = 3;  // in seconds
    const double latest = clock.Time + Patience;
    co_await Engine::Until{[&clock, latest] { return AreNamesKnown() || clock.Time > latest; }};
}

// Messages without any of the three fields, such as the earlier ones of a topic, change nothing.
void RecordAsHeard(const OnlineTown& town, const TownNews& news) {
    if (news.Leaver) Keep(town.Save.MultiplayerData->LeaveNotifiedPlayerIDs, *news.Leaver);
    if (news.Bankrupt) Keep(town.Save.MultiplayerData->BankruptcyNotifiedPlayerIDs, *news.Bankrupt);
    if (!news.Topic.empty()) Keep(town.Save.TutorialData.CompletedTutorials, news.Topic);
}

std::vector<TownNews> CollectNews(const OnlineTown& town) {
    NewsDesk desk(town);
    desk.AnnounceLeavers();
    desk.AnnounceBankrupts();
    // Once somebody has won, rounds, shares and new land no longer matter, and only a tie is added
    // to the news about leavers and bankrupts.
    if (town.Online.FindWinner()) {
        desk.AnnounceTie();
    } else {
        desk.IntroduceEndgame();
        desk.AnnounceRound();
        desk.AnnounceMatchPoint();
        desk.IntroduceArea();
    }
    return desk.Take();
}

// Requires a winner, since the result of FindWinner is dereferenced unchecked.
TownNews MakeEndNews(const OnlineTown& town) {
    const MultiplayerCampaign& online = town.Online;
    const PlayerInfo& winner = *online.FindWinner();
    int year = 0;
    for (const PlayerStatus& status : online.LastCampaignStatus->PlayerStatuses) {
        // Takes the furthest year of all players, as those who were knocked out may have stopped
        // earlier. With 20 regular years, a maximum of 22 gives round 2, and 20 gives round 0,
        // which counts as early.
        year = std::max(year, status.PlayerOccasion);
    }
    const int round = year - town.Definition().GetMaxOccasions();
    const bool isEarly = round <= 0, isPlayer = &winner == online.CurrentPlayerInfo();
    LogEvent(isPlayer ? "PlayerWon" : "RivalWon", round);
    const char* key = isPlayer ? "narrative_endgame_winner_human_mp" : "narrative_endgame_winner_rival_mp";
    if (isEarly && Campaign::HasMajority(winner.Stocks)) {
        key = isPlayer ? "narrative_preendgame_won_player_mp" : "narrative_preendgame_won_rival_mp";
    } else if (isEarly) {  // the game ended early, because all other players were knocked out
        key = isPlayer ? "narrative_last_one_player_mp" : "narrative_last_one_rival_mp";
    }
    // Sets no topic, leaver or bankrupt player, so RecordAsHeard stores nothing for this message.
    return {BuildingType::TOWNHALL,
            Localization::GetStringWithOptionalValues(
                key, {"tenant", NameOf(online, winner), "share", std::to_string(winner.Stocks)})};
}

}  // namespace Gushmere::Client
