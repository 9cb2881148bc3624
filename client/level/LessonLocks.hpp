#pragma once
#include <memory>
#include <vector>

#include "core/level/Level.hpp"
#include "engine/scene/Scene.hpp"

namespace Gushmere::Client {

// What a lesson keeps from the player, so that he can't get lost on his way to what it shows.
struct LessonLock {
    bool Saving = false;             // the level has rules of its own, and begins anew next time
    bool Pipes = false;              // no joint begins one
    bool Valves = false;             // nor is turned
    bool Wagons = false;             // buyers keep those that they have
    bool View = false;               // the player neither zooms nor pans
    bool Lease = false;              // he can't give the land back: he doesn't know the calendar yet
    bool Prices = false;             // what he tries costs nothing, and shows none
    bool Tools = false;              // none can be taken
    bool Hints = false;              // nobody else explains anything meanwhile
    const Well* OnlyInto = nullptr;  // pipes elsewhere count as given up
};

// The locks of a level's lessons. Each holds as long as its lesson keeps the token.
//
//   lock = LessonLocks::Of(GetScene()).Hold({.Valves = true});
//   if (LessonLocks::Of(GetScene()).Any(&LessonLock::Valves)) return;
class LessonLocks {
public:
    using Held = std::shared_ptr<const LessonLock>;

    static LessonLocks& Of(Engine::Scene& scene) { return scene.Members.GetOrAdd<LessonLocks>(); }

    [[nodiscard]] Held Hold(LessonLock lock) {
        std::erase_if(locks, [](const auto& one) { return one.expired(); });
        auto held = std::make_shared<const LessonLock>(lock);
        locks.push_back(held);
        return held;
    }
    void HoldForLevel(LessonLock lock) { lasting.push_back(Hold(lock)); }  // whatever becomes of the lesson
    bool Any(bool LessonLock::*what) const {
        for (const auto& one : locks) {
            if (const Held held = one.lock(); held && (*held).*what) return true;
        }
        return false;
    }
    bool AllowsPipe(Level& level, GamePosition end) const {
        for (const auto& one : locks) {
            const Held held = one.lock();
            if (held && held->OnlyInto && WellAt(level.Data(), end) != held->OnlyInto) return false;
        }
        return true;
    }

private:
    std::vector<std::weak_ptr<const LessonLock>> locks;
    std::vector<Held> lasting;
};

}  // namespace Gushmere::Client
