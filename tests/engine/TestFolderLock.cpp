#include <future>
#include <optional>

#include "engine/app/FolderLock.hpp"
#include "tests/Test.hpp"
#include "tests/engine/Game.hpp"

using namespace Engine;

TEST_CASE("only one game at a time uses a folder, and a second start shows its window") {
    for (const bool hasWindow : {true, false}) {
        CAPTURE(hasWindow);
        Game game(hasWindow);
        std::optional<FolderLock> first(game.UserFolder);
        CHECK(first->IsHeld());
        std::vector<std::string> heard;
        first->AnswerOtherStarts(game.App, [&](std::vector<std::string> words) { heard = std::move(words); });
        for (int start = 0; start < 3; ++start) {
            FolderLock second(game.UserFolder);
            REQUIRE_FALSE(second.IsHeld());
            auto isShown = std::async(std::launch::async, [&] {
                return second.RaiseRunningGame({"--server", "", "a b"});
            });
            while (isShown.wait_for(std::chrono::milliseconds(1)) != std::future_status::ready) game.Hand.Step();
            CHECK(isShown.get() == hasWindow);
            CHECK(std::exchange(heard, {}) == std::vector<std::string>{"--server", "", "a b"});
        }
        // A program that starts while another one is ending must wait until the folder is released, even if the ending
        // program still reacts to requests.
        FolderLock next(game.UserFolder);
        REQUIRE_FALSE(next.IsHeld());
        auto isShown = std::async(std::launch::async, [&] { return next.RaiseRunningGame(); });
        CHECK(isShown.wait_for(std::chrono::milliseconds(200)) == std::future_status::timeout);
        first->StopAnswering();
        CHECK(isShown.wait_for(std::chrono::milliseconds(200)) == std::future_status::timeout);
        first.reset();
        CHECK_FALSE(isShown.get());
        CHECK(next.IsHeld());
    }
}
