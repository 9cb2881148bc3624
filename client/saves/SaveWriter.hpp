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

// Writes saves on a separate thread, so that no frame waits for the disk. Saves are written in the order of the calls;
// if several versions of a save are waiting, only the newest is written. Call Finish before accessing a save in another
// way.
//
// If writing fails, the save stays in memory and is retried until it succeeds or a newer version replaces it.
class SaveWriter {
public:
    ~SaveWriter();  // waits for all writes, and retries failed ones once
    void Write(const SaveFile& file, Base::Bytes bytes);
    // Writes a save immediately; returns false if writing fails.
    bool WriteNow(const SaveFile& file, Base::Bytes bytes);
    void Finish();  // waits until every save was written or has failed

    bool HasFailedWrites() const;  // whether writing has failed for any save
    bool TryAgain();               // retries failed writes immediately; returns false if writing still fails
    std::optional<Base::Bytes> FindFailedWrite(const SaveFile& file) const;
    std::vector<std::filesystem::path> ListFailedWrites() const;
    void Forget(const SaveFile& file);  // stops retrying a save that is being deleted or replaced
    // Returns true once for each save that was written to a separate file, because another device has changed the
    // original.
    bool TakeConflictNotice();

private:
    struct Order {
        SaveFile File;
        Base::Bytes Bytes;
    };
    using Lock = std::unique_lock<std::mutex>;
    void Work();
    void Wait(Lock& lock);
    bool Write(Lock& lock, Order order);
    bool RetryFailedWrites(Lock& lock);

    mutable std::mutex mutex;
    std::condition_variable changed;
    std::deque<Order> waiting;
    std::map<std::filesystem::path, Order> refused;
    // The saves that were written to a separate file, and whether the player has been notified of each.
    std::map<std::filesystem::path, bool> beside;
    bool isWriting = false, isEnding = false;
    std::thread thread;  // started when the first save is written
};

}  // namespace Gushmere::Client
