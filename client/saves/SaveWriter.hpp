#pragma once
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

#include "base/Binary.hpp"
#include "client/saves/SaveFile.hpp"

namespace Gushmere::Client {

// Writes saves on a thread of its own: no frame waits for the disk. They reach it in the order in which they came; of
// one that still waits only the newest is written. Whoever else touches a save calls Finish first.
class SaveWriter {
public:
    ~SaveWriter();                                        // once all is written
    void Write(const SaveFile& file, Base::Bytes bytes);  // a failure is logged
    void Finish();                                        // waits until all is written

private:
    struct Order {
        SaveFile File;
        Base::Bytes Bytes;
    };
    void Work();

    std::mutex mutex;
    std::condition_variable changed;
    std::deque<Order> waiting;
    bool isWriting = false, isEnding = false;
    std::thread thread;  // since the first save
};

}  // namespace Gushmere::Client
