#pragma once
#include <filesystem>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "base/Event.hpp"

namespace Engine {

class App;

// One game at a time uses a folder: two would write over each other's saves. The claim ends with this object, and with
// the program, however that ends.
//
//   FolderClaim claim(options.UserFolder);
//   if (!claim.IsHeld() && claim.ShowOther(words)) return;
//   if (!claim.IsHeld()) return TellThatItIsOpen();
//   App app(options);
//   claim.Follow(app, [](std::vector<std::string> words) { ... });
//
// Where a folder can't be locked, as on some network disks, every game holds it.
class FolderClaim {
public:
    explicit FolderClaim(const std::filesystem::path& folder);
    ~FolderClaim();
    FolderClaim(const FolderClaim&) = delete;

    bool IsHeld() const { return isHeld; }
    // Asks the game that holds the folder to come to the front, and hands over what this start was told. One that
    // begins or ends is waited for: false if that has ended, and this one holds the folder, or if it doesn't come.
    bool ShowOther(const std::vector<std::string>& words = {});
    // From now on this one does so when it is asked, until it is about to end.
    using Hearer = std::function<void(std::vector<std::string> words)>;
    void Follow(App& app, Hearer hears = {});
    void StopFollowing();

private:
    bool TakeLock();
    std::optional<bool> AskOther(const std::string& told) const;  // nothing: it begins or ends, and doesn't answer
    void Answer(App& app, float seconds);
    bool Hear();  // false: there is more to come

    bool isHeld = true;
    int folder = -1, lock = -1, door = -1, guest = -1;
    float waited = 0;
    Hearer hears;
    std::string told;  // by the guest, a zero byte after each word
    bool hasHeard = false;
    Base::Subscription following;
};

}  // namespace Engine
