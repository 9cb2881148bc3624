#include <algorithm>
#include <map>
#include <typeinfo>

#include "tests/Processor.hpp"
#include "tests/client/journeys/OnlineTourist.hpp"

namespace Gushmere::Client {
namespace {

struct Timed : OnlineTourist {
    // Runs the game until the condition holds, and returns how many seconds this would take on an idle machine. Each
    // frame counts with its processor time, but at least a 60th of a second.
    template <class Test>
    double Measure(Test test) {
        constexpr double Frame = 1 / 60., Most = 30;
        double seconds = 0;
        while (!test() && seconds < Most) {
            const double before = ProcessorSeconds(CLOCK_PROCESS_CPUTIME_ID);
            App.Step(Frame);
            seconds += std::max(Frame, ProcessorSeconds(CLOCK_PROCESS_CPUTIME_ID) - before);
        }
        return seconds;
    }
    void MeasureFrames() {
        std::string name = "street";
        if (auto* screen = Street().GetOpenScreen()) name = screen->GetNode().GetId() + typeid(*screen).name();
        for (int i = 0; i < 10; ++i) {
            const double before = ProcessorSeconds(CLOCK_THREAD_CPUTIME_ID);
            App.Step(1 / 60.f);
            Frames[name].push_back(ProcessorSeconds(CLOCK_THREAD_CPUTIME_ID) - before);
        }
    }
    bool HasBid() const {
        const auto& online = *MultiplayerCampaign::Instance();
        return online.OfferedLand() && online.PlayerMadeStockBid();
    }
    std::map<std::string, std::vector<double>> Frames;
    double Seconds = 0;  // seconds that have passed on the game's clock
    Base::Subscription Counting = App.FrameBegan.Subscribe([this](auto&, float seconds) { Seconds += seconds; });
};

}  // namespace

TEST_CASE("alone, AI turns cause no delays, and every online screen is drawn in time") {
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
        if (idle > 0) game.Hand.Step(3);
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
    CHECK(toTown < 3);  // in seconds; about 1 on an idle machine
    CHECK(toRecap < 3);
    for (auto& [name, frames] : game.Frames) {
        std::ranges::sort(frames);
        const double usual = frames[frames.size() / 2] * 1000, most = frames.back() * 1000;
        MESSAGE(name << ": " << usual << " ms, at most " << most << " ms");
        CHECK(usual < 4);  // in milliseconds; about 2 on an idle machine
    }
}

}  // namespace Gushmere::Client
