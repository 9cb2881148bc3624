#pragma once
#include <filesystem>
#include <optional>

#include "base/Event.hpp"

namespace Engine {

class App;

// One game at a time uses a folder: two would write over each other's saves. The claim ends with this object, and with
// the program, however that ends.
//
//   FolderClaim claim(options.UserFolder);
//   if (!claim.IsHeld() && claim.ShowOther()) return;
//   if (!claim.IsHeld()) return TellThatItIsOpen();
//   App app(options);
//   claim.Follow(app);
//
// Where a folder can't be locked, as on some network disks, every game holds it.
class FolderClaim {
public:
    explicit FolderClaim(const std::filesystem::path& folder);
    ~FolderClaim();
    FolderClaim(const FolderClaim&) = delete;

    bool IsHeld() const { return isHeld; }
    // Asks the game that holds the folder to come to the front. One that begins or ends is waited for: false if that
    // has ended, and this one holds the folder, or if it doesn't come.
    bool ShowOther();
    // From now on this one does so when it is asked, until it is about to end.
    void Follow(App& app);
    void StopFollowing();

private:
    bool TakeLock();
    std::optional<bool> AskOther() const;  // nothing: it begins or ends, and doesn't answer
    void Answer(App& app, float seconds);

    bool isHeld = true;
    int folder = -1, lock = -1, door = -1, guest = -1;
    float waited = 0;
    Base::Subscription following;
};

}  // namespace Engine
