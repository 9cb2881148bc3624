#pragma once
#include <chrono>
#include <condition_variable>
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <thread>
#include <vector>

#include "base/Binary.hpp"

namespace Engine {

class WrittenFile;

// Writes files on a separate thread, so that no frame waits for the disk. Files are written in the order of the calls.
// If writing fails, the contents stay in memory and are tried again every few seconds. Later files wait meanwhile, so
// that the disk never has a later file without an earlier one; only a file that keeps failing is skipped.
//
// While there is a writer, it also writes the preferences.
class FileWriter {
public:
    FileWriter();
    ~FileWriter();
    static FileWriter* GetCurrent();  // returns the latest writer, or null
    // Waits until all files are written, and retries failed ones. Returns false if any fails, or if this takes longer.
    bool Flush(std::chrono::milliseconds patience = std::chrono::hours(1));
    bool IsWriting();  // whether files wait to be written, except those that have failed and are retried later
    // Tries all files for the last time, until one takes longer than SlowFailure to fail. Called when the program ends
    // without saving, because a broken disk would otherwise delay the end by minutes.
    void GiveUp();
    static inline std::chrono::milliseconds SlowFailure{1000};
    // Writes a file by calling `write` on the writer's thread. All calls for the same file must pass the same function.
    // Unlike the contents of a WrittenFile, these can't be read before they are on the disk.
    void Write(const std::filesystem::path& file, std::string contents,
               const std::function<void(const std::filesystem::path& file, std::string_view contents)>& write);

private:
    friend WrittenFile;
    using Lock = std::unique_lock<std::mutex>;
    void Work();
    void WriteNext(Lock& lock, WrittenFile& file);
    void Retry();
    bool HasWork() const;

    std::mutex mutex;
    std::condition_variable changed;
    std::vector<WrittenFile*> waiting;  // an entry for each of the unwritten contents, in the order of the calls
    WrittenFile* writing = nullptr;
    bool hasGivenUp = false, isEnding = false;
    // Started at once: if the system allows no more threads, this ends the program before there is anything to lose.
    std::thread thread;
    std::map<std::filesystem::path, std::unique_ptr<WrittenFile>> files;  // the files of `Write`
};

// A file that FileWriter writes. Only access the file itself while `GetUnwritten` returns null, for example after
// calling Flush or Drop.
class WrittenFile {
public:
    // `write` is called on the writer's thread. It throws if writing fails.
    using Writer = std::function<void(const Base::Bytes& contents)>;
    WrittenFile(FileWriter& all, std::string name, Writer write);
    ~WrittenFile();  // calls Flush
    WrittenFile(const WrittenFile&) = delete;

    // Earlier contents are written first if another file follows them. Otherwise, the new contents replace them. They
    // never reach the disk before the contents `before` of another file, even if that file keeps failing.
    void Write(Base::Bytes contents, std::weak_ptr<const Base::Bytes> before = {});
    bool Flush();  // waits until the contents are on the disk; returns false if writing fails
    void Drop();   // discards contents that aren't written yet
    // Returns the latest contents if they aren't on the disk yet, otherwise null.
    std::shared_ptr<const Base::Bytes> GetUnwritten() const;
    bool HasFailed() const;  // whether the latest contents couldn't be written yet

private:
    friend FileWriter;
    struct Unwritten {
        std::shared_ptr<const Base::Bytes> Contents;
        std::weak_ptr<const Base::Bytes> Before;
    };
    void DropFirst();
    FileWriter& all;
    const std::string name;  // for the log
    const Writer write;
    std::vector<Unwritten> unwritten;  // an entry for each one in FileWriter::waiting
    bool isDue = false;
    int failures = 0;  // attempts since the last success, including those in which an earlier file has failed
};

}  // namespace Engine
