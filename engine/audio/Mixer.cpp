#include "engine/audio/Mixer.hpp"

#include <algorithm>
#include <cmath>

namespace Engine {
namespace {

constexpr int MostVoicesPerLoop = 4;
constexpr float Ceiling = 0.92f;
constexpr float Recovery = 0.01f;  // how much the limiter raises the gain per block; 1/3 s for a full recovery

float Interpolate(float a, float b, float c, float d, float t) {  // cubic interpolation between b and c
    const float slope = (c - a) / 2, next = (d - b) / 2;
    return ((2 * (b - c) + slope + next) * t + (3 * (c - b) - 2 * slope - next)) * t * t + slope * t + b;
}

}  // namespace

Voice* Mixer::Find(uint64_t id) {
    for (Voice& voice : voices) {
        if (voice.Id == id) return &voice;
    }
    return nullptr;
}

size_t Mixer::FindOrAddGroup(std::string_view name) {
    for (size_t i = 0; i < groups.size(); ++i) {
        if (groups[i].Name == name) return i;
    }
    groups.push_back({std::string(name)});
    return groups.size() - 1;
}

void Mixer::MarkExcessLoops() {
    for (Voice& voice : voices) {
        if (voice.Laps == 1) continue;
        int before = 0;
        for (const Voice& other : voices) {
            if (other.Sound != voice.Sound || other.Laps == 1 || &other == &voice) continue;
            before += other.Volume > voice.Volume || (other.Volume == voice.Volume && other.Id < voice.Id);
        }
        voice.ExceedsVoiceLimit = before >= MostVoicesPerLoop;
    }
}

void Mixer::Sweep() {
    std::erase_if(voices, [&](const Voice& voice) {
        if (voice.Ended) ended.push_back(voice.Id);
        return voice.Ended;
    });
}

// Subtracts the rest of a voice's delay from `frames`. Returns true if the voice stays silent for all of these frames.
bool Mixer::Waits(Voice& voice, int64_t& frames) const {
    if (paused && !voice.PlaysWhilePaused) return true;
    const int64_t waited = std::min(voice.Delay, frames);
    voice.Delay -= waited;
    frames -= waited;
    return frames == 0;
}

void Mixer::Advance(Voice& voice, int64_t frames) const {
    voice.Position += static_cast<double>(frames) * voice.Pitch;
    if (voice.Laps > 0 && voice.Position >= static_cast<double>(voice.Laps * voice.Clip->GetLength())) {
        voice.Ended = true;
    }
    const float way = voice.VolumeGoal - voice.Volume, step = voice.VolumeStep * static_cast<float>(frames);
    voice.Volume =
        std::abs(way) <= step || voice.VolumeStep == 0 ? voice.VolumeGoal : voice.Volume + std::copysign(step, way);
    if (voice.EndsAfterFade && voice.Volume == voice.VolumeGoal && voice.Heard <= 0) voice.Ended = true;
}

void Mixer::Pass(int64_t frames) {
    for (Voice& voice : voices) {
        int64_t rest = frames;
        voice.Heard = -1;
        if (!Waits(voice, rest)) Advance(voice, rest);
    }
    Sweep();
}

bool Mixer::Fetch(const Voice& voice, size_t count) {
    const auto first = static_cast<int64_t>(voice.Position);
    const std::span frames(window.data(), count);
    // Also reads one frame before the range and two after it, which are needed for interpolation.
    if (!voice.Clip->Read(std::max<int64_t>(first - 1, 0), frames.subspan(first == 0 ? 1 : 0))) return false;
    if (first == 0) frames[0] = {};
    if (voice.Laps > 0) {
        const int64_t end = voice.Laps * voice.Clip->GetLength() - first + 1;
        for (auto i = static_cast<size_t>(std::max<int64_t>(end, 0)); i < count; ++i) frames[i] = {};
    }
    return true;
}

void Mixer::Resample(const Voice& voice, std::span<Frame> frames) {
    double at = voice.Position - std::floor(voice.Position) + 1;
    if (voice.Pitch == 1 && at == 1) {
        std::copy_n(window.begin() + 1, frames.size(), frames.begin());
        return;
    }
    for (Frame& frame : frames) {
        const auto whole = static_cast<size_t>(at);
        const auto t = static_cast<float>(at - static_cast<double>(whole));
        const Frame &a = window[whole - 1], &b = window[whole], &c = window[whole + 1], &d = window[whole + 2];
        frame = {Interpolate(a.Left, b.Left, c.Left, d.Left, t), Interpolate(a.Right, b.Right, c.Right, d.Right, t)};
        at += voice.Pitch;
    }
}

void Mixer::AddVoice(Voice& voice, std::span<Frame> out) {
    const float silenced = voice.ExceedsVoiceLimit || (paused && !voice.PlaysWhilePaused) ? 0.f : 1.f;
    const float goal = voice.Volume * voice.Share * groups[voice.Group].Gain * silenced;
    // When the game is paused, a voice fades out over one block before it stops.
    const bool fades = paused && !voice.PlaysWhilePaused && voice.Heard > 0;
    auto frames = static_cast<int64_t>(out.size());
    if (!fades && Waits(voice, frames)) return;
    const std::span<Frame> heard = out.last(static_cast<size_t>(frames));
    voice.Pitch = std::clamp(voice.Pitch, 0.01, HighestPitch);
    // Loops don't begin with silence, so they would click without a short fade.
    const bool beginsInside = voice.Laps == 0 || voice.Position > 0;
    const float from = voice.Heard >= 0 ? voice.Heard : beginsInside ? 0 : goal;
    if (from > 0 || goal > 0) {
        const double fraction = voice.Position - std::floor(voice.Position);
        const auto span = static_cast<size_t>(fraction + static_cast<double>(heard.size()) * voice.Pitch);
        if (!Fetch(voice, span + 4)) {  // the clip isn't decoded yet, so the voice starts a little later
            voice.Ended = voice.EndsAfterFade;
            return;
        }
        const std::span<Frame> made(resampled.data(), heard.size());
        Resample(voice, made);
        const float step = (goal - from) / static_cast<float>(heard.size());
        float volume = from;
        for (size_t i = 0; i < heard.size(); ++i, volume += step) {
            heard[i].Left += made[i].Left * volume;
            heard[i].Right += made[i].Right * volume;
        }
    }
    voice.Heard = goal;
    Advance(voice, frames);
}

// Keeps the signal below the ceiling. The output is delayed by one block, so that the gain can fall smoothly before a
// loud block begins.
void Mixer::Limit() {
    const auto allowed = [](float loudest) { return loudest > Ceiling ? Ceiling / loudest : 1.f; };
    float next = 0;
    for (const Frame& frame : mix) next = std::max({next, std::abs(frame.Left), std::abs(frame.Right)});
    const float goal = std::min({allowed(peak), allowed(next), gain + Recovery});
    const float step = (goal - gain) / static_cast<float>(Block);
    for (size_t i = 0; i < Block; ++i, gain += step) limited[i] = {coming[i].Left * gain, coming[i].Right * gain};
    gain = goal;
    peak = next;
    coming = mix;
}

void Mixer::Mix(std::span<Frame> frames) {
    MarkExcessLoops();
    while (!frames.empty()) {
        if (left == 0) {
            mix.fill({});
            for (Voice& voice : voices) {
                if (!voice.Ended) AddVoice(voice, mix);
            }
            Limit();
            left = Block;
        }
        const size_t count = std::min(left, frames.size());
        std::copy_n(limited.begin() + static_cast<ptrdiff_t>(Block - left), count, frames.begin());
        left -= count;
        frames = frames.subspan(count);
    }
    Sweep();
}

}  // namespace Engine
