#pragma once
#include <condition_variable>
#include <deque>
#include <map>
#include <mutex>
#include <optional>
#include <thread>
#include <vector>

#include "base/Binary.hpp"
#include "client/saves/SaveFile.hpp"

namespace Gushmere::Client {

// Writes saves on a thread of its own: no frame waits for the disk. They reach it in the order in which they came; of
// one that still waits only the newest is written. Whoever else touches a save calls Finish first.
//
// What the disk refuses isn't lost while the game runs: it is tried again until it succeeds or a newer one takes its
// place.
class SaveWriter {
public:
    ~SaveWriter();  // once all is written, or was tried once more
    void Write(const SaveFile& file, Base::Bytes bytes);
    bool WriteNow(const SaveFile& file, Base::Bytes bytes);  // false: refused for now
    void Finish();                                           // waits until all is written or refused

    bool IsRefused() const;  // some save isn't on the disk
    bool TryAgain();         // at once; false: still refused
    std::optional<Base::Bytes> FindRefused(const SaveFile& file) const;
    std::vector<std::filesystem::path> ListRefused() const;
    void Forget(const SaveFile& file);  // it is deleted or replaced
    // Whether a save had to be written beside one that another device has gone on with; once for each.
    bool TakeWrittenBeside();

private:
    struct Order {
        SaveFile File;
        Base::Bytes Bytes;
    };
    using Lock = std::unique_lock<std::mutex>;
    void Work();
    void Wait(Lock& lock);
    bool Write(Lock& lock, Order order);
    bool WriteRefused(Lock& lock);

    mutable std::mutex mutex;
    std::condition_variable changed;
    std::deque<Order> waiting;
    std::map<std::filesystem::path, Order> refused;
    std::map<std::filesystem::path, bool> beside;  // and whether that was taken note of
    bool isWriting = false, isEnding = false;
    std::thread thread;  // since the first save
};

}  // namespace Gushmere::Client
