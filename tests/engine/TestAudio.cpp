#include <algorithm>
#include <chrono>
#include <cmath>
#include <cstdlib>
#include <numbers>
#include <thread>
#include <vector>

#include "base/Log.hpp"
#include "engine/audio/Audio.hpp"
#include "engine/resources/Resources.hpp"
#include "tests/Test.hpp"
#include "tests/folders/Folders.hpp"

using namespace Engine;

namespace {

struct Sounds {
    Resources Files{SourceFolder + "/tests/engine/data", SourceFolder + "/tests/engine/built"};
    Engine::Audio Audio{Files};
    const Sound* Tone = Audio.GetSound("tone");
    VoiceId Play(const char* path, const PlayOptions& options = {}) {
        return Audio.Play(Audio.GetSound(path), options);
    }
};

// Returns the strength of a frequency in one channel of a recording.
float Strength(const std::vector<float>& sound, float hertz, float from, float to, size_t channel = 0) {
    double real = 0, other = 0;
    const auto first = static_cast<size_t>(from * Audio::Rate), last = static_cast<size_t>(to * Audio::Rate);
    for (size_t i = first; i < last; ++i) {
        const double angle = 2 * std::numbers::pi * hertz * static_cast<double>(i) / Audio::Rate;
        real += sound.at(i * 2 + channel) * std::cos(angle);
        other += sound.at(i * 2 + channel) * std::sin(angle);
    }
    return static_cast<float>(2 * std::hypot(real, other) / static_cast<double>(last - first));
}

float Peak(const std::vector<float>& sound) {
    float peak = 0;
    for (const float sample : sound) peak = std::max(peak, std::abs(sample));
    return peak;
}

}  // namespace

TEST_CASE("A sound is played as its options specify, and ends") {
    struct Case {
        PlayOptions Options;
        float Hertz, Strength, From, To;
    };
    const Case cases[] = {
        {{}, 441, 0.5f, 0.05f, 0.45f},
        {{.Volume = 0.5f}, 441, 0.25f, 0.05f, 0.45f},
        {{.Pitch = 2}, 882, 0.5f, 0.05f, 0.2f},
        {{.Pitch = 0.5f}, 220.5f, 0.5f, 0.05f, 0.9f},
        {{.Delay = 0.3f}, 441, 0.5f, 0.35f, 0.75f},
    };
    for (const Case& wanted : cases) {
        CAPTURE(wanted.Hertz);
        Sounds sounds;
        const VoiceId voice = sounds.Audio.Play(sounds.Tone, wanted.Options);
        const auto heard = sounds.Audio.Render(1.2f);
        CHECK(Strength(heard, wanted.Hertz, wanted.From, wanted.To) == doctest::Approx(wanted.Strength).epsilon(0.03));
        CHECK(Strength(heard, wanted.Hertz, wanted.To + 0.15f, 1.2f) < 0.01f);
        if (wanted.Options.Delay > 0) CHECK(Strength(heard, wanted.Hertz, 0, 0.29f) < 0.01f);
        sounds.Audio.Step(0);
        CHECK_FALSE(sounds.Audio.IsPlaying(voice));
    }
}

TEST_CASE("Music can continue where it was, and a sound that is stopped before its beginning stays silent") {
    Sounds sounds;
    const VoiceId tune = sounds.Play("tune");
    sounds.Audio.Render(0.3f);
    const float position = sounds.Audio.GetPosition(tune);
    CHECK(position == doctest::Approx(0.3).epsilon(0.02));
    sounds.Audio.Stop(tune, 0.5f);
    const VoiceId next = sounds.Play("tune", {.From = position});  // begins while the former one is still fading
    CHECK(sounds.Audio.GetPosition(next) == doctest::Approx(position).epsilon(0.001));
    sounds.Audio.Stop(next);
    sounds.Audio.Render(0.6f);
    const VoiceId late = sounds.Play("tone", {.Delay = 0.2f});
    sounds.Audio.Stop(late, 0.4f);
    CHECK(Peak(sounds.Audio.Render(0.6f)) == 0);
}

TEST_CASE("Without an audio device sounds have the same duration") {
    Sounds sounds;
    const VoiceId once = sounds.Play("tone"), late = sounds.Play("tone", {.Delay = 0.2f});
    const VoiceId fast = sounds.Play("tone", {.Pitch = 2}), loop = sounds.Play("machine");
    const VoiceId kept = sounds.Play("tone", {.PlaysWhilePaused = false});
    sounds.Audio.Step(0.3f);
    CHECK_FALSE(sounds.Audio.IsPlaying(fast));
    CHECK(sounds.Audio.IsPlaying(once));
    sounds.Audio.SetPaused(true);
    sounds.Audio.Step(0.25f);
    CHECK_FALSE(sounds.Audio.IsPlaying(once));
    CHECK(sounds.Audio.IsPlaying(late));
    sounds.Audio.SetPaused(false);
    sounds.Audio.Step(0.15f);
    CHECK(sounds.Audio.IsPlaying(kept));  // the sound hasn't ended, because it was paused as well
    sounds.Audio.Step(5);
    CHECK_FALSE(sounds.Audio.IsPlaying(kept));

    CHECK(sounds.Audio.IsPlaying(loop));
    sounds.Audio.FinishLoop(loop);  // the loop has played for 5.7 s, so its current repetition ends at 6 s
    sounds.Audio.Step(0.25f);
    CHECK(sounds.Audio.IsPlaying(loop));
    sounds.Audio.Step(0.1f);
    CHECK_FALSE(sounds.Audio.IsPlaying(loop));
    sounds.Audio.Stop(loop);
    sounds.Audio.SetVolume(loop, 1);
    CHECK_FALSE(sounds.Audio.IsPlaying(0));
}

