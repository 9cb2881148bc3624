#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "base/Fields.hpp"
#include "server/BannedWords.hpp"

namespace Gushmere::Server {

// Everything about a server that its keeper may choose: settings.json in its folder. What isn't there keeps the value
// below.
struct Settings {
    // --- Addresses
    // How clients reach this server, as "https://play.example.org". Empty: as they came. Servers that share a database
    // need one each.
    // clang-format off
    GUSHMERE_MEMBERS((std::string, PublicAddress), (std::string, ServerName, "Gushmere"),
        (bool, BehindProxy, false),  // who asks stands in X-Forwarded-For
        (bool, PlainHttp, false),    // in place of TLS: see SpeaksPlainly
        (std::string, ListenAddress),  // of this machine; empty: see GetListenAddress
        (bool, Alone, false),        // one player on his own machine: machines take the other seats at once

        // --- Work
        (bool, Chores, true),                // also does what nobody asks for: machines play, time runs out
        (int32_t, Workers, 8),  // threads that answer questions, and as many that change something
        (int32_t, LevelWorkers), // others that play submitted levels again; 0: as many as there are processors
        (double, LevelSeconds, 10),          // of a processor, for one level at most
        (int32_t, LevelsAtOnce, 2),          // for one player
        (std::string, RejectedLevels),       // a folder for levels that don't hold, for a closer look; empty: none

        // --- Accounts
        (int32_t, TokenDays, 7), (int32_t, NameChangeDays, 7),
        (std::vector<std::string>, Administrators),  // by their friend codes: names change hands
        (std::vector<std::string>, BannedWords, ListUsualBannedWords()),  // in names

        // --- How much each may take: see Limits.hpp
        (int32_t, PlayersPerHousehold, 8),        // as much as so many may all that come from one address together
        (int32_t, ConnectionsPerHousehold, 200),
        (int32_t, MegabytesPerPlayer, 20),        // of recordings and saves; the oldest recordings go
        // In a minute
        (int32_t, LoginsPerMinute, 30), (int32_t, AccountsPerMinute, 20), (int32_t, SearchesPerMinute, 60),
        (int32_t, CodesPerMinute, 20), (int32_t, InvitationsPerMinute, 30),

        // --- What players are told. Nothing where it is empty or 0.
        (std::string, Message), (int64_t, NextUpdate),  // the latter in seconds since 1970

        // --- Campaigns
        (std::string, PublicCampaign, "gushmere_mpmap"),
        (int32_t, TurnMinutes, 48 * 60),         // of games that anybody may join; 0: everybody takes his time
        (int32_t, MissedTurns, 3),               // one more, and the machine takes over
        (int32_t, MinutesUntilMachines, 10),     // so long a game waits for more people; one of a level, too

        (int32_t, GamesPerPlayer, 30),       // that run, with those of one level; who has more finds no new ones
        (int32_t, FinishedPerPlayer, 100),   // of each kind; who has more loses the oldest when he begins a new one

        // --- Games of one level
        (int32_t, SingleGameSeats, 4), (int32_t, JoinHours, 24), (int32_t, SubmitHours, 48),
        (int32_t, ListedDays, 30),  // so long finished games stay in their players' lists
        // So long they are kept, and running ones where nobody does anything and no time runs out. 0: for ever. Games that
        // all have left go at once.
        (int32_t, KeptDays, 60), (int32_t, SleepingDays, 365),
        (int32_t, NewcomerDays, 40))  // accounts without a finished level or year, since their last login
    // clang-format on

    int32_t MostListed() const { return GamesPerPlayer + FinishedPerPlayer; }
};

// The file's settings. Writes it, with everything there is to choose, where there is none. Throws, and says in words
// what is wrong with it.
Settings ReadSettings(const std::string& folder);

// Where clients may come from; empty: from everywhere. Behind a proxy that is this machine alone, unless the host says
// otherwise: who goes past the proxy may claim to be anybody, and no limit holds him.
std::string GetListenAddress(const Settings& settings);

// Without TLS everybody in between reads and changes all: that is for a proxy on this machine, and for hosts who say
// so.
bool SpeaksPlainly(const Settings& settings);

}  // namespace Gushmere::Server
