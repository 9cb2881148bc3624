#include "client/saves/SaveHistory.hpp"

#include <string>

#include "tests/Test.hpp"

using namespace Gushmere::Client;

namespace {

// Creates a history from a text: "a3 b1" is the third save of session a, then the first save of session b.
SaveHistory Play(std::string_view runs) {
    SaveHistory played;
    for (size_t at = 0; at + 1 < runs.size(); at += 3) played.Add(static_cast<uint64_t>(runs[at]), runs[at + 1] - '0');
    return played;
}

}  // namespace

TEST_CASE("a save that contains the other one's last run is its continuation") {
    struct {
        const char *Here, *There;
        Lead Expected;
    } const cases[] = {
        {"a1", "a1", Lead::Same},       {"a2", "a1", Lead::Ahead},
        {"a1", "a1 b1", Lead::Behind},  {"a1 b2", "a1 b1 c4", Lead::Both},
        {"a2 b1", "a2 c1", Lead::Both}, {"a2 b1", "a1 b1 a3", Lead::Behind},
        {"", "", Lead::Same},           {"a1", "", Lead::Both},
    };
    for (const auto& [here, there, expected] : cases) {
        CAPTURE(here);
        CAPTURE(there);
        CHECK(Compare(Play(here), Play(there)) == expected);
    }
}

TEST_CASE("if two devices have chosen differently, neither choice wins automatically") {
    SaveHistory here = Play("a1 b1"), there = Play("a1 c1");
    here.TakeOver(Play("a1 c1"), true);
    there.TakeOver(Play("a1 b1"), true);
    CHECK(Compare(here, there) == Lead::Both);
    CHECK(Compare(here, Play("a1 b1")) == Lead::Same);
    // This save is behind, because the other one continues its history.
    CHECK(Compare(here, Play("a1 b1 d1")) == Lead::Behind);
    CHECK(Compare(here, Play("a1 c1")) == Lead::Ahead);
}

TEST_CASE("a save that replaces another one is newer on all devices, and stores whether the player has chosen it") {
    for (const bool isRejected : {false, true}) {
        SaveHistory chosen = Play("a1 b1");
        const SaveHistory other = Play("a1 c1 d2");
        chosen.TakeOver(other, isRejected);
        chosen.Add('e', 1);
        CHECK(Compare(chosen, other) == Lead::Ahead);
        CHECK(Compare(chosen, Play("a1 b1")) == Lead::Ahead);
        CHECK(Compare(chosen, Play("a1 b1 f1")) == Lead::Both);
        CHECK(chosen.HasRejected(other) == isRejected);
        CHECK_FALSE(chosen.HasRejected(Play("a1 b1")));
    }
}

TEST_CASE("a save with thousands of runs stays small, and never counts as a continuation of an unknown one") {
    SaveHistory here = Play("a1"), there = here;
    for (uint64_t run = 1000; run < 5000; ++run) here.Add(run, 1);
    CHECK(here.All.size() < 500);
    const SaveHistory yesterday = here;
    here.Add(9000, 1);
    CHECK(Compare(here, yesterday) == Lead::Ahead);
    CHECK(Compare(here, there) == Lead::Both);  // both saves have changes, so the game must ask the player
    there.Add(9001, 1);
    CHECK(Compare(here, there) == Lead::Both);
}
