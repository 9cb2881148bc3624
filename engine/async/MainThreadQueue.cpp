#include "engine/async/MainThreadQueue.hpp"

#include "engine/app/Guard.hpp"

namespace Engine {

void MainThreadQueue::Post(std::function<void()> action) {
    const std::lock_guard lock(mutex);
    waiting.push_back(std::move(action));
}

void MainThreadQueue::Drain() {
    std::vector<std::function<void()>> actions;
    {
        const std::lock_guard lock(mutex);
        actions.swap(waiting);
    }
    for (auto& action : actions) CallGuarded("a posted action", action);
}

}  // namespace Engine
