#include "client/saves/SaveWriter.hpp"

#include <algorithm>
#include <chrono>
#include <utility>

#include "base/Log.hpp"

namespace Gushmere::Client {
namespace {

constexpr auto RetryInterval = std::chrono::seconds(3);

}  // namespace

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

bool SaveWriter::WriteNow(const SaveFile& file, Base::Bytes bytes) {
    Lock lock(mutex);
    Wait(lock);
    const bool isWritten = Write(lock, {file, std::move(bytes)});
    lock.unlock();
    // Starts the thread, which retries saves that couldn't be written.
    if (!isWritten && !thread.joinable()) thread = std::thread([this] { Work(); });
    return isWritten;
}

void SaveWriter::Finish() {
    Lock lock(mutex);
    Wait(lock);
}

void SaveWriter::Wait(Lock& lock) {
    changed.wait(lock, [this] { return waiting.empty() && !isWriting; });
}

bool SaveWriter::HasFailedWrites() const {
    const std::lock_guard lock(mutex);
    return !refused.empty();
}

bool SaveWriter::TryAgain() {
    Lock lock(mutex);
    Wait(lock);
    return RetryFailedWrites(lock);
}

std::optional<Base::Bytes> SaveWriter::FindFailedWrite(const SaveFile& file) const {
    const std::lock_guard lock(mutex);
    const auto found = refused.find(file.Path());
    return found == refused.end() ? std::nullopt : std::optional(found->second.Bytes);
}

std::vector<std::filesystem::path> SaveWriter::ListFailedWrites() const {
    const std::lock_guard lock(mutex);
    std::vector<std::filesystem::path> paths;
    for (const auto& [path, order] : refused) paths.push_back(path);
    return paths;
}

// Waits until all saves are written, and stops retrying the save in this file.
void SaveWriter::Forget(const SaveFile& file) {
    Lock lock(mutex);
    Wait(lock);
    refused.erase(file.Path());
}

bool SaveWriter::TakeConflictNotice() {
    const std::lock_guard lock(mutex);
    bool isNew = false;
    for (auto& [path, isTaken] : beside) isNew |= !std::exchange(isTaken, true);
    return isNew;
}

// Writes one file at a time. The lock is released while writing, so that the game can continue.
bool SaveWriter::Write(Lock& lock, Order order) {
    isWriting = true;
    lock.unlock();
    bool isWritten = false, isBeside = false;
    std::string failure;
    try {
        isBeside = !order.File.Write(order.Bytes);
        isWritten = true;
    } catch (const std::exception& error) {
        failure = error.what();
    }
    lock.lock();
    isWriting = false;
    const std::filesystem::path path = order.File.Path();
    if (isBeside) beside.try_emplace(path, false);
    if (isWritten) {
        refused.erase(path);
    } else {
        if (!refused.contains(path)) {
            Base::Log("SaveWriter")
                .Info("{} couldn't be written yet, and the player sees a warning: {}", path.filename().string(),
                      failure);
        }
        refused.insert_or_assign(path, std::move(order));
    }
    changed.notify_all();
    return isWritten;
}

bool SaveWriter::RetryFailedWrites(Lock& lock) {
    std::vector<std::filesystem::path> paths;
    for (const auto& [path, order] : refused) paths.push_back(path);
    for (const auto& path : paths) {  // uses a copy of the list, because writing may change `refused`
        if (const auto order = refused.find(path); order != refused.end()) Write(lock, order->second);
    }
    return refused.empty();
}

void SaveWriter::Work() {
    Lock lock(mutex);
    const auto hasWork = [this] { return (!waiting.empty() && !isWriting) || isEnding; };
    while (true) {
        if (refused.empty()) {
            changed.wait(lock, hasWork);
        } else if (!changed.wait_for(lock, RetryInterval, hasWork) && !isWriting) {
            RetryFailedWrites(lock);
        }
        if (!waiting.empty() && !isWriting) {
            Order order = std::move(waiting.front());
            waiting.pop_front();
            Write(lock, std::move(order));
        } else if (isEnding && waiting.empty()) {
            RetryFailedWrites(lock);
            return;
        }
    }
}

}  // namespace Gushmere::Client
