#pragma once
#include <functional>
#include <mutex>
#include <vector>

namespace Engine {

// Runs functions from other threads on the main thread, in order, at the start of the next frame.
class MainThreadQueue {
public:
    void Post(std::function<void()> action);  // may be called from any thread
    void Drain();                             // called by the app once a frame; exceptions are logged

private:
    std::mutex mutex;
    std::vector<std::function<void()>> waiting;
};

}  // namespace Engine
