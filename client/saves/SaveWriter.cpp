#include "client/saves/SaveWriter.hpp"

#include <algorithm>

#include "base/Log.hpp"

namespace Gushmere::Client {

SaveWriter::~SaveWriter() {
    {
        const std::lock_guard lock(mutex);
        isEnding = true;
    }
    changed.notify_all();
    if (thread.joinable()) thread.join();
}

void SaveWriter::Write(const SaveFile& file, Base::Bytes bytes) {
    {
        const std::lock_guard lock(mutex);
        std::erase_if(waiting, [&](const Order& older) { return older.File.Path() == file.Path(); });
        waiting.push_back({file, std::move(bytes)});
    }
    if (!thread.joinable()) thread = std::thread([this] { Work(); });
    changed.notify_all();
}

void SaveWriter::Finish() {
    std::unique_lock lock(mutex);
    changed.wait(lock, [this] { return waiting.empty() && !isWriting; });
}

void SaveWriter::Work() {
    std::unique_lock lock(mutex);
    while (true) {
        changed.wait(lock, [this] { return !waiting.empty() || isEnding; });
        if (waiting.empty()) return;
        const Order order = std::move(waiting.front());
        waiting.pop_front();
        isWriting = true;
        lock.unlock();
        try {
            order.File.Write(order.Bytes);
        } catch (const std::exception& error) {
            Base::Log("SaveWriter").Error("{} isn't written: {}", order.File.Path().filename().string(), error.what());
        }
        lock.lock();
        isWriting = false;
        changed.notify_all();
    }
}

}  // namespace Gushmere::Client
