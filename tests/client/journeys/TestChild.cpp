#include "tests/client/journeys/Child.hpp"

// THOROUGH=1 takes every moment of many campaigns: some minutes.
TEST_CASE("child in town") {
    const bool isThorough = std::getenv("THOROUGH") != nullptr;
    const auto moments = GatherMoments(isThorough ? 6 : 2);
    REQUIRE(moments.size() > 100);
    const char* seed = std::getenv("THOROUGH");
    Child child(seed ? static_cast<unsigned>(std::atoi(seed)) : 7);
    const size_t step = isThorough ? 11 : moments.size() / 15;
    int presses = 0;
    for (size_t i = 0; i < moments.size(); i += step) {
        child.Begin(moments[i]);
        const int occasion = child.Data().Occasion;
        for (int press = 0; press < 150; ++press, ++presses) {
            if (child.Any(60) == 0 || !child.IsInTown()) child.Die();
            child.PressAnything();
            child.Hand.Step(1 + child.Any(20));
            INFO(moments[i].Campaign << " " << i << ", occasion " << occasion << ", pressed:\n" << child.Tell());
            CHECK(child.GetLines() == "");
            child.Lines.clear();
        }
        const bool isHome = child.GoHome();
        std::string pressable;
        if (!isHome) {
            for (const auto* button : child.GetButtons()) pressable += button->GetNode().GetPath() + "\n";
        }
        INFO(moments[i].Campaign << " " << i << ", occasion " << occasion << ", pressed:\n"
                                 << child.Tell() << "could press:\n"
                                 << pressable);
        CHECK(isHome);
        CHECK(child.GetLines() == "");
        child.Lines.clear();
    }
    MESSAGE(presses << " presses, " << child.purse.Saves << " saves");
}
