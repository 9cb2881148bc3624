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
    // The address at which clients reach this server, such as "https://play.example.org". Empty: the address in their
    // requests. Servers that share a database need one each.
    // clang-format off
    GUSHMERE_MEMBERS((std::string, PublicAddress), (std::string, ServerName, "Gushmere"),
        (bool, BehindProxy, false),  // takes the sender's address from X-Forwarded-For
        (bool, PlainHttp, false),  // disables TLS: see IsUnencrypted
        (std::string, ListenAddress),  // the network interface to use; empty: see GetListenAddress
        (bool, Alone, false),  // for a single player: AIs take the other seats at once

        // --- Work
        (bool, Chores, true),  // also does background tasks, such as AI turns and time limits
        (int32_t, Workers, 8),  // threads that answer questions, and as many that change something
        (int32_t, LevelWorkers),  // additional threads for replaying submitted levels; 0: one per processor
        (double, LevelSeconds, 10),  // the maximum processor time for one level
        (int32_t, LevelsAtOnce, 2),  // how many levels of one player are checked at the same time
        (std::string, RejectedLevels),  // a folder for rejected levels, to inspect them; empty: none

        // --- Accounts
        (int32_t, TokenDays, 7), (int32_t, NameChangeDays, 7),
        (std::vector<std::string>, Administrators),  // their friend codes, since names can change
        (std::vector<std::string>, BannedWords, ListUsualBannedWords()),  // words that aren't allowed in names

        // --- Limits for each user: see Limits.hpp
        (int32_t, PlayersPerHousehold, 8),  // all users of an address together may use as much as this many players
        (int32_t, ConnectionsPerHousehold, 200),
        (int32_t, MegabytesPerPlayer, 20),  // for recordings and saves; the oldest recordings are deleted first
        // Per minute
        (int32_t, LoginsPerMinute, 30), (int32_t, AccountsPerMinute, 20), (int32_t, SearchesPerMinute, 60),
        (int32_t, CodesPerMinute, 20), (int32_t, InvitationsPerMinute, 30),

        // --- Messages to players; empty or 0: none
        (std::string, Message), (int64_t, NextUpdate),  // in seconds since 1970

        // --- Campaigns
        (std::string, PublicCampaign, "gushmere_mpmap"),
        (int32_t, TurnMinutes, 48 * 60),  // in public games; 0: no time limit
        (int32_t, MissedTurns, 3),  // after one more, an AI takes over
        (int32_t, MinutesUntilMachines, 10),  // how long a game waits for more players before AIs fill the seats

        // The maximum number of running games, including single levels. Players with more can't join new ones.
        (int32_t, GamesPerPlayer, 30),
        (int32_t, FinishedPerPlayer, 100),  // of each kind; beyond that, beginning a new game removes the oldest one

        // --- Games of one level
        (int32_t, SingleGameSeats, 4), (int32_t, JoinHours, 24), (int32_t, SubmitHours, 48),
        (int32_t, ListedDays, 30),  // how long finished games remain in their players' lists
        // How long finished games are stored, and how long running games without any activity or time limit. 0: for
        // ever. Games that all players have left are deleted at once.
        (int32_t, KeptDays, 60), (int32_t, SleepingDays, 365),
        // Accounts that never finished a level or a year are deleted that long after their last login.
        (int32_t, NewcomerDays, 40))
    // clang-format on

    int32_t MostListed() const { return GamesPerPlayer + FinishedPerPlayer; }
};

// Reads the settings. If the file doesn't exist, creates it with all settings. Throws with a readable message if it
// contains an error.
Settings ReadSettings(const std::string& folder);

// Returns the address on which the server listens; empty: all of them. Behind a proxy it is only this machine, unless
// the host decides otherwise, because a client that bypasses the proxy could claim any address and evade all limits.
std::string GetListenAddress(const Settings& settings);

// Returns whether the server works without TLS, in which case anybody on the way can read and change everything. Meant
// for a proxy on the same machine, or on the host's explicit request.
bool IsUnencrypted(const Settings& settings);

}  // namespace Gushmere::Server
