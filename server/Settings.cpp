/*
 * Reads the host's settings from settings.json, or writes a file with the defaults if there is
 * none. ReadText parses the text, rejects unknown names and impossible values, and then brings
 * addresses and friend codes into a uniform shape. ReadSettings adds the file's path to errors, so
 * that the host knows where to look. The other two functions derive from the settings where the
 * server listens and whether it uses TLS.
 */
#include "server/Settings.hpp"

#include <algorithm>
#include <cctype>
#include <filesystem>
#include <fstream>
#include <stdexcept>
#include <type_traits>
#include <utility>

#include "base/Files.hpp"
#include "core/multiplayer/Sites.hpp"
#include "core/records/JsonFields.hpp"

GUSHMERE_JSON_RECORD(Gushmere::Server::Settings)

namespace Gushmere::Server {
namespace {

// Rejects unknown names, because they are probably typing errors that the host wouldn't notice otherwise.
void CheckSettingNames(const std::string& text) {
    // The default settings only supply the list of names. The comparison is exact, so "workers" is
    // rejected although "Workers" exists.
    const Settings known;
    const nlohmann::json written = JsonFields::ParseText(text);
    for (const auto& item : written.items()) {
        bool isKnown = false;
        Settings::Fields(known, [&](const char* name, const auto&) { isKnown |= item.key() == name; });
        if (!isKnown) throw JsonError("there is no setting \"" + item.key() + "\"");
    }
}

void CheckSettings(const Settings& settings) {
    Settings::Fields(settings, [](const char* name, const auto& value) {
        using Value = std::decay_t<decltype(value)>;
        // Texts and lists can't be compared with 0, so they must be excluded at compile time. A
        // bool counts as arithmetic and is excluded separately.
        if constexpr (std::is_arithmetic_v<Value> && !std::is_same_v<Value, bool>) {
            if (value < 0) throw JsonError(std::string("\"") + name + "\" can't be less than 0");
        }
    });
    // Settings for which 0 has a meaning of its own, such as LevelWorkers or TurnMinutes, don't
    // belong in this list. The values are stored as double so that a fraction such as 0.5 for
    // LevelSeconds isn't rounded to 0.
    const std::pair<const char*, double> needed[]{{"Workers", settings.Workers},
                                                  {"LevelSeconds", settings.LevelSeconds},
                                                  {"LevelsAtOnce", settings.LevelsAtOnce},
                                                  {"PlayersPerHousehold", settings.PlayersPerHousehold},
                                                  {"ConnectionsPerHousehold", settings.ConnectionsPerHousehold},
                                                  {"TokenDays", settings.TokenDays},
                                                  {"SingleGameSeats", settings.SingleGameSeats},
                                                  {"GamesPerPlayer", settings.GamesPerPlayer}};
    if (settings.BehindProxy && Multiplayer::NormalizeAddress(settings.PublicAddress).empty()) {
        throw JsonError("behind a proxy, \"PublicAddress\" says how players reach it: \"https://play.example.org\"");
    }
    for (const auto& [name, value] : needed) {
        if (value == 0) throw JsonError(std::string("\"") + name + "\" can't be 0, because nobody could play");
    }
}

Settings ReadText(const std::string& text) {
    auto settings = FromJson<Settings>(text);
    CheckSettingNames(text);
    CheckSettings(settings);
    while (settings.PublicAddress.ends_with('/')) settings.PublicAddress.pop_back();  // requests begin with one
    // Converts friend codes to capital letters, as the game shows them.
    for (std::string& code : settings.Administrators) {
        // The parameter is unsigned because toupper is undefined for negative values, which a
        // plain char may have.
        std::ranges::transform(code, code.begin(), [](unsigned char letter) { return std::toupper(letter); });
    }
    return settings;
}

}  // namespace

// An explicit ListenAddress takes precedence, even behind a proxy.
std::string GetListenAddress(const Settings& settings) {
    return settings.BehindProxy && settings.ListenAddress.empty() ? "127.0.0.1" : settings.ListenAddress;
}

bool IsUnencrypted(const Settings& settings) {
    // Uses the effective address, so a server behind a proxy without a ListenAddress counts as
    // local and works without TLS. If it listens on another address, it keeps TLS unless PlainHttp
    // is set.
    const std::string own = GetListenAddress(settings);
    return settings.PlainHttp || (settings.BehindProxy && (own.starts_with("127.") || own == "::1"));
}

Settings ReadSettings(const std::string& folder) {
    // The result is true only if the folder was created just now. The permissions of an existing
    // folder are left as the host set them.
    if (std::filesystem::create_directories(folder)) {
        std::filesystem::permissions(folder, std::filesystem::perms::owner_all);
    }
    const std::filesystem::path path = std::filesystem::path(folder) / "settings.json";
    if (std::filesystem::exists(path)) {
        try {
            Settings settings = ReadText(Base::ReadText(path));
            // A relative path is meant relative to the server's folder; an absolute one replaces
            // it when joined. An empty one must stay empty, because it means that nothing is
            // saved.
            if (!settings.RejectedLevels.empty())
                settings.RejectedLevels = std::filesystem::path(folder) / settings.RejectedLevels;
            return settings;
        } catch (const JsonError& error) {
            std::string what = error.what();
            // The message begins here, after the JSON library's own error number.
            const size_t place = what.find("line ");
            if (what.starts_with('[') && place != std::string::npos) what = "a typo at " + what.substr(place);
            throw std::runtime_error(path.string() + ": " + what);
        }
    }
    std::ofstream(path) << ToJson(Settings(), 4) << "\n";
    return {};
}

}  // namespace Gushmere::Server
