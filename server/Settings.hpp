#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "base/Fields.hpp"
#include "server/BannedWords.hpp"

namespace Gushmere::Server {

// The host's settings, from settings.json in the server's folder. Missing entries keep these default values.
struct Settings {
    // --- Addresses
    // The address at which clients reach this server, such as "https://play.example.org". If empty, the address in each
    // request is used. Servers that share a database each need their own address.
    // clang-format off
    GUSHMERE_MEMBERS((std::string, PublicAddress), (std::string, ServerName, "Gushmere"),
        (bool, BehindProxy, false),  // takes the sender's address from X-Forwarded-For
        (bool, PlainHttp, false),  // disables TLS: see IsUnencrypted
        (std::string, ListenAddress),  // the address to listen on; if empty, see GetListenAddress
        (bool, Alone, false),  // for a single player: AIs take the other seats at once

        // --- Work
        (bool, Chores, true),  // whether to run background tasks, such as AI turns and time limits
        // Threads for requests that only read, and the same number for requests that change data.
        (int32_t, Workers, 8),
        (int32_t, LevelWorkers),  // additional threads for replaying submitted levels; 0: one per processor
        (double, LevelSeconds, 10),  // the maximum processor time for one level
        (int32_t, LevelsAtOnce, 2),  // how many levels of one player are checked simultaneously
        (std::string, RejectedLevels),  // a folder where rejected levels are saved; empty: not saved

        // --- Accounts
        (int32_t, TokenDays, 7), (int32_t, NameChangeDays, 7),
        (std::vector<std::string>, Administrators),  // friend codes of administrators, since names can change
        (std::vector<std::string>, BannedWords, ListDefaultBannedWords()),  // words that aren't allowed in names

        // --- Limits for each user: see Limits.hpp
        (int32_t, PlayersPerHousehold, 8),  // the limits of one home network, as a multiple of a player's limits
        (int32_t, ConnectionsPerHousehold, 200),
        (int32_t, MegabytesPerPlayer, 20),  // for recordings and saves; the oldest recordings are deleted first
        // The following limits are per minute:
        (int32_t, LoginsPerMinute, 30), (int32_t, AccountsPerMinute, 20), (int32_t, SearchesPerMinute, 60),
        (int32_t, CodesPerMinute, 20), (int32_t, InvitationsPerMinute, 30),

        // --- Messages to players; empty or 0: none
        // NextUpdate: when the next update begins, in seconds since 1970.
        (std::string, Message), (int64_t, NextUpdate),

        // --- Campaigns
        (std::string, PublicCampaign, "gushmere_mpmap"),
        (int32_t, TurnMinutes, 48 * 60),  // the time limit for a year in public games; 0: none
        (int32_t, MissedTurns, 3),  // if a player misses more turns in a row, an AI takes over
        (int32_t, MinutesUntilMachines, 10),  // how long a game waits for more players before AIs fill the seats

        // The maximum number of running games per player, including single levels. Players who reach it can't join new
        // ones.
        (int32_t, GamesPerPlayer, 30),
        (int32_t, FinishedPerPlayer, 100),  // finished games of each kind to keep; the oldest ones are deleted first

        // --- Games of one level
        (int32_t, SingleGameSeats, 4), (int32_t, JoinHours, 24), (int32_t, SubmitHours, 48),
        (int32_t, ListedDays, 30),  // how many days finished games remain in their players' lists
        // The number of days for which games are stored: KeptDays for finished games, SleepingDays for running games
        // without any activity or time limit. 0: for ever. Games that all players have left are deleted immediately.
        (int32_t, KeptDays, 60), (int32_t, SleepingDays, 365),
        // Accounts without any finished level or year are deleted this many days after their last login.
        (int32_t, NewcomerDays, 40))
    // clang-format on

    int32_t MostListed() const { return GamesPerPlayer + FinishedPerPlayer; }
};

// Reads the settings. If the file doesn't exist, creates it with all settings. Throws with a readable message if it
// contains an error.
Settings ReadSettings(const std::string& folder);

// Returns the address on which the server listens, or an empty text for all addresses. By default, a server behind a
// proxy only listens on its own machine, because a client that bypasses the proxy could claim any address and evade all
// limits.
std::string GetListenAddress(const Settings& settings);

// Returns whether the server works without TLS, in which case anybody on the network can read and change all data.
// Intended for servers behind a proxy on the same machine, or if the host explicitly wants it.
bool IsUnencrypted(const Settings& settings);

}  // namespace Gushmere::Server