TEST_CASE("Groups have separate volumes, and stopped sounds fade out") {
    Sounds sounds;
    const VoiceId tune = sounds.Play("tune");
    sounds.Play("machine");
    CHECK(Strength(sounds.Audio.Render(0.4f), 441, 0.1f, 0.3f) > 0.2f);
    sounds.Audio.SetGroupDecibels("effects", -80);
    sounds.Audio.Render(0.1f);
    auto heard = sounds.Audio.Render(4);  // the recording is longer than the music, which therefore repeats
    CHECK(Strength(heard, 220, 0, 4) == doctest::Approx(0.5).epsilon(0.05));
    CHECK(Strength(heard, 441, 0, 4) < 0.01f);  // the muted effect can't be heard on the left
    CHECK(Strength(heard, 441, 0, 4, 1) == doctest::Approx(0.5).epsilon(0.05));
    sounds.Audio.SetGroupDecibels("music", -20);
    sounds.Audio.Render(0.1f);
    CHECK(Strength(sounds.Audio.Render(0.4f), 220, 0, 0.4f) == doctest::Approx(0.05).epsilon(0.05));
    sounds.Audio.SetGroupDecibels("music", 0);
    sounds.Audio.Render(0.1f);
    sounds.Audio.Stop(tune, 1);
    heard = sounds.Audio.Render(1.2f);
    const auto half = static_cast<size_t>(0.5f * Audio::Rate) * 2;
    CHECK(Peak({heard.begin() + static_cast<ptrdiff_t>(half), heard.begin() + static_cast<ptrdiff_t>(half) + 882}) ==
          doctest::Approx(0.25).epsilon(0.1));
    sounds.Audio.Step(0);
    CHECK_FALSE(sounds.Audio.IsPlaying(tune));
}

TEST_CASE("Many simultaneous sounds don't distort, and equal machines aren't played as one") {
    Sounds sounds;
    for (int i = 0; i < 60; ++i) sounds.Play("tone", {.Pitch = 1 + static_cast<float>(i) * 0.003f});
    const auto crowd = sounds.Audio.Render(0.4f);
    CHECK(Peak(crowd) <= 0.92f);
    CHECK(Peak(crowd) > 0.8f);

    Sounds machines;
    std::vector<VoiceId> voices;
    for (int i = 0; i < 12; ++i) voices.push_back(machines.Play("machine"));
    CHECK(Peak(machines.Audio.Render(0.5f)) < 0.9f);  // at most four voices are audible, each with a volume of 0.25
    for (size_t i = 0; i < 11; ++i) machines.Audio.Stop(voices[i]);
    machines.Audio.Render(0.1f);
    CHECK(Strength(machines.Audio.Render(0.5f), 441, 0, 0.5f) == doctest::Approx(0.25).epsilon(0.05));
}

TEST_CASE("The same variant isn't played twice in succession") {
    Sounds sounds;
    bool wasHigh = false;
    for (int i = 0; i < 8; ++i) {
        sounds.Play("takes");
        const bool isHigh = Strength(sounds.Audio.Render(0.6f), 882, 0.1f, 0.4f) > 0.3f;
        if (i > 0) CHECK(isHigh != wasHigh);
        wasHigh = isHigh;
    }
}

TEST_CASE("Missing devices, sounds and files are logged once") {
    std::vector<std::string> lines;
    Base::ConfigureLogging([&](auto, std::string_view line) { lines.emplace_back(line); });
    Sounds sounds;
    for (int i = 0; i < 2; ++i) CHECK(sounds.Play("nonsense") == 0);
    CHECK(lines.size() == 1);
    const VoiceId broken = sounds.Play("broken");
    CHECK(Peak(sounds.Audio.Render(0.1f)) == 0);
    sounds.Audio.Step(0);
    CHECK(sounds.Audio.IsPlaying(broken));  // a broken sound still counts as playing for its planned length
    sounds.Audio.Render(0.2f);
    sounds.Audio.Step(0);
    CHECK_FALSE(sounds.Audio.IsPlaying(broken));
    CHECK(lines.size() == 2);
    ::setenv("SDL_AUDIODRIVER", "nonsense", 1);
    CHECK_FALSE(sounds.Audio.OpenDevice());
    CHECK(lines.size() == 3);

    // Uses a simulated audio device, which runs in real time without any output.
    ::setenv("SDL_AUDIODRIVER", "dummy", 1);
    CHECK(sounds.Audio.OpenDevice());
    const VoiceId voice = sounds.Play("tone", {.Pitch = 4});
    sounds.Audio.Step(10);
    CHECK(sounds.Audio.IsPlaying(voice));
    for (int i = 0; i < 6000 && sounds.Audio.IsPlaying(voice); ++i) {
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
        sounds.Audio.Step(0.01f);
    }
    CHECK_FALSE(sounds.Audio.IsPlaying(voice));
    Base::ConfigureLogging({});
}
