/*
 * Guards the data that games and servers must agree on by comparing checksums of it with a stored
 * record. GetMessages and GetLevelRules each join their sources into one text, which Sum shortens
 * to 16 characters. If anything differs, the test fails and prints the version number and the
 * record to store.
 */
#include <filesystem>
#include <map>
#include <nlohmann/json.hpp>

#include "base/Files.hpp"
#include "base/Keys.hpp"
#include "core/level/Level.hpp"
#include "core/multiplayer/Endpoints.hpp"
#include "core/records/Json.hpp"
#include "tests/Test.hpp"
#include "tests/folders/Folders.hpp"

using namespace Gushmere;

namespace {

std::string Sum(const std::string& text) { return Base::Sha256(text).substr(0, 16); }

// Reads a JSON file and normalises its text, so that the formatting doesn't matter.
std::string ReadRecord(const std::filesystem::path& file) {
    return nlohmann::json::parse(Base::ReadText(file.string())).dump();
}

std::string GetMessages() {
    std::string all = ReadRecord(SourceFolder + "/tests/core/multiplayer/messages.json");
// Name and May aren't part of the text, so changing them doesn't ask for a new version.
#define ADD_ENDPOINT(Name, Method, Path, May, Request, Answer) all += #Method Path #Request #Answer "\n";
    GUSHMERE_ENDPOINTS(ADD_ENDPOINT)
    return all;
}

std::string GetLevelRules() {
    // A directory is listed in no particular order; the map sorts the records, so that the
    // checksum is the same on every computer.
    std::map<std::string, std::string> files;
    for (const char* folder : {"level", "campaign"}) {
        for (const auto& file : std::filesystem::directory_iterator(SourceFolder + "/data/rules/Configs/" + folder)) {
            if (file.path().extension() == ".json") files[folder + file.path().stem().string()] = ReadRecord(file);
        }
    }
    std::string all = ToJson(LevelGenConfig::Classic()) + ToJson(DeepModeLevelGenConfig::Classic());
    for (const auto& [name, record] : files) all += name + record;
    return all;
}

}  // namespace

// Games and servers with the same version number must behave identically, because only this number is compared before a
// level begins.
TEST_CASE("data that games and servers share only changes with the version") {
    const std::string path = "/tests/core/multiplayer/gameversion.json";
    const auto known = nlohmann::ordered_json::parse(Base::ReadText(SourceFolder + path));
    nlohmann::ordered_json now;
    now["GameVersion"] =
        nlohmann::json::parse(Base::ReadText(SourceFolder + "/data/CurrentGameVersions.json"))["GameVersion"];
    now["ReplayVersion"] = Level::LATEST_REPLAY_VERSION;
    now["Messages"] = Sum(GetMessages());
    now["LevelRules"] = Sum(GetLevelRules());
    if (now == known) return;
    // Suggests the next number only if the version wasn't raised yet: a recorded 7 becomes 8,
    // while an 8 that is already set stays 8.
    if (now["GameVersion"] == known["GameVersion"]) now["GameVersion"] = known["GameVersion"].get<int>() + 1;
    FAIL("Set GameVersion in data/CurrentGameVersions.json to ", now["GameVersion"].dump(), ", and the contents of ",
         path.substr(1), " to ", now.dump());
}
