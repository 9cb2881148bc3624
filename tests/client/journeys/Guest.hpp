#pragma once
#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <chrono>
#include <csignal>
#include <filesystem>
#include <fstream>
#include <map>
#include <stdexcept>
#include <string>
#include <thread>

#include "core/records/Json.hpp"
#include "engine/net/Http.hpp"
#include "tests/client/journeys/OnlineTourist.hpp"
#include "tests/client/journeys/Wire.hpp"

namespace Gushmere::Client {

// The data that four simulated players share. Each player writes a log file with one line for each event.
struct Party {
    std::string Folder, Server, OtherServer, Database;
    std::filesystem::path GetLogPath(const std::string& name) const { return Folder + "/" + name + ".diary"; }
};

// Simulates one player in a separate process, which ends with _exit or is killed. The player's files remain.
struct Guest : OnlineTourist {
    struct ClosesGame {};  // thrown when a player closes the game to continue later

    Guest(const Party& party, const std::string& name)
        : OnlineTourist(FindSaves(party, name)), Party(party), Name(name) {
        removal.Folder.clear();
        auto made = std::make_unique<Wire>();
        Line = made.get();
        App.Http.SetTransport("https://", std::move(made));
        Line->Leaves = [this](const Engine::HttpRequest& request) { Sends(request); };
        Line->Answered = [this](const Engine::HttpRequest& request) { HandleAnswered(request); };
        Server.SetBaseURL(party.Server);
        Get(Server.LogIn());
    }
    // Removes the callbacks, because closing the game saves an open level and would call this destroyed object.
    ~Guest() override { Line->Leaves = Line->Answered = {}; }

    // Plays until the game returns to the main menu.
    void Play() {
        Join();
        for (int idle = 0; !IsIn(SceneSwitcher::MenuSceneName);) {
            const bool isBusy = DoExtraAction() || Act();
            idle = isBusy ? 0 : idle + 1;
            if (isBusy) lastDeed = Clock::now();
            if (idle > 0) {
                Hand.Wait(0.2f);
                // Leaves processor time to the processes of the other players.
                std::this_thread::sleep_for(std::chrono::milliseconds(2));
            }
            Expect(Clock::now() - lastDeed < Patience, "go on");
        }
        if (GetLines().find("Error") != std::string::npos) throw std::runtime_error(GetLines());
        if (HasSeenFarewell) WriteEnd();
    }
    // Logs the players' ranks and final results, as this game shows them.
    void WriteEnd() {
        std::string end = "end, ranks";
        for (const auto& one : SavefileHelper::Instance()->Progress().MpGameResults[GameID]) {
            end += " " + std::to_string(one.PlayerID) + ":" + std::to_string(one.Rank);
        }
        const auto save = SavefileHelper::Instance()->LoadMultiplayerCampaign(GameID);
        // For each player: the last recorded year, and the money at that time.
        std::map<int, std::pair<int, int>> money;
        for (const auto& year : save.MultiplayerData->OccasionRecaps) {
            for (const auto& player : year.PlayerRecaps) {
                auto& latest = money[player.PlayerID];
                latest = std::max(latest, {year.Occasion, player.NewBalance});
            }
        }
        for (const auto& [player, latest] : money) {
            end += ", " + std::to_string(player) + " had " + std::to_string(latest.second) + " in " +
                   std::to_string(latest.first);
        }
        Write(end);
        if (!save.MultiplayerData->LeaveNotifiedPlayerIDs.empty()) Write("heard of the leaver");
    }
    void Expect(bool holds, const std::string& what) {
        if (!holds) throw std::runtime_error("he can't " + what + ", " + Tell());
    }
    void Write(const std::string& line) { std::ofstream(Party.GetLogPath(Name), std::ios::app) << line << std::endl; }
    std::string Read() const {
        std::ifstream file(Party.GetLogPath(Name));
        return {std::istreambuf_iterator<char>(file), {}};
    }
    bool HasWritten(const std::string& line) const {
        return ("\n" + Read()).find("\n" + line + "\n") != std::string::npos;
    }

