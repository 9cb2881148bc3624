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

// What remains of a simulated person between two sessions: the saves, habits, a friend, memories, and the random
// generator that makes all decisions.
struct Life {
    explicit Life(unsigned seed)
        : Seed(seed),
          Random(seed),
          Folder(std::filesystem::temp_directory_path() /
                 ("gushmere-life-" + std::to_string(::getpid()) + "-" + std::to_string(seed))) {
        std::filesystem::remove_all(Folder);
        std::filesystem::create_directories(Folder);
        Server.RunBackgroundTasks();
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
    // Remembers that a button was pressed. The same button in another row of a list counts as known, too.
    void Learn(std::string path) { known.insert(WithoutNumbers(std::move(path))); }
    bool Knows(std::string path) const { return known.contains(WithoutNumbers(std::move(path))); }
    static std::string WithoutNumbers(std::string text) {
        std::ranges::replace_if(
            text, [](char c) { return c >= '0' && c <= '9'; }, '#');
        return text;
    }
    // Records the first fault of each kind, with the actions that led to it.
    void Fault(const std::string& what, const std::string& more = "") {
        if (Faults.contains(what)) return;
        std::string story = more.empty() ? "" : more + "\n";
        for (const auto& one : Story) story += "  " + one + "\n";
        Faults[what] = story;
    }

    // Marks all planned challenges as made with an older version, so that the server has to update them.
    void UpdateGames() {
        auto store = Server.OpenStore();
        for (auto& planned : store.List<Gushmere::Server::Challenge>("")) {
            auto level = nlohmann::json::parse(planned.Level);
            level.at("ReplayVersion") = Gushmere::Level::LATEST_REPLAY_VERSION - 1;
            planned.Level = level.dump();
            store.Update(planned);
        }
    }
    // Sometimes advances the clock by a night, but not if a friend would have to wait.
    void PassNight() {
        if (Friend || !Once(3)) return;
        Server.Pass(std::chrono::hours(8 + Any(30)));
        Server.RunBackgroundTasks();
    }

    // Adds a simulated friend who joins games and bids, but never plays a level.
    void MeetFriend() {
        Friend.emplace(Server.Join("Ida"));
        Friend->Style = "idle";
    }
    bool LetFriendAct() { return Friend && Friend->Act(); }  // there is only a friend if MeetFriend was called
    // Advances the server's clock until reservations of empty seats have expired. Questions of the server expire, too,
    // so the player must not be answering one.
    void LetSeatsExpire() {
        if (!Friend) return;
        Server.Pass(std::chrono::minutes(20));
        Server.RunBackgroundTasks();
        Friend->Player = Server.Join("Ida");  // renews the friend's login, which has expired
    }

    const unsigned Seed;
    std::mt19937 Random, Line{Random()};  // Line is only used for connection errors
    const std::filesystem::path Folder;
    std::vector<std::string> Story;
    std::map<std::string, std::string> Faults;

    Gushmere::Testing::TestServer Server;
    std::optional<Gushmere::Testing::CampaignPlayer> Friend;

    std::string Language = "english";
    bool HasLessons = true, WasInLesson = false;
    // Every second or every tenth click is a double click, because some people double-click everything.
    const int DoubleTaps = Once(4) ? 2 : 10;
    bool IsKilled = false;      // whether the game was killed in this session
    bool WantsToWatch = false;  // whether the player wants to watch somebody's recording
    int Levels = 0, Evenings = 0, Deeds = 0;
    int MostPressed = 0;                    // the highest number of clicks needed to return to the player's land
    std::set<std::string> News;             // campaigns whose latest news the player hasn't read completely
    std::map<std::string, int> Years;       // the year that each campaign has reached
    std::map<std::string, Word> Words;      // by campaign: checks that the town keeps to what it has announced
    std::map<uint64_t, int> ShopsSeen;      // by campaign: the year in which the shops were checked last
    std::map<std::string, uint32_t> Earth;  // by position: the colours of the ground that the player has seen

private:
    std::set<std::string> known;
};
