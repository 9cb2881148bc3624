#pragma once
#include <memory>
#include <vector>

#include "core/level/Level.hpp"
#include "engine/scene/Scene.hpp"

namespace Gushmere::Client {

// The actions that a lesson temporarily disables, so that the player can't prevent its next step.
struct LessonLock {
    bool Saving = false;                 // disables saving, because an interrupted lesson can't be resumed
    bool Pipes = false;                  // if true, the player can't start new pipes
    bool Valves = false;                 // whether opening and closing joints is disabled
    bool Wagons = false;                 // if true, wagons can't be reassigned, and the buyers' signs are hidden
    bool View = false;                   // if true, the player can't zoom or move the view
    bool Lease = false;                  // if true, the player can't end the lease early
    bool Prices = false;                 // whether prices are hidden and purchases are free
    bool Tools = false;                  // whether selecting tools is disabled
    bool Hints = false;                  // if true, hints are disabled
    const Well* RequiredWell = nullptr;  // if set, pipes that don't lead to this well are cancelled
};

// Contains the locks with which a level's lessons disable some of the player's actions. A lock is active as long as the
// lesson keeps the returned token.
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
    // Keeps the lock until the level closes, even if the lesson ends earlier.
    void LockForLevel(LessonLock lock) { lasting.push_back(Hold(lock)); }
    template <class T>
    bool Any(T LessonLock::*what) const {
        for (const auto& one : locks) {
            if (const Held held = one.lock(); held && (*held).*what) return true;
        }
        return false;
    }
    bool AllowsPipe(Level& level, GamePosition end) const {
        for (const auto& one : locks) {
            const Held held = one.lock();
            if (held && held->RequiredWell && WellAt(level.Data(), end) != held->RequiredWell) return false;
        }
        return true;
    }

private:
    std::vector<std::weak_ptr<const LessonLock>> locks;
    std::vector<Held> lasting;
};

}  // namespace Gushmere::Client
