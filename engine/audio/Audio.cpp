#include "engine/audio/Audio.hpp"

#include <SDL.h>

#include <algorithm>
#include <chrono>
#include <cmath>
#include <condition_variable>
#include <fstream>
#include <mutex>
#include <nlohmann/json.hpp>
#include <thread>

#include "base/Log.hpp"
#include "engine/audio/Mixer.hpp"
#include "engine/resources/Resources.hpp"

namespace Engine {
namespace {

// If several loops play the same sound, they start at multiples of the golden ratio, which spreads them evenly over its
// length.
constexpr double GoldenRatio = 0.618034;

}  // namespace

// The state that the game shares with the threads of the audio device and the decoder, protected by a lock.
struct Audio::Output {
    std::mutex Lock;
    Engine::Mixer Mixer;
    SDL_AudioDeviceID Device = 0;

    std::mutex DecoderLock;
    std::condition_variable Wake;
    std::vector<std::shared_ptr<SoundClip>> ClipsToDecode;
    bool Quits = false, HasNewClips = false;
    std::thread Decoder;

    ~Output() {
        if (Device) SDL_CloseAudioDevice(Device);
        {
            const std::lock_guard lock(DecoderLock);
            Quits = true;
        }
        Wake.notify_all();
        if (Decoder.joinable()) Decoder.join();
    }

    void QueueDecoding(std::shared_ptr<SoundClip> clip) {
        {
            const std::lock_guard lock(DecoderLock);
            if (std::ranges::find(ClipsToDecode, clip) == ClipsToDecode.end()) ClipsToDecode.push_back(std::move(clip));
            HasNewClips = true;
        }
        Wake.notify_all();
    }

    void Decode() {
        std::vector<std::shared_ptr<SoundClip>> clips;
        std::unique_lock lock(DecoderLock);
        while (!Quits) {
            clips = ClipsToDecode;
            HasNewClips = false;
            lock.unlock();
            std::erase_if(clips, [](const auto& clip) { return clip->Decode(); });
            lock.lock();
            // Removes clips that are completely decoded, and clips that no voice plays any longer.
            std::erase_if(ClipsToDecode, [&](const auto& clip) {
                return std::ranges::find(clips, clip) != clips.end() || clip.use_count() == 1;
            });
            const auto wakes = [&] { return Quits || HasNewClips; };
            if (ClipsToDecode.empty()) {
                Wake.wait(lock, wakes);
            } else {
                Wake.wait_for(lock, std::chrono::milliseconds(100), wakes);
            }
        }
    }

