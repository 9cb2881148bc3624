#pragma once
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <map>
#include <memory>
#include <nlohmann/json.hpp>
#include <optional>
#include <random>
#include <set>
#include <string>
#include <vector>

#include "core/level/Level.hpp"
#include "server/store/Tables.hpp"
#include "tests/client/journeys/Word.hpp"
#include "tests/server/CampaignPlayer.hpp"

// What outlives a person's evenings with the game: his folder, his habits, his friend, what he remembers, and the
// chance that decides everything in his life.
struct Life {
    explicit Life(unsigned seed)
        : Seed(seed),
          Random(seed),
          Folder(std::filesystem::temp_directory_path() /
                 ("gushmere-life-" + std::to_string(::getpid()) + "-" + std::to_string(seed))) {
        std::filesystem::remove_all(Folder);
        std::filesystem::create_directories(Folder);
        Server.DoChores();
        if (Seed % 2 == 0) UpdateGames();
    }
    ~Life() { std::filesystem::remove_all(Folder); }
    Life(const Life&) = delete;
    Life& operator=(const Life&) = delete;

    int Any(int count) { return static_cast<int>(Random() % static_cast<unsigned>(count)); }
    bool Once(int inSoMany) { return Any(inSoMany) == 0; }

    void Note(std::string what) {
        if (std::getenv("TELL")) std::fprintf(stderr, "%s\n", what.c_str());
        Story.push_back(std::move(what));
        if (Story.size() > 40) Story.erase(Story.begin());
    }
    // What he has pressed; of equal rows he knows one as well as the other.
    void Learn(std::string path) { known.insert(WithoutNumbers(std::move(path))); }
    bool Knows(std::string path) const { return known.contains(WithoutNumbers(std::move(path))); }
    static std::string WithoutNumbers(std::string text) {
        std::ranges::replace_if(
            text, [](char c) { return c >= '0' && c <= '9'; }, '#');
        return text;
    }
    // The first of each kind, with what led to it.
    void Fault(const std::string& what, const std::string& more = "") {
        if (Faults.contains(what)) return;
        std::string story = more.empty() ? "" : more + "\n";
        for (const auto& one : Story) story += "  " + one + "\n";
        Faults[what] = story;
    }

    // Game and server are of today; what had been planned is of a version before.
    void UpdateGames() {
        auto store = Server.OpenStore();
        for (auto& planned : store.List<Gushmere::Server::Challenge>("")) {
            auto level = nlohmann::json::parse(planned.Level);
            level.at("ReplayVersion") = Gushmere::Level::LATEST_REPLAY_VERSION - 1;
            planned.Level = level.dump();
            store.Update(planned);
        }
    }
    // Where others wait for him he is back at once.
    void PassNight() {
        if (Friend || !Once(3)) return;
        Server.Pass(std::chrono::hours(8 + Any(30)));
        Server.DoChores();
    }

    // A friend who takes seats and bids, but does nothing on his land.
    void MeetFriend() {
        Friend.emplace(Server.Join("Ida"));
        Friend->Style = "idle";
    }
    bool LetFriendAct() {
        if (!Friend) return false;  // who plays alone may open an online town, too
        if (Friend->Act()) return true;
        Server.Pass(std::chrono::minutes(20));  // free seats aren't held for ever
        Server.DoChores();
        Friend->Player = Server.Join("Ida");  // a login doesn't last for ever, either
        return false;
    }

    const unsigned Seed;
    std::mt19937 Random, Line{Random()};  // what goes wrong between game and server has a chance of its own
    const std::filesystem::path Folder;
    std::vector<std::string> Story;
    std::map<std::string, std::string> Faults;

    Gushmere::Testing::TestServer Server;
    std::optional<Gushmere::Testing::CampaignPlayer> Friend;

    std::string Language = "english";
    bool HasLessons = true, WasInClass = false;
    const int DoubleTaps = Once(4) ? 2 : 10;  // one in so many; some press everything twice
    bool IsKilled = false;                    // the game was, this evening
    bool WantsToWatch = false;                // somebody's recording
    int Levels = 0, Evenings = 0, Deeds = 0;
    int MostPressed = 0;                    // until he was back at work
    std::set<std::string> News;             // campaigns whose latest year he hasn't heard all about
    std::map<std::string, int> Years;       // that his campaigns have come to
    std::map<std::string, Word> Words;      // what he was told in his campaigns
    std::map<uint64_t, int> ShopsSeen;      // by campaign: in which year
    std::map<std::string, uint32_t> Earth;  // colours of the lands that he has seen, by place

private:
    std::set<std::string> known;
};
