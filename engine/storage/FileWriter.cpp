#include "engine/storage/FileWriter.hpp"

#include <algorithm>
#include <chrono>
#include <stdexcept>
#include <utility>

#include "base/Log.hpp"

namespace Engine {
namespace {

constexpr auto RetryInterval = std::chrono::seconds(3);
constexpr int MostFailures = 3;      // after so many failures of a file, later files no longer wait for it
constexpr size_t MostUnwritten = 8;  // limits the memory for each file while the disk can't be written

FileWriter* current = nullptr;

}  // namespace

FileWriter::FileWriter() : thread([this] { Work(); }) { current = this; }
FileWriter* FileWriter::GetCurrent() { return current; }

FileWriter::~FileWriter() {
    if (current == this) current = nullptr;
    files.clear();
    {
        const std::lock_guard lock(mutex);
        isEnding = true;
    }
    changed.notify_all();
    thread.join();
}

void FileWriter::Write(const std::filesystem::path& file, std::string contents,
                       const std::function<void(const std::filesystem::path& file, std::string_view contents)>& write) {
    std::unique_ptr<WrittenFile>& written = files[file];
    if (!written) {
        written = std::make_unique<WrittenFile>(
            *this, file.filename().string(),
            [file, write](const Base::Bytes& bytes) { write(file, std::string(bytes.begin(), bytes.end())); });
    }
    written->Write({contents.begin(), contents.end()});
}

void FileWriter::GiveUp() {
    const std::lock_guard lock(mutex);
    Retry();
    hasGivenUp = true;
}

void FileWriter::Retry() {
    if (hasGivenUp) return;
    for (WrittenFile* file : waiting) file->isDue |= file != writing;
    changed.notify_all();
}

bool FileWriter::HasWork() const { return writing || std::ranges::any_of(waiting, &WrittenFile::isDue); }

bool FileWriter::IsWriting() {
    const std::lock_guard lock(mutex);
    return HasWork();
}

bool FileWriter::Flush(std::chrono::milliseconds patience) {
    Lock lock(mutex);
    Retry();
    changed.wait_for(lock, patience, [this] { return !HasWork(); });
    return waiting.empty();
}

void FileWriter::Work() {
    Lock lock(mutex);
    while (true) {
        const auto next = std::ranges::find_if(waiting, &WrittenFile::isDue);
        if (next != waiting.end()) {
            WriteNext(lock, **next);
        } else if (isEnding) {
            return;
        } else if (!changed.wait_for(lock, RetryInterval, [this] { return isEnding || HasWork(); })) {
            Retry();
        }
    }
}

// Writes one file. The lock is released meanwhile, so that the game can continue.
void FileWriter::WriteNext(Lock& lock, WrittenFile& file) {
    const auto [contents, before] = file.unwritten.front();
    file.isDue = false;
    writing = &file;
    lock.unlock();
    const auto begun = std::chrono::steady_clock::now();
    std::string failure;
    bool isWritten = true;
    try {
        if (!before.expired()) throw std::runtime_error("an earlier file must be written first");
        file.write(*contents);
    } catch (const std::exception& error) {
        isWritten = false;
        failure = error.what();
    }
    lock.lock();
    writing = nullptr;
    if (isWritten) {
        file.failures = 0;
        if (file.unwritten.front().Contents == contents) file.DropFirst();
        file.isDue = !file.unwritten.empty();
    } else {
        if (file.failures == 0) Base::Log("FileWriter").Info("{} can't be written yet: {}", file.name, failure);
        ++file.failures;
        const bool isSlow = std::chrono::steady_clock::now() - begun > SlowFailure;
        if (hasGivenUp ? isSlow : file.failures <= MostFailures) {
            for (WrittenFile* later : waiting) later->failures += std::exchange(later->isDue, false) ? 1 : 0;
        }
    }
    changed.notify_all();
}

// ---- One file

WrittenFile::WrittenFile(FileWriter& all, std::string name, Writer write)
    : all(all), name(std::move(name)), write(std::move(write)) {}

WrittenFile::~WrittenFile() {
    Flush();
    Drop();
}

void WrittenFile::Write(Base::Bytes contents, std::weak_ptr<const Base::Bytes> before) {
    const std::lock_guard lock(all.mutex);
    if (all.waiting.empty() || all.waiting.back() != this) {
        if (unwritten.size() == MostUnwritten) DropFirst();
        all.waiting.push_back(this);
        unwritten.emplace_back();
    }
    unwritten.back() = {std::make_shared<const Base::Bytes>(std::move(contents)), std::move(before)};
    isDue = true;
    all.Retry();  // also tries the earlier files again, which must be written first
}

bool WrittenFile::Flush() {
    FileWriter::Lock lock(all.mutex);
    if (unwritten.empty()) return true;
    all.Retry();
    all.changed.wait(lock, [this] { return !isDue && all.writing != this; });
    return unwritten.empty();
}

void WrittenFile::DropFirst() {
    unwritten.erase(unwritten.begin());
    all.waiting.erase(std::ranges::find(all.waiting, this));
}

void WrittenFile::Drop() {
    FileWriter::Lock lock(all.mutex);
    all.changed.wait(lock, [this] { return all.writing != this; });
    unwritten.clear();
    isDue = false;
    failures = 0;
    std::erase(all.waiting, this);
}

std::shared_ptr<const Base::Bytes> WrittenFile::GetUnwritten() const {
    const std::lock_guard lock(all.mutex);
    return unwritten.empty() ? nullptr : unwritten.back().Contents;
}

bool WrittenFile::HasFailed() const {
    const std::lock_guard lock(all.mutex);
    return !unwritten.empty() && failures > 0;
}

}  // namespace Engine
