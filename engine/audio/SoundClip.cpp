#include "engine/audio/SoundClip.hpp"

#include <vorbis/vorbisfile.h>

#include <algorithm>
#include <array>
#include <stdexcept>

#include "base/Log.hpp"
#include "engine/audio/Audio.hpp"

namespace Engine {
namespace {

class VorbisFile {
public:
    explicit VorbisFile(const std::filesystem::path& path) {
        if (ov_fopen(path.c_str(), &file) != 0)
            throw std::runtime_error("the file is missing or isn't in Ogg Vorbis format");
        const vorbis_info* info = ov_info(&file, -1);
        Channels = info->channels;
        Length = ov_pcm_total(&file, -1);
        if (info->rate != Audio::Rate || Channels < 1 || Channels > 2 || Length <= 0) {
            ov_clear(&file);
            throw std::runtime_error("the sound must have one or two channels and 44,100 Hz");
        }
    }
    ~VorbisFile() { ov_clear(&file); }
    VorbisFile(const VorbisFile&) = delete;

    // Reads 16-bit samples and returns their number, 0 at the end.
    size_t Read(std::span<int16_t> samples) {
        int part = 0;
        for (;;) {
            const long bytes = ov_read(&file, reinterpret_cast<char*>(samples.data()),
                                       static_cast<int>(samples.size_bytes()), 0, 2, 1, &part);
            if (bytes == OV_HOLE) continue;  // skips a damaged packet
            return bytes < 0 ? 0 : static_cast<size_t>(bytes) / 2;
        }
    }
    void Seek(int64_t frame) { ov_pcm_seek(&file, frame); }

    int Channels = 1;
    int64_t Length = 0;

private:
    OggVorbis_File file{};
};

void LogDamage(const std::filesystem::path& file, const std::exception& error) {
    constexpr Base::Log log("Audio");
    log.Error("{} stays silent: {}", file.string(), error.what());
}

constexpr float FromInt = 1 / 32768.f;

class WholeClip final : public SoundClip {
public:
    WholeClip(std::filesystem::path file, float seconds) : SoundClip(seconds), file(std::move(file)) {}

    bool Decode() override {
        if (ready) return false;
        try {
            VorbisFile source(file);
            samples.resize(static_cast<size_t>(source.Length * source.Channels));
            size_t filled = 0;
            while (filled < samples.size()) {
                const size_t count = source.Read(std::span(samples).subspan(filled));
                if (count == 0) break;
                filled += count;
            }
            samples.resize(filled);
            channels = source.Channels;
            if (filled > 0) length = static_cast<int64_t>(filled) / channels;
        } catch (const std::exception& error) {
            LogDamage(file, error);
            samples.clear();
        }
        ready = true;
        return false;
    }

    bool Read(int64_t first, std::span<Frame> frames) override {
        if (!ready) return false;
        if (samples.empty()) {
            std::ranges::fill(frames, Frame{});
            return true;
        }
        int64_t at = ((first % length) + length) % length;
        for (Frame& frame : frames) {
            const int16_t* sample = &samples[static_cast<size_t>(at * channels)];
            frame = {static_cast<float>(sample[0]) * FromInt, static_cast<float>(sample[channels - 1]) * FromInt};
            if (++at == length) at = 0;
        }
        return true;
    }

private:
    const std::filesystem::path file;
    std::vector<int16_t> samples;
    int channels = 1;
    std::atomic<bool> ready = false;
};

class StreamedClip final : public SoundClip {
public:
    StreamedClip(std::filesystem::path file, float seconds) : SoundClip(seconds), file(std::move(file)) {}

    bool Decode() override {
        if (damaged) return false;
        try {
            if (!source) {
                source = std::make_unique<VorbisFile>(file);
                length = source->Length;
            }
            Fill();
        } catch (const std::exception& error) {
            LogDamage(file, error);
            damaged = true;
        }
        return !damaged;
    }

    bool Read(int64_t first, std::span<Frame> frames) override {
        if (damaged) {
            std::ranges::fill(frames, Frame{});
            return true;
        }
        const std::lock_guard lock(mutex);
        wanted = first;
        const int64_t past = first + static_cast<int64_t>(frames.size());
        if (first < begin || past > end) return false;
        for (Frame& frame : frames) frame = ring[static_cast<size_t>(first++) % ring.size()];
        return true;
    }

private:
    static constexpr int64_t Behind = 16;  // number of frames that are kept for interpolation after they were played

    void Fill() {
        std::array<int16_t, 4096> samples;
        for (;;) {
            int64_t from = 0;
            bool hasSkipped = false;  // whether the voice has skipped frames while it was silent
            {
                const std::lock_guard lock(mutex);
                hasSkipped = wanted < begin || wanted > end;
                if (hasSkipped) begin = end = std::max<int64_t>(wanted - Behind, 0);
                begin = std::max(begin, wanted - Behind);
                from = end;
                if (end + static_cast<int64_t>(samples.size()) > begin + static_cast<int64_t>(ring.size())) return;
            }
            if (hasSkipped) source->Seek(from % length);
            size_t count = source->Read(samples);
            if (count == 0) {
                source->Seek(0);
                count = source->Read(samples);
                if (count == 0) throw std::runtime_error("the file can't be read any further");
            }
            const std::lock_guard lock(mutex);
            const auto channels = static_cast<size_t>(source->Channels);
            for (size_t i = 0; i + channels <= count; i += channels) {
                ring[static_cast<size_t>(from++) % ring.size()] = {
                    static_cast<float>(samples[i]) * FromInt, static_cast<float>(samples[i + channels - 1]) * FromInt};
            }
            end = from;
        }
    }

    const std::filesystem::path file;
    std::unique_ptr<VorbisFile> source;
    std::atomic<bool> damaged = false;
    std::mutex mutex;
    std::vector<Frame> ring = std::vector<Frame>(65536);
    int64_t begin = 0, end = 0, wanted = 0;  // begin, end: frames in the ring buffer; wanted: the next one to play
};

}  // namespace

SoundClip::SoundClip(float seconds) : length(std::max<int64_t>(1, static_cast<int64_t>(seconds * Audio::Rate))) {}

std::shared_ptr<SoundClip> MakeWholeClip(std::filesystem::path file, float seconds) {
    return std::make_shared<WholeClip>(std::move(file), seconds);
}

std::shared_ptr<SoundClip> MakeStreamedClip(std::filesystem::path file, float seconds) {
    return std::make_shared<StreamedClip>(std::move(file), seconds);
}

}  // namespace Engine
