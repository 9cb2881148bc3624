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

// Writes saves on a separate thread, so that no frame waits for the disk. They are written in their order, and of
// several waiting versions only the newest. Call Finish before accessing a save in another way.
//
// If the disk refuses a save, it stays in memory and is tried again until it succeeds or a newer one replaces it.
class SaveWriter {
public:
    ~SaveWriter();  // waits until everything was written or tried once more
    void Write(const SaveFile& file, Base::Bytes bytes);
    bool WriteNow(const SaveFile& file, Base::Bytes bytes);  // returns false if the disk refuses
    void Finish();                                           // waits until everything was written or refused

    bool IsRefused() const;  // whether any save isn't on the disk
    bool TryAgain();         // immediately; returns false if the disk still refuses
    std::optional<Base::Bytes> FindRefused(const SaveFile& file) const;
    std::vector<std::filesystem::path> ListRefused() const;
    void Forget(const SaveFile& file);  // cancels waiting versions of a save that is being deleted or replaced
    // Returns true once for each save that was written to a separate file, because another device has changed the
    // original.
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
    std::map<std::filesystem::path, bool> beside;  // with a flag that is set when it was reported
    bool isWriting = false, isEnding = false;
    std::thread thread;  // started with the first save
};

}  // namespace Gushmere::Client
