#include "client/guys/Conversation.hpp"

#include <array>
#include <map>

#include "engine/maths/Random.hpp"
#include "tests/Test.hpp"

using namespace Gushmere::Client;
using Phase = Conversation::Phase;

namespace {

// A simulated stage, on which speakers arrive immediately or when the test allows it.
struct FakeStage : Conversation::Stage {
    Conversation::Player GetPlayerState() const override { return Player; }
    void Enter(const GuyDialog& next) override {
        Story += next.GuyID + " comes, ";
        if (AreQuick) Talk.Arrive(true);
    }
    void Begin(const GuyDialog&) override {}
    void ShowWords(const GuyDialog& now) override { Story += now.Dialog + ", "; }
    void ReplaceText(const GuyDialog& now) override { Story += "rather " + now.Dialog + ", "; }
    void End() override {}
    void Leave(const GuyDialog& last, Engine::Vec2) override {
        Story += last.GuyID + " goes, ";
        Talk.RemoveSpeaker();
    }
    void Clear() override {}

    GuyDialog Say(const char* who, const char* words) {
        GuyDialog dialog(who, {}, {});
        dialog.Dialog = words;
        dialog.HasOkButton = dialog.PauseGame = true;
        dialog.CloseDialogCallback = [this, words] { Closed += words; };
        return dialog;
    }
    void Pass(double seconds) {
        for (const double end = Player.Now + seconds; Player.Now < end; Player.Now += 0.1) Talk.Step();
    }
    std::string TakeStory() { return std::exchange(Story, ""); }

    Conversation::Player Player{.Now = 100, .IsOnLand = true};
    Conversation Talk{*this};
    std::string Story, Closed;
    bool AreQuick = true;
};

}  // namespace

TEST_CASE("People speak one after the other, and a speaker with another speech stays") {
    FakeStage bench;
    GuyDialog last = bench.Say("fred", "c");
    last.AlwaysLast = true;
    bench.Talk.Queue(last);
    bench.Talk.Queue(bench.Say("mayor", "a"));
    bench.Talk.Queue(bench.Say("mayor", "b"));
    bench.Talk.Queue(bench.Say("mayor", "b"));  // already in the queue, so it isn't added twice
    CHECK(bench.TakeStory() == "");
    bench.Talk.Open();
    for (int i = 0; i < 3; ++i) bench.Talk.Close();
    CHECK(bench.TakeStory() == "mayor comes, a, mayor comes, b, mayor goes, fred comes, c, fred goes, ");
    CHECK(bench.Closed == "abc");
    CHECK(bench.Talk.IsOver());
}

TEST_CASE("Speakers wait while a finger is down, but never long, and speeches expire when they are outdated") {
    constexpr double Never = 1000;
    struct Case {
        const char* Name;
        void (*Begin)(Conversation::Player&);
        double Waits;
        bool IsOnLand = true;
    };
    for (const Case& one : {
             Case{"nothing", [](auto&) {}, 0},
             Case{"a menu", [](auto& player) { player.IsInMenu = true; }, Never},
             Case{"a screen", [](auto& player) { player.IsWindowOpen = true; }, Never, false},
             Case{"a long press", [](auto& player) { player.IsPressing = true; }, 8},
             Case{"a pipe", [](auto& player) { player.HasTool = player.IsPressing = player.IsMoving = true; }, 8},
             Case{"a tool at work", [](auto& player) { player.HasTool = player.IsMoving = true; }, 0},
         }) {
        CAPTURE(one.Name);
        FakeStage bench;
        bench.Player.IsOnLand = one.IsOnLand;
        one.Begin(bench.Player);
        bench.Pass(3);
        bench.Talk.Open();
        bool isInTime = true;
        GuyDialog dialog = bench.Say("mayor", "a");
        dialog.IsStillRelevant = [&] { return isInTime; };
        bench.Talk.Queue(dialog);
        bench.Pass(0.5);
        CHECK((bench.Talk.GetPhase() == Phase::Speaking) == (one.Waits == 0));
        bench.Pass(one.Waits < Never ? one.Waits : 30);
        CHECK((bench.Talk.GetPhase() == Phase::Speaking) == (one.Waits < Never));
        if (one.Waits < Never) continue;
        isInTime = false;
        bench.Pass(1);
        CHECK(bench.TakeStory() == "mayor comes, mayor goes, ");
        CHECK(bench.Closed == "a");
    }
}

TEST_CASE("Clicks during a speech") {
    struct Case {
        const char* Name;
        void (*Change)(GuyDialog&);
        Conversation::Press OnLand, InTown;
    };
    using enum Conversation::Press;
    for (const Case& one :
         {Case{"an ordinary speech", [](auto&) {}, Answers, Answers},
          Case{"a question", [](auto& said) { said.HasCancelButton = true; }, Works, Works},
          Case{"a speech that doesn't pause the game", [](auto& said) { said.PauseGame = false; }, Works, Works},
          Case{"a request", [](auto& said) { said.HasOkButton = false; }, Works, Works},
          Case{"an explanation", [](auto& said) { said.AllowsWork = true; }, Nudges, Answers}}) {
        CAPTURE(one.Name);
        for (const bool isOnLand : {true, false}) {
            FakeStage bench;
            bench.Player.IsOnLand = isOnLand;
            bench.Talk.Open();
            GuyDialog said = bench.Say("mayor", "a");
            one.Change(said);
            bench.AreQuick = false;
            bench.Talk.Queue(said);
            CHECK(bench.Talk.GetPress() == Works);  // the speaker is still on the way
            bench.Talk.Arrive(true);
            CHECK(bench.Talk.GetPress() == (isOnLand ? one.OnLand : one.InTown));
        }
    }
}

