#include "client/menus/hub/LobbyTexts.hpp"

#include <algorithm>
#include <cctype>
#include <cmath>

#include "client/campaign/CampaignManager.hpp"
#include "client/campaign/MultiplayerCampaign.hpp"
#include "client/foundation/content/ResourceAmounts.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"
#include "client/menus/hub/PrivateCampaign.hpp"
#include "core/multiplayer/RoomLimits.hpp"
#include "core/records/Json.hpp"
#include "engine/text/RichText.hpp"

namespace Gushmere::Client {
namespace {

using Priority = LobbyNote::Priority;
using SeatState = LobbyNote::SeatState;

std::string Say(std::string_view key) { return Localization::GetString(key); }

std::string ShowMoney(int money) {
    return std::string(money > 0 ? "<color=#35706a>" : "<color=#a83a26>") + FormatMoney(money) + "</color>";
}

std::string GetLevelTitle(const std::string& province) {
    const std::string land = "province_name_" + province;
    return Localization::KeyExists(land) ? Localization::GetString("lobby_kind_land", {"land", Say(land)})
                                         : Say("lobby_kind_level");
}

struct Land {
    std::string Province;
    int Oil, Rock, Gas, Lava;
    bool HasThermals;
    // Whether the game is public. Public games show which resources exist, but not how much there is.
    bool IsPublic = false;
};

std::vector<GameFact> DescribeLand(const Land& land) {
    const AreaDefinition* area = FindIn(AreaDefinitions::Get(), &AreaDefinition::provinceName, land.Province);
    std::vector<GameFact> facts;
    const auto tell = [&](const char* picture, const char* name, int amount, MinMaxIntValue AreaDefinition::*range) {
        if (amount <= 0) return;
        if (!area || land.IsPublic) return facts.push_back({picture, Say(name)});
        const int level = GetResourceLevel(amount, area->*range);
        facts.push_back(
            {picture, Localization::GetString("lobby_resource", {"resource", Say(name), "amount",
                                                                 Say("resource_amount_" + std::to_string(level))})});
    };
    tell("hud/oil", "intro_oil", land.Oil, &AreaDefinition::oilSupplyValue);
    tell("hud/rock", "intro_rock", land.Rock, &AreaDefinition::rockSupplyValue);
    tell("hud/gas", "intro_gas", land.Gas, &AreaDefinition::gasSupplyValue);
    tell("hud/lava", "intro_lava", land.Lava, &AreaDefinition::magmaSupplyValue);
    if (land.HasThermals) facts.push_back({"hud/thermal", Say("intro_thermal")});
    return facts;
}

bool HasSeat(const LobbyNote& note, SeatState state) {
    return std::ranges::find(note.Others, state, &LobbyNote::Seat::State) != note.Others.end();
}

// Returns the text key that describes what a player who has finished is waiting for.
const char* GetAwaitedTextKey(const LobbyNote& note) {
    const auto playing = std::ranges::count(note.Others, SeatState::Playing, &LobbyNote::Seat::State);
    return playing > 1                      ? "lobby_waiting"
           : playing == 1                   ? "lobby_waiting_one"
           : HasSeat(note, SeatState::Open) ? "lobby_waiting_seats"
                                            : "lobby_waiting_end";
}

bool IsThermal(const std::string& upgrade) { return upgrade.find("thermal") != std::string::npos; }

}  // namespace

// ---- An entry of the list

std::string GetHeadline(const LobbyNote& note) {
    switch (note.Urgency) {
        case Priority::GameInvite:
            return Localization::GetString(
                "mp_invite_pending_subtitle",
                {"name", Engine::PlainText(std::get<LobbyNote::Invite>(note.Game).CreatorName)});
        case Priority::AcceptedInvite:
            if (!note.IsOwnInvite && HasSeat(note, SeatState::Declined)) {
                return Localization::GetString(
                    "lobby_host_decides",
                    {"name", Engine::PlainText(std::get<LobbyNote::Invite>(note.Game).CreatorName)});
            }
            return Say("multiplayer_gameinvite_subtile_waiting");
        case Priority::AbortedPrivateGame:
            return Say(note.IsOwnInvite ? "multiplayer_gameinvite_subtile_declined_pc" : "lobby_called_off");
        default:
            break;
    }
    if (note.IsDamaged) return Say("lobby_damaged");
    if (note.IsFinished()) return Say(note.NeedsPlayer() ? "lobby_result_new" : "multiplayer_game_entry_gameover");
    if (note.HasLost) return Say("multiplayer_game_entry_lost");
    if (note.IsNotSentYet) return Say("lobby_unsent");
    if (note.IsSingleGame()) return Say(note.HasPlayed ? GetAwaitedTextKey(note) : "single_game_ready");
    if (!note.NeedsPlayer() && HasSeat(note, SeatState::Open))
        return MultiplayerCampaign::DescribeFreeSeats("lobby_waiting_seats", note.SeatsFilled);
    return Localization::GetString(
        note.NeedsPlayer() ? "multiplayer_game_entry_turn_ready" : "multiplayer_game_entry_turn_waiting",
        {"turn", std::to_string(note.Turn)});
}

std::string GetDetails(const LobbyNote& note) {
    if (const auto* invite = std::get_if<LobbyNote::Invite>(&note.Game)) {
        return FormatInvite(*invite);
    }
    if (note.IsDamaged) return Say("lobby_damaged_about");
    if (note.OwnRank > 0) {  // shows the player's rank, with their share or money
        const bool isShared = note.IsCampaign() && note.Stocks > 0;
        const std::string what = isShared
                                     ? Localization::GetString("lobby_share", {"share", std::to_string(note.Stocks)})
                                     : ShowMoney(note.Money);
        return Localization::GetString("lobby_place_" + std::to_string(std::min(note.OwnRank, 4)), {"money", what});
    }
    // Shows only the campaign's name: shares and money would reveal the auction's result before the player sees it in
    // town.
    if (note.IsCampaign() && note.NeedsPlayer()) {
        return GetCampaignTitle(std::get<Models::ActiveCampaign>(note.Game).DefinitionName);
    }
    if (note.IsCampaign()) {
        return Localization::GetString("multiplayer_game_entry_stocks", {"stocks", std::to_string(note.Stocks)}) +
               "  " + ShowMoney(note.Money);
    }
    return note.HasPlayed ? Localization::Join(Say("weekly_your"), ShowMoney(note.Money))
                          : GetLevelTitle(note.Province);
}

std::string GetActionText(const LobbyNote& note) {
    if (!note.NeedsPlayer() || note.IsInvite()) return {};
    if (note.IsFinished()) return Say("lobby_see_result");
    return Say(note.IsSingleGame() ? "lobby_dig" : "lobby_go_on");
}

const char* GetPinPicture(const LobbyNote& note) {
    if (note.IsPrivate) return "board/pin_brass";
    return note.IsSingleGame() ? "board/pin_teal" : "board/pin_red";
}

const char* GetSeatPicture(SeatState state) {
    constexpr const char* Pictures[]{"hud/person", "hud/rig", "hud/clock", "hud/ok", "town/bot", "hud/cancel"};
    return Pictures[static_cast<size_t>(state)];
}

std::string GetSeatTip(const LobbyNote& note, SeatState state) {
    if (note.IsInvite() && state == SeatState::Bidding) return "lobby_seat_asked";
    if (note.IsInvite() && state == SeatState::Done) return "lobby_seat_joins";
    if (note.IsCampaign() && state == SeatState::Done) return "status_finished";
    constexpr const char* Tips[]{"multiplayer_waiting_for_player",
                                 "status_level",
                                 "lobby_seat_bidding",
                                 "lobby_seat_played",
                                 "status_bot",
                                 "lobby_seat_declined"};
    return Tips[static_cast<size_t>(state)];
}

std::string GetRankTip(int rank) { return "mp_status_rank" + std::to_string(rank); }

std::string GetBotName(const std::string& name) {
    std::string key = "guy_name_short_" + name;
    std::ranges::transform(key, key.begin(), [](unsigned char letter) { return std::tolower(letter); });
    return Localization::KeyExists(key) ? Say(key) : name;
}

std::string GetSeatName(const LobbyNote::Seat& seat) {
    if (!seat.LeftBy.empty()) {
        return Localization::GetString("lobby_seat_left", {"name", Engine::PlainText(seat.LeftBy)});
    }
    if (seat.State == SeatState::Bot || seat.IsPlayedByBot) return Engine::PlainText(GetBotName(seat.Name));
    if (seat.Name.empty()) return Say("multiplayer_waiting_for_player");
    return Engine::PlainText(seat.Name);
}

// ---- The settings of a game

std::string GetCampaignTitle(const std::string& name) {
    const CampaignManager& campaigns = *CampaignManager::Instance();
    Campaign::CampaignPtr rules = campaigns.FindCampaign(name + "_online");
    if (!rules) rules = campaigns.FindCampaign(name);
    const std::string title = "campaign_title_" + name;
    if (!rules || !Localization::KeyExists(title)) return Say("lobby_kind_campaign");
    return Localization::GetString("lobby_kind_years",
                                   {"campaign", Say(title), "years", std::to_string(rules->GetMaxOccasions())});
}

std::string FormatInvite(const LobbyNote::Invite& invite) {
    if (invite.SingleGameLevelInfo) return GetLevelTitle(invite.SingleGameLevelInfo->Province);
    return GetCampaignTitle(invite.MpCampaignSettings ? invite.MpCampaignSettings->CampaignName.Value : "");
}

std::vector<GameFact> DescribeInvite(const LobbyNote::Invite& invite, const char* timerKey) {
    if (invite.SingleGameLevelInfo) return DescribeLand(*invite.SingleGameLevelInfo);
    return DescribeCampaign(invite.MpCampaignSettings.value_or(Models::MpCampaignSettings{}), timerKey);
}

std::vector<GameFact> DescribeCampaign(const Models::MpCampaignSettings& wish, const char* timerKey) {
    constexpr int UsualMinutes = 48 * 60, UsualMoney = 20000;
    const Models::MpCampaignSettings settings = Multiplayer::Limit(wish);
    const int minutes = settings.TurnTimerMinutes.value_or(UsualMinutes);
    const std::string difficulty = std::to_string(PrivateCampaign::FindDifficulty(settings));
    const GameFact rivals =
        settings.WithoutAI.Value
            ? GameFact{"hud/person", Say("campaign_info_no_ai")}
            : GameFact{"town/bot", Localization::GetString("campaign_info_ai_difficulty",
                                                           {"difficulty", Say("mp_difficulty_name_" + difficulty)})};
    return {{"hud/clock", minutes <= 0 ? Say("campaign_info_no_turn_timer")
                                       : Localization::GetString(timerKey, {"hours", std::to_string(minutes / 60)})},
            {"hud/money", Localization::GetString("campaign_info_starting_money",
                                                  {"money", FormatPrice(settings.StartingMoney.value_or(UsualMoney))})},
            rivals};
}

std::vector<GameFact> DescribeLand(const Models::MakePrivateSingleGame& land) {
    const AreaDefinition* area = FindIn(AreaDefinitions::Get(), &AreaDefinition::provinceName, land.Province);
    return DescribeLand(Land{land.Province, land.OilSupply, land.RockAmount, land.GasSupply, land.LavaAmount,
                             area && std::ranges::any_of(area->startingUpgrades, IsThermal)});
}

std::vector<GameFact> DescribeLand(const Models::SingleGameLevelInfo& land) {
    return DescribeLand(Land{land.Province, land.OilSupply, land.RockAmount, land.GasSupply, land.LavaAmount,
                             IsThermal(land.Upgrades), land.QueueType != Models::QueueType::Private});
}

// ---- Leaving a game

std::string DescribeLeavePenalty(const Models::GetAmountOfGamesLeft& left, DateTime now) {
    if (left.AmountOfGamesLeft == 0) return {};
    const std::string games = std::to_string(left.AmountOfGamesLeft);
    if (left.AmountOfGamesLeft <= left.LeaverQueueLeftCount) {
        return Localization::GetString("mp_leave_game_body",
                                       {"games", games, "limit", std::to_string(left.LeaverQueueLeftCount)});
    }
    constexpr double Day = 24.0 * 3600 * DateTime::TicksPerSecond;
    const double days = std::nearbyint(static_cast<double>(left.NormalQueueTime - now.Ticks) / Day);
    return Localization::GetString("mp_leave_game_body_low_priority",
                                   {"games", games, "limit", std::to_string(left.BannedLeftCount), "remainingDays",
                                    std::to_string(static_cast<int>(days))});
}

std::string DescribeBan(const std::string& answer, DateTime now) {
    try {
        const int64_t left = FromJson<Models::FindRoomBanned>(answer).RemainingTime - now.Ticks;
        if (left <= 0) return {};
        constexpr double Hour = 3600.0 * DateTime::TicksPerSecond;
        const int hours = static_cast<int>(std::nearbyint(static_cast<double>(left) / Hour));
        // The misspelling of reaminingTime is required.
        return Localization::GetString("player_conceded_too_many", {"reaminingTime", std::to_string(hours)});
    } catch (const JsonError&) {
        return {};
    }
}

}  // namespace Gushmere::Client