    static void Call(void* user, Uint8* bytes, int count) {
        auto& self = *static_cast<Output*>(user);
        const std::lock_guard lock(self.Lock);
        self.Mixer.Mix({reinterpret_cast<Frame*>(bytes), static_cast<size_t>(count) / sizeof(Frame)});
    }
};

Audio::Audio(Resources& resources) : resources(resources), output(std::make_unique<Output>()) {
    playing.reserve(256);
    LoadTable();
}

Audio::~Audio() = default;

void Audio::LoadTable() {
    const std::filesystem::path folder = resources.GetBuiltFolder() / "sounds";
    std::ifstream file(folder / "sounds.json");
    if (!file) return;
    try {
        const auto table = nlohmann::json::parse(file);
        for (auto item = table.begin(); item != table.end(); ++item) {
            auto sound = std::make_unique<Sound>();
            sound->Path = item.key();
            sound->Seconds = item.value().at("seconds");
            sound->Volume = item.value().at("volume");
            sound->Group = item.value().at("group");
            sound->Loops = item.value().at("loop");
            sound->IsStreamed = sound->Group == "music" || sound->Group == "ambience";
            for (const std::string take : item.value().at("files")) sound->Takes.push_back(folder / take);
            sounds.emplace(item.key(), std::move(sound));
        }
    } catch (const std::exception& error) {
        Base::Log("Audio").Error("The table of sounds is damaged, build them anew: {}", error.what());
    }
}

const Sound* Audio::GetSound(std::string_view path) {
    if (const auto found = sounds.find(path); found != sounds.end()) return found->second.get();
    auto& placeholder = missing[std::string(path)];
    if (!placeholder) {
        Base::Log("Audio").Error("There is no sound \"{}\"", path);
        placeholder = std::make_unique<Sound>();
        placeholder->Path = path;
    }
    return placeholder.get();
}

std::vector<std::string> Audio::GetSoundPaths() const {
    std::vector<std::string> paths;
    for (const auto& [path, sound] : sounds) paths.push_back(path);
    return paths;
}

VoiceId Audio::Play(const Sound* sound, const PlayOptions& options) {
    if (!sound || sound->Takes.empty()) return 0;
    size_t take = 0;
    if (const size_t count = sound->Takes.size(); count > 1) {
        const bool first = sound->lastTake >= count;
        take = static_cast<size_t>(random.Range(0, static_cast<int>(count) - (first ? 0 : 1)));
        if (!first && take >= sound->lastTake) ++take;
        sound->lastTake = take;
    }
    Voice voice;
    voice.Id = ++last;
    voice.Sound = sound;
    if (sound->IsStreamed) {
        voice.Clip = MakeStreamedClip(sound->Takes[take], sound->Seconds);
    } else {
        sound->clips.resize(sound->Takes.size());
        if (!sound->clips[take]) sound->clips[take] = MakeWholeClip(sound->Takes[take], sound->Seconds);
        voice.Clip = sound->clips[take];
    }
    voice.Pitch = options.Pitch;
    voice.Delay = static_cast<int64_t>(std::max(options.Delay, 0.f) * Rate);
    voice.Laps = options.Loops.value_or(sound->Loops) ? 0 : 1;
    voice.Volume = voice.VolumeGoal = options.Volume;
    voice.Share = sound->Volume;
    voice.PlaysWhilePaused = options.PlaysWhilePaused;
    if (output->Device) output->QueueDecoding(voice.Clip);
    const std::lock_guard lock(output->Lock);
    voice.Group = output->Mixer.FindOrAddGroup(options.Group.empty() ? sound->Group : options.Group);
    voice.Position = std::floor(static_cast<double>(options.From) * Rate);
    if (voice.Laps == 0 && !sound->IsStreamed) {  // music is never played twice at a time, except while it fades
        const auto same = std::ranges::count(output->Mixer.GetVoices(), voice.Sound, &Voice::Sound);
        const double turns = static_cast<double>(same) * GoldenRatio;
        voice.Position += std::floor((turns - std::floor(turns)) * static_cast<double>(voice.Clip->GetLength()));
    }
    output->Mixer.Add(std::move(voice));
    playing.push_back(last);
    return last;
}

void Audio::Stop(VoiceId id, float fadeSeconds) {
    if (!IsPlaying(id)) return;
    SetVolume(id, 0, fadeSeconds);
    const std::lock_guard lock(output->Lock);
    if (Voice* voice = output->Mixer.Find(id)) {
        voice->EndsAfterFade = true;
        if (output->Mixer.IsWaiting(*voice) && voice->Heard <= 0) voice->Ended = true;  // there is nothing to fade
    }
    if (fadeSeconds <= 0) std::erase(playing, id);
}

void Audio::FinishLoop(VoiceId id) {
    const std::lock_guard lock(output->Lock);
    Voice* voice = output->Mixer.Find(id);
    if (!voice || voice->Laps > 0) return;
    voice->Laps = 1 + static_cast<int64_t>(voice->Position) / voice->Clip->GetLength();
}

bool Audio::IsPlaying(VoiceId voice) const { return std::ranges::binary_search(playing, voice); }

float Audio::GetPosition(VoiceId id) const {
    const std::lock_guard lock(output->Lock);
    const Voice* voice = output->Mixer.Find(id);
    if (!voice) return 0;
    return static_cast<float>(std::fmod(voice->Position, static_cast<double>(voice->Clip->GetLength())) / Rate);
}

void Audio::SetVolume(VoiceId id, float volume, float fadeSeconds) {
    const std::lock_guard lock(output->Lock);
    Voice* voice = output->Mixer.Find(id);
    if (!voice || voice->EndsAfterFade) return;
    voice->VolumeGoal = volume;
    voice->VolumeStep = fadeSeconds > 0 ? std::abs(volume - voice->Volume) / (fadeSeconds * Rate) : 0;
}

void Audio::SetPitch(VoiceId id, float pitch) {
    const std::lock_guard lock(output->Lock);
    if (Voice* voice = output->Mixer.Find(id)) voice->Pitch = std::max(pitch, 0.01f);
}

void Audio::SetGroupDecibels(std::string_view group, float decibels) {
    const std::lock_guard lock(output->Lock);
    output->Mixer.SetGroupGain(group, decibels <= -80 ? 0 : std::pow(10.f, decibels / 20));
}

void Audio::SetPaused(bool next) {
    const std::lock_guard lock(output->Lock);
    output->Mixer.SetPaused(next);
}

bool Audio::OpenDevice() {
    if (output->Device) return true;
    SDL_AudioSpec wish{};
    wish.freq = Rate;
    wish.format = AUDIO_F32SYS;
    wish.channels = 2;
    wish.samples = 1024;
    wish.callback = Output::Call;
    wish.userdata = output.get();
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0) output->Device = SDL_OpenAudioDevice(nullptr, 0, &wish, nullptr, 0);
    if (!output->Device) {
        Base::Log("Audio").Warn("There is no sound device, so the game continues without sound: {}", SDL_GetError());
        return false;
    }
    if (!output->Decoder.joinable()) output->Decoder = std::thread([this] { output->Decode(); });
    {
        const std::lock_guard lock(output->Lock);
        for (const Voice& voice : output->Mixer.GetVoices()) output->QueueDecoding(voice.Clip);
    }
    SDL_PauseAudioDevice(output->Device, 0);
    return true;
}

