/*
 * Builds a table of campaigns from either a database or a folder, with MpStatsExtractor doing the
 * extraction in both cases. The extractor gets a function that turns a URL into text. For a folder
 * that function is GetText, which asks a server over HTTP; for a database it is GetTextFrom, which
 * answers the same URLs from the tables. In the database case the games and, if wanted, their
 * recordings are also loaded here before the table is written.
 */
#include <curl/curl.h>

#include <filesystem>
#include <iostream>
#include <memory>

#include "core/level/BinaryRecords.hpp"
#include "core/multiplayer/Messages.hpp"
#include "core/records/Json.hpp"
#include "server/store/Database.hpp"
#include "server/store/Tables.hpp"
#include "tools/gushmere-tools/Tool.hpp"
#include "tools/online-stats/MpStatsExtractor.hpp"

namespace Gushmere::Tools {
namespace {

// libcurl may deliver a response in several pieces, so each is appended. Returning a number other
// than the bytes received would make libcurl abort the transfer.
size_t Collect(const char* data, size_t size, size_t count, void* text) {
    static_cast<std::string*>(text)->append(data, size * count);
    return size * count;
}

std::string GetText(const std::string& url) {
    constexpr long Seconds = 30;
    const std::unique_ptr<CURL, void (*)(CURL*)> request(curl_easy_init(), curl_easy_cleanup);
    std::string text;
    curl_easy_setopt(request.get(), CURLOPT_URL, url.c_str());
    curl_easy_setopt(request.get(), CURLOPT_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(request.get(), CURLOPT_SSL_VERIFYPEER, 0L);  // private servers use self-signed certificates
    curl_easy_setopt(request.get(), CURLOPT_SSL_VERIFYHOST, 0L);
    // Turns HTTP statuses from 400 up into a failed result, so that an error page isn't returned
    // as if it were a definition.
    curl_easy_setopt(request.get(), CURLOPT_FAILONERROR, 1L);
    curl_easy_setopt(request.get(), CURLOPT_TIMEOUT, Seconds);
    curl_easy_setopt(request.get(), CURLOPT_WRITEFUNCTION, Collect);
    curl_easy_setopt(request.get(), CURLOPT_WRITEDATA, &text);
    const CURLcode result = curl_easy_perform(request.get());
    if (result != CURLE_OK) throw std::runtime_error(url + ": " + curl_easy_strerror(result));
    return text;
}

// Returns what a server would answer for /campaigns/ID and /levelconfigs/ID, read directly from its database.
std::string GetTextFrom(Server::Database& db, const std::string& url) {
    // The ID is whatever follows the last slash: ".../campaigns/12" gives 12. If no row has that
    // ID, value() throws below.
    const int id = std::stoi(url.substr(url.rfind('/') + 1));
    if (url.find("/levelconfigs/") != std::string::npos) {
        const auto rules = db.Find<Server::LevelRules>("WHERE ID = ?", id).value();
        return ToJson(
            Multiplayer::Models::GetLevelConfig{rules.ID, rules.Name, rules.Version, rules.Rules, rules.DeepRules});
    }
    const auto found = db.Find<Server::Definition>("WHERE ID = ?", id).value();
    return ToJson(Multiplayer::Models::GetCampaignDefinition{found.ID, found.Name, found.Version, found.Difficulty,
                                                             found.Campaign, found.LevelRulesID, found.RivalsID});
}

void ExtractStatistics(const std::string& address, const std::string& table, bool runsReplays) {
    Server::Database db(address);
    // The extractor's callback refers to db, so db is declared first and outlives it.
    Multiplayer::MpStatsExtractor extractor(
        "", [&](const std::string& url) { return GetTextFrom(db, url); }, std::cout);
    std::vector<Multiplayer::MpCampaign> campaigns;
    // Fetches one game at a time in order of ID, each query continuing after the last ID seen.
    // With IDs 3 and 7, the queries use 0, 3 and 7, and the last finds nothing and ends the loop.
    // The step also runs after a continue, so a damaged game isn't fetched again.
    for (int last = 0; const auto next = db.Find<Server::GameRecord>("WHERE ID > ? ORDER BY ID", last);
         last = next->ID) {
        try {
            campaigns.push_back(Multiplayer::MpCampaign::FromStoredText(
                next->Record, [&](int id) { return extractor.GetDefinition(id); }));
        } catch (const std::exception& error) {
            std::cerr << "Game " << next->ID << " is damaged and left out. " << error.what() << '\n';
            continue;
        }
        if (!runsReplays) continue;
        for (const auto& recording : db.List<Server::Recording>("WHERE GameID = ?", next->ID)) {
            // A damaged game never gets this far, so the last campaign in the list is the one just
            // read from this record.
            auto* player = campaigns.back().FindPlayer(recording.PlayerID);
            // Skips recordings of players who have left their seat, because there is nothing to replay.
            if (!player || !player->LevelReplays.contains(recording.Occasion)) continue;
            player->LevelReplays[recording.Occasion].LevelCommands = LevelCommandListFromBase64(recording.Commands);
        }
    }
    extractor.WriteAllToCsv(campaigns, table, runsReplays);
}

}  // namespace

int OnlineStats(Words words) {
    const Arguments arguments(words, {"--server", "--replays"});
    if (arguments.Count() != 2)
        throw UsageError("A server's database or a folder of stored campaigns, and a file for the table are needed");
    const std::string replays = arguments.Text("--replays").value_or("no");
    if (replays != "yes" && replays != "no") throw UsageError("--replays is yes or no");
    const std::string& source = arguments[0];
    if (!std::filesystem::is_directory(source)) {
        const bool isFile = std::filesystem::exists(source);
        if (!isFile && source.find(':') == std::string::npos) throw std::runtime_error("There is no " + source);
        ExtractStatistics((isFile ? "sqlite3:" : "") + source, arguments[1], replays == "yes");
        return 0;
    }
    Multiplayer::MpStatsExtractor extractor(arguments.Text("--server").value_or("http://localhost:5000"), GetText,
                                            std::cout);
    extractor.WriteAllToCsv(arguments[0], arguments[1], replays == "yes");
    return 0;
}

}  // namespace Gushmere::Tools
