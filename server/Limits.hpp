#pragma once
#include <cstdint>
#include <map>
#include <mutex>
#include <string>

#include "core/level/DateTime.hpp"

namespace Gushmere::Server {

// How often somebody did something in this minute, and what he is doing now. Each process counts for itself.
class Limits {
public:
    bool MayAgain(const std::string& who, int timesPerMinute, DateTime now);

    // One of the few things that somebody may do at once.
    class Place {
    public:
        Place(Limits& limits, std::string who, int most);
        ~Place();
        Place(const Place&) = delete;
        bool IsFree() const { return isFree; }

    private:
        Limits& limits;
        std::string who;
        bool isFree;
    };

private:
    std::mutex mutex;
    int64_t minute = 0;
    std::map<std::string, int> times;
    std::map<std::string, int> busy;
};

}  // namespace Gushmere::Server