void Audio::Step(float realSeconds) {
    if (output->Device && SDL_GetAudioDeviceStatus(output->Device) == SDL_AUDIO_STOPPED) {
        SDL_CloseAudioDevice(std::exchange(output->Device, 0));  // the device was unplugged; try another one
        OpenDevice();
    }
    const std::lock_guard lock(output->Lock);
    if (!output->Device) output->Mixer.Pass(std::lround(realSeconds * Rate));
    for (const VoiceId id : output->Mixer.GetEnded()) {
        const auto found = std::ranges::lower_bound(playing, id);
        if (found != playing.end() && *found == id) playing.erase(found);
    }
    output->Mixer.GetEnded().clear();
}

std::vector<float> Audio::Render(float seconds) {
    const std::lock_guard lock(output->Lock);
    std::vector<Frame> frames(static_cast<size_t>(seconds * Rate));
    constexpr size_t Stretch = 4096;  // samples to mix at a time; fewer than a stream decodes in advance
    for (size_t done = 0; done < frames.size(); done += Stretch) {
        for (const Voice& voice : output->Mixer.GetVoices()) {
            SoundClip& clip = *voice.Clip;
            Frame probe;
            clip.Read(static_cast<int64_t>(voice.Position), {&probe, 1});  // tells a stream where to continue decoding
            clip.Decode();
        }
        output->Mixer.Mix(std::span(frames).subspan(done, std::min(Stretch, frames.size() - done)));
    }
    std::vector<float> heard;
    heard.reserve(frames.size() * 2);
    for (const Frame& frame : frames) heard.insert(heard.end(), {frame.Left, frame.Right});
    return heard;
}

}  // namespace Engine
