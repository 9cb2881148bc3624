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
//   if (!claim.IsHeld() && claim.RaiseOther(words)) return;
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
    // Asks the game that holds the folder to raise its window, and passes it the command line of this start. Waits for
    // a game that is just starting or ending. Returns false if that game has ended, so that this one now holds the
    // folder, or if it doesn't respond.
    bool RaiseOther(const std::vector<std::string>& words = {});
    // Raises this game's window whenever another start asks for it, and calls `onStart` with its command line.
    using StartHandler = std::function<void(std::vector<std::string> words)>;
    void AnswerOtherStarts(App& app, StartHandler onStart = {});
    void StopAnswering();  // to be called before the game ends

private:
    bool TakeLock();
    // Returns nothing if the other game is just starting or ending and doesn't answer.
    std::optional<bool> SendToOwner(const std::string& words) const;
    void Answer(App& app, float seconds);
    bool Receive();  // returns false while more bytes are to come

    bool isHeld = true;
    int folder = -1, lock = -1, listener = -1, client = -1;
    float waited = 0;
    StartHandler onStart;
    std::string received;  // from `client`, with a zero byte after each word
    bool hasReceived = false;
    Base::Subscription answering;
};

}  // namespace Engine
