#include <doctest/doctest.h>

#include <algorithm>
#include <chrono>
#include <ctime>
#include <map>
#include <typeinfo>

#include "tests/client/journeys/OnlineTourist.hpp"

namespace Gushmere::Client {
namespace {

using Clock = std::chrono::steady_clock;

double ProcessorSeconds() {  // other programs don't change what is read here
    timespec time{};
    ::clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

struct Timed : OnlineTourist {
    // Seconds until this holds, with frames as a player has them.
    template <class Test>
    double Measure(Test test) {
        const auto began = Clock::now();
        auto last = began;
        while (!test() && Clock::now() - began < std::chrono::seconds(30)) {
            std::this_thread::sleep_until(last + std::chrono::milliseconds(16));
            const auto now = Clock::now();
            App.Step(std::chrono::duration<float>(now - last).count());
            last = now;
        }
        return std::chrono::duration<double>(Clock::now() - began).count();
    }
    void MeasureFrames() {
        std::string name = "street";
        if (auto* screen = Street().GetOpenScreen()) name = screen->GetNode().GetId() + typeid(*screen).name();
        for (int i = 0; i < 10; ++i) {
            const double before = ProcessorSeconds();
            App.Step(1 / 60.f);
            Frames[name].push_back(ProcessorSeconds() - before);
        }
    }
    bool HasBid() const {
        const auto& online = *MultiplayerCampaign::Instance();
        return online.OfferedLand() && online.PlayerMadeStockBid();
    }
    std::map<std::string, std::vector<double>> Frames;
    double Seconds = 0;  // by the game's clock
    Base::Subscription Counting = App.FrameBegan.Subscribe([this](auto&, float seconds) { Seconds += seconds; });
};

}  // namespace

TEST_CASE("alone nobody waits for machines, and every online screen is drawn in time") {
    Timed game;
    Models::RoomBegin room = game.Get(game.Server.Ask(Endpoints::FindRoom));
    game.Get(MultiplayerCampaign::Instance()->LoadCampaign(room.GameID, room.ServerAdress, room.QueueType, {}));
    const double toTown = game.Measure([&] { return game.IsIn("town"); });
    int levels = 0;
    double toRecap = 0, recapBegan = 0, toLevel = 100;
    for (int idle = 0; game.Levels < 4 && idle < 200;) {
        const int year = MultiplayerCampaign::Instance()->GetRecapOccasion();
        const bool hadBid = !game.IsIn("town") || game.HasBid();
        idle = game.Act() ? 0 : idle + 1;
        if (std::exchange(levels, game.Levels) < game.Levels && recapBegan > 0) {
            toLevel = std::min(toLevel, game.Seconds - std::exchange(recapBegan, 0));
        }
        if (idle > 0) {
            const auto until = Clock::now() + std::chrono::milliseconds(50);
            game.Measure([&] { return Clock::now() > until; });
        }
        if (!game.IsIn("town")) continue;
        if (!hadBid && game.HasBid() && game.Levels > 0) {
            toRecap = std::max(toRecap, game.Measure([&] {
                return MultiplayerCampaign::Instance()->GetRecapOccasion() > year && !game.Street().IsCalm();
            }));
            recapBegan = game.Seconds;
        }
        game.MeasureFrames();
    }
    MESSAGE("lobby to town " << toTown << " s, last bid to recap " << toRecap << " s, from there to the next level "
                             << toLevel << " s");
    CHECK(game.Levels == 4);
    CHECK(toTown < 3);  // 1 on a machine with nothing else to do
    CHECK(toRecap < 3);
    for (auto& [name, frames] : game.Frames) {
        std::ranges::sort(frames);
        const double usual = frames[frames.size() / 2] * 1000, most = frames.back() * 1000;
        MESSAGE(name << ": " << usual << " ms, at most " << most << " ms");
        CHECK(usual < 4);  // 2
    }
}

}  // namespace Gushmere::Client
