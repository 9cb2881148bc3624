#include <unistd.h>

#include <atomic>
#include <cstdlib>
#include <fstream>
#include <iterator>
#include <nlohmann/json.hpp>

#include "base/Files.hpp"
#include "base/Log.hpp"
#include "engine/app/Device.hpp"
#include "engine/storage/FileWriter.hpp"
#include "engine/storage/Preferences.hpp"
#include "engine/storage/Secrets.hpp"
#include "tests/FullDisk.hpp"
#include "tests/Test.hpp"

using namespace Engine;
namespace Files = std::filesystem;

namespace {

struct Folder {
    Files::path Path = Files::temp_directory_path() / ("gushmere-storage-" + std::to_string(::getpid()));
    Folder() { Files::create_directories(Path); }
    ~Folder() { Files::remove_all(Path); }
};

std::string Read(const Files::path& file) {
    std::ifstream stream(file);
    return {std::istreambuf_iterator<char>(stream), {}};
}

}  // namespace

TEST_CASE("Settings are restored in the next run") {
    const Folder folder;
    const Files::path file = folder.Path / "new" / "preferences.json";
    {
        Preferences first(file);
        first.SetInt("coins", -7);
        first.SetFloat("volume", 0.25f);
        first.SetString("name", "Gäste 客人");
        first.SetInt("gone", 1);
        first.Remove("gone");
    }
    const Preferences second(file);
    CHECK(second.GetInt("coins") == -7);
    CHECK(second.GetFloat("volume") == 0.25f);
    CHECK(second.GetString("name") == "Gäste 客人");
    CHECK_FALSE(second.Has("gone"));
    CHECK(second.GetInt("name", 3) == 3);  // returns the default 3, because the stored value is a text
}

TEST_CASE("Settings that are changed after their drive was connected again aren't lost") {
    const Folder folder;
    const Files::path drive = folder.Path / "drive", former = folder.Path / "former", file = drive / "preferences.json";
    Preferences settings(file);
    settings.SetInt("volume", 5);
    Files::rename(drive, former);
    Files::copy(former, drive);  // the copy has another identity, like a drive that was connected again
    settings.SetInt("volume", 9);
    CHECK(settings.ReadReplacement());
    CHECK(Preferences(file).GetInt("volume") == 9);
}

TEST_CASE("Damaged settings are archived, and the previous ones apply") {
    const Folder folder;
    const Files::path file = folder.Path / "preferences.json";
    for (int coins = 1; coins < 4; ++coins) {
        Preferences preferences(file);
        preferences.SetInt("coins", coins);
        preferences.SetInt("years", coins);
        std::ofstream(file) << "{ \"coins\": ";
        CHECK(Preferences(file).GetInt("coins") == coins);
    }
    Preferences(file).SetInt("coins", 7);
    std::string text = Read(file);
    text[text.find('7')] = '1';  // changes a value, but leaves the file readable
    std::ofstream(file) << text;
    CHECK(Preferences(file).GetInt("coins") == 3);
    for (const char* name :
         {"preferences.corrupted", "preferences_2.corrupted", "preferences_3.corrupted", "preferences_4.corrupted"}) {
        CHECK(Files::exists(folder.Path / name));
    }
}

TEST_CASE("Settings that are damaged during the game don't replace the previous ones") {
    const Folder folder;
    const Files::path file = folder.Path / "preferences.json";
    Preferences preferences(file);
    for (const char* name : {"coins", "hats", "years"}) {
        preferences.SetInt(name, 20);
        if (name != std::string("coins")) std::ofstream(file) << "{ \"coins\": ";
    }
    CHECK(Preferences(file).GetInt("coins") == 20);
}

TEST_CASE("Manually edited settings are accepted after removing the checksum") {
    const Folder folder;
    const Files::path file = folder.Path / "preferences.json";
    Preferences(file).SetInt("last_user_id", 0);
    nlohmann::json edited = nlohmann::json::parse(Read(file));
    edited["last_user_id"] = 12;
    edited.erase("sum");
    std::ofstream(file) << edited.dump(2);
    CHECK(Preferences(file).GetInt("last_user_id") == 12);
}