TEST_CASE("After a visit the player hears the remaining speeches, without those that are outdated") {
    FakeStage bench;
    bench.Talk.Open();
    bench.Talk.Queue(bench.Say("mayor", "a"));
    bench.Talk.Queue(bench.Say("fred", "b"));
    bench.Talk.Queue(bench.Say("fred", "c"));
    bench.Talk.SetAside();
    CHECK(bench.TakeStory() == "mayor comes, a, mayor goes, ");
    CHECK(bench.Closed == "");
    CHECK_FALSE(bench.Talk.IsOver());
    bench.Talk.Skip([](const GuyDialog& kept) { return kept.Dialog == "b"; });
    CHECK(bench.Closed == "b");
    bench.Talk.Resume();
    for (int i = 0; i < 2; ++i) bench.Talk.Close();
    CHECK(bench.TakeStory() == "mayor comes, a, mayor goes, fred comes, c, fred goes, ");
    CHECK(bench.Closed == "bac");
    CHECK(bench.Talk.IsOver());
}

namespace {

// A simulated stage on which speakers need time to arrive, and doors open for them.
struct Road : FakeStage {
    explicit Road(uint64_t seed) : Chance(seed) { Player.IsOnLand = Chance.Chance(0.5f); }
    void Enter(const GuyDialog& next) override {
        Conversation::Call(next, next.StartWalkCallback);
        next.WalkGuy ? Walk([this] { Talk.Arrive(true); }) : Talk.Arrive(false);
    }
    void Leave(const GuyDialog&, Engine::Vec2) override {
        Walk([this] { Talk.RemoveSpeaker(); });
    }
    void Clear() override { arrived = nullptr; }
    void Walk(std::function<void()> next) {
        arrived = std::move(next);
        frames = Chance.Range(1, 6);
    }
    void Frame() {
        Player.Now += 0.1;
        if (arrived && --frames <= 0) std::exchange(arrived, nullptr)();
        Talk.Step();
    }
    void QueueAnybody() {
        const char* who = Chance.Choose(People);
        GuyDialog dialog(who, {}, {});
        dialog.Dialog = who + std::to_string(Endings.size());
        dialog.HasOkButton = true;
        dialog.PauseGame = Chance.Chance(0.3f);
        dialog.WalkGuy = Chance.Chance(0.8f);
        dialog.AlwaysLast = Chance.Chance(0.2f);
        dialog.Stays = Chance.Chance(0.1f);
        int& endings = Endings[dialog.Dialog];
        dialog.CloseDialogCallback = [this, &endings, leadsOn = Chance.Chance(0.1f)] {
            ++endings;
            if (leadsOn) QueueAnybody();
        };
        if (dialog.WalkGuy) {
            dialog.StartWalkCallback = [this, who] { IsOpen[who] = true; };
            dialog.EndWalkCallback = [this, who] { IsOpen[who] = false; };
        }
        Talk.Queue(std::move(dialog));
    }
    void DoAnything() {
        const std::string who = Chance.Choose(People);
        const auto isHis = [&](const GuyDialog& one) { return one.GuyID == who; };
        switch (Chance.Range(0, 12)) {
            case 0:
                return Talk.SetAside();
            case 1:
                return Talk.Resume();
            case 2:
                return Talk.Open();
            case 3:
                return Talk.Pause();
            case 4:
                return Talk.Remove(isHis);
            case 5:
                return Talk.Skip(isHis);
            case 6:
                return Talk.DismissSpeaker();
            case 7:
                return void(Player.IsPressing = !Player.IsPressing);
            case 8:
                return void(Player.IsInMenu = !Player.IsInMenu);
            case 9:
                return Talk.Close();
            default:
                return QueueAnybody();
        }
    }

    Engine::Random Chance;
    std::array<const char*, 3> People{"mayor", "fred", "william"};
    std::map<std::string, int> Endings;
    std::map<std::string, bool> IsOpen;

private:
    std::function<void()> arrived;
    int frames = 0;
};

}  // namespace

TEST_CASE("After any interruption every speech is finished or dismissed once, and the doors close") {
    for (uint64_t seed = 1; seed <= 2000; ++seed) {
        CAPTURE(seed);
        Road road(seed);
        for (int i = 0; i < 60; ++i) {
            road.DoAnything();
            for (int frames = road.Chance.Range(0, 8); frames > 0; --frames) road.Frame();
        }
        road.Player.IsPressing = road.Player.IsInMenu = false;
        road.Talk.Open();
        for (int i = 0; i < 5000 && !road.Talk.IsOver(); ++i) {
            road.Talk.Resume();
            road.Frame();
            if (road.Talk.GetSpeech()) road.Talk.Close();
        }
        road.Talk.DismissSpeaker();
        for (int i = 0; i < 6; ++i) road.Frame();
        CHECK(road.Talk.IsOver());
        for (const auto& [words, times] : road.Endings) CHECK_MESSAGE(times == 1, words);
        for (const auto& [who, isOpen] : road.IsOpen) CHECK_MESSAGE(!isOpen, who);
    }
}