    // Buys something affordable once a year. Returns whether the player did anything.
    bool GoShopping() {
        if (!IsIn("town") || shoppedIn == Year() || !Street().IsCalm() || !Data().ActivePlayer().HasEstate())
            return false;
        if (std::exchange(shoppedIn, Year()) == Year() || Data().ActivePlayer().Money() < 5000) return false;
        for (int i = 1; i <= static_cast<int>(Campaign::TownBuildings.size()); ++i) {
            const auto type = static_cast<BuildingType>(i);
            auto* building = Street().FindBuilding(type);
            if (!building || !building->IsConstructed() || type == BuildingType::TOWNHALL || type == BuildingType::BANK)
                continue;
            Touch(*building);
            Hand.Wait(1.5f);
            for (Engine::Button* one : GetButtons()) {
                if (!one->GetNode().GetPath().ends_with("/0/button")) continue;
                Touch(*one);
                if (PressAny({"confirmButton"})) return true;
                break;
            }
            PressAny({"exitButton"});
        }
        return true;
    }

    // --- Behaviour that differs between players
    // By default, the players request a game one after the other.
    virtual void JoinGame() {
        const int door = ::open((Party.Folder + "/door").c_str(), O_CREAT | O_RDWR, 0600);
        ::flock(door, LOCK_EX);
        Get(Server.Ask(Endpoints::FindRoom));
        ::close(door);
    }
    virtual bool DoExtraAction() { return false; }
    virtual void Sends(const Engine::HttpRequest& request) {
        if (!IsRequestTo(request, "submitgame")) return;
        const auto level = CampaignManager::Instance()->FindFinishedLevel(GameID);
        if (!level) return;  // null if a simulated cheater sends the result of another level
        Write("level " + std::to_string(level->Occasion) + " " + std::to_string(level->Score));
    }
    virtual void HandleAnswered(const Engine::HttpRequest&) {}

    static bool IsRequestTo(const Engine::HttpRequest& request, std::string_view what) {
        return request.Url.find(what) != std::string::npos;
    }
    MultiplayerCampaign& Online() { return *MultiplayerCampaign::Instance(); }
    static void FinishSaving() {
        SavefileHelper::Instance()->FinishWriting();
    }  // waits until everything is on the disk
    int Year() { return CampaignManager::Instance()->CampaignData() ? Data().Occasion : 0; }

    const Client::Party Party;
    const std::string Name;
    Wire* Line;

private:
    using Clock = std::chrono::steady_clock;
    static constexpr std::chrono::seconds Patience{120};  // the time limit; other players can be slow

    static std::string FindSaves(const Client::Party& party, const std::string& name) {
        KeptFolder = party.Folder + "/" + name;
        return "";
    }
    void Join() {
        Write("user " + std::to_string(Server.Session.UserID));
        auto games = Get(Server.Ask(Endpoints::GetActiveCampaigns));
        if (games.empty()) {
            JoinGame();
            games = Get(Server.Ask(Endpoints::GetActiveCampaigns));
        }
        const auto& game = games.at(0);
        GameID = game.ID;
        Get(Online().LoadCampaign(game.ID, game.CampaignServerUrl, game.QueueType, {}));
        lastDeed = Clock::now();
    }
    std::string Tell() {
        std::string seen = "year " + std::to_string(Year()) + ", last pressed " + Last + ", could press:\n";
        for (const auto* button : GetButtons()) seen += button->GetNode().GetPath() + "\n";
        if (Online().LastCampaignStatus) seen += ToJson(*Online().LastCampaignStatus) + "\n";
        return seen + GetLines();
    }

    Clock::time_point lastDeed = Clock::now();
    int shoppedIn = 0;
};

}  // namespace Gushmere::Client