TEST_CASE("With a full disk the old file remains, and the new value applies during this run") {
    const Folder folder;
    const Files::path file = folder.Path / "preferences.json";
    Preferences preferences(file);
    preferences.SetString("save", "old");
    const std::string before = Read(file);
    int lines = 0;
    Base::ConfigureLogging([&](auto, auto) { ++lines; }, Base::LogLevel::Warn);
    {
        const FullDisk full(100);
        preferences.SetString("save", std::string(5000, 'x'));
        CHECK_THROWS(Base::WriteFileSafely(folder.Path / "other", std::string(5000, 'x')));
    }
    Base::ConfigureLogging({}, Base::LogLevel::Warn);
    CHECK(lines == 1);
    CHECK(preferences.GetString("save").size() == 5000);
    CHECK(Read(file) == before);
    CHECK(std::distance(Files::directory_iterator(folder.Path), {}) == 1);  // no temporary file is left
}

TEST_CASE(
    "If a file can't be written, later ones wait, so that the disk never has a later state without an earlier one") {
    std::string written;
    std::atomic<bool> isFull = true;
    {
        FileWriter writer;
        const auto write = [&](const Base::Bytes& contents) {
            if (isFull && contents[0] == '1') throw std::runtime_error("The disk is full.");
            written += static_cast<char>(contents[0]);
        };
        WrittenFile result(writer, "result", write), level(writer, "level", write);
        result.Write({'1'});
        level.Write({'2'});
        CHECK_FALSE(level.Flush());
        CHECK((result.HasFailed() && level.HasFailed()));
        CHECK(level.GetUnwritten()->at(0) == '2');
        CHECK(written.empty());
        isFull = false;
        result.Write({'3'});  // doesn't replace the earlier contents, because the level follows them
        CHECK(writer.Flush());
        result.Write({'4'});  // written at the end at the latest
    }
    CHECK(written == "1234");
}

TEST_CASE("A program that ends without saving still writes the files that can be written") {
    std::string written;
    {
        FileWriter writer;
        WrittenFile broken(writer, "broken", [](const auto&) { throw std::runtime_error("The disk is full."); });
        WrittenFile small(writer, "small", [&](const auto& contents) { written += static_cast<char>(contents[0]); });
        broken.Write({'1'});
        small.Write({'2'});
        CHECK_FALSE(small.Flush());
        writer.GiveUp();
    }
    CHECK(written == "2");
}

TEST_CASE("Without a key store, secrets are kept in memory only") {
    Secrets secrets("");
    CHECK(secrets.Get("token").empty());
    secrets.Set("token", "abc");
    CHECK(secrets.Get("token") == "abc");
    secrets.Remove("token");
    CHECK(secrets.Get("token").empty());
}

TEST_CASE("The system's key store keeps secrets for the next run, separately for each game") {
    const Folder folder;  // uses a temporary folder, so that the user's own key store isn't changed
    ::setenv("SECRET_BACKEND", "file", 1);
    ::setenv("SECRET_FILE_TEST_PATH", (folder.Path / "keys").c_str(), 1);
    ::setenv("SECRET_FILE_TEST_PASSWORD", "unlocked", 1);
    // Waits longer than usual for the key store, because the machine may be busy.
    const auto usual = std::exchange(Secrets::Patience, std::chrono::minutes(1));
    Secrets("game").Set("token", "abc");
    CHECK(Secrets("game").Get("token") == "abc");
    CHECK(Secrets("other").Get("token").empty());
    CHECK(Read(folder.Path / "keys").find("abc") == std::string::npos);
    Secrets("game").Remove("token");
    CHECK(Secrets("game").Get("token").empty());
    Secrets::Patience = usual;
}

TEST_CASE("Only web pages are opened with the system's browser") {
    for (const char* url : {"https://example.org/a?b=1", "HTTP://example.org"}) CHECK(IsWebAddress(url));
    for (const char* url : {"", "https://", "file:///etc/passwd", "javascript:alert(1)", "example.org", "/bin/sh",
                            "https://a b", "http://a\n--flag", "mailto:a@b.c", "other://run/1"}) {
        CAPTURE(url);
        CHECK_FALSE(IsWebAddress(url));
    }
}
