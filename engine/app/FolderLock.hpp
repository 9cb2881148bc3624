#pragma once
#include <filesystem>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "base/Event.hpp"

namespace Engine {

class App;

// Makes sure that only one running game uses a folder, since two would overwrite each other's saves. The lock is
// released when this object is destroyed and when the program ends, even by a crash.
//
//   FolderLock claim(options.UserFolder);
//   if (!claim.IsHeld() && claim.RaiseRunningGame(words)) return;
//   if (!claim.IsHeld()) return PassOptionsToRunningGame();
//   App app(options);
//   claim.AnswerOtherStarts(app, [](std::vector<std::string> words) { ... });
//
// If a folder can't be locked, as on some network disks, IsHeld is true for every game.
class FolderLock {
public:
    explicit FolderLock(const std::filesystem::path& folder);
    ~FolderLock();
    FolderLock(const FolderLock&) = delete;

    bool IsHeld() const { return isHeld; }
    // Asks the game that holds the folder to show its window, and passes it this program's command line. If the other
    // game is just starting or ending, this method waits. Returns false if the other game doesn't respond, or if it has
    // ended; this program then holds the folder.
    bool RaiseRunningGame(const std::vector<std::string>& words = {});
    // Receives the command line when the program is started again while the game is running. AnswerOtherStarts calls
    // it, and shows the game's window.
    using StartHandler = std::function<void(std::vector<std::string> words)>;
    void AnswerOtherStarts(App& app, StartHandler onStart = {});
    // Call it after App::Run, or a second start waits seconds for an answer.
    void StopAnswering();

private:
    bool TakeLock();
    // Sends the command line to the running game that uses the same data folder. Returns whether that game has shown
    // its window, or nothing if it doesn't answer because it is just starting or ending.
    std::optional<bool> SendToOwner(const std::string& words) const;
    void Answer(App& app, float seconds);
    bool Receive();  // returns true once the whole message has arrived

    bool isHeld = true;
    int folder = -1, lock = -1, listener = -1, client = -1;
    float waited = 0;
    StartHandler onStart;
    std::string received;  // the arguments sent by `client`, each followed by a zero byte
    bool hasReceived = false;
    Base::Subscription answering;
};

}  // namespace Engine
