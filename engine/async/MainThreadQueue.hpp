#pragma once
#include <functional>
#include <mutex>
#include <vector>

namespace Engine {

// The one way from another thread to the main one: what is posted runs at the start of the next frame, in order.
class MainThreadQueue {
public:
    void Post(std::function<void()> action);  // from any thread
    void Drain();                             // the app, once a frame; a throwing action is logged

private:
    std::mutex mutex;
    std::vector<std::function<void()>> waiting;
};

}  // namespace Engine
