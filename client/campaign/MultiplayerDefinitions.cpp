#include "client/campaign/MultiplayerDefinitions.hpp"

#include <algorithm>

#include "base/Files.hpp"
#include "base/Keys.hpp"
#include "base/Log.hpp"
#include "client/campaign/MultiplayerCampaign.hpp"
#include "client/campaign/SupportedCampaigns.hpp"
#include "client/foundation/content/Rules.hpp"
#include "client/saves/Save.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "core/campaign/CampaignDefinition.hpp"

namespace Gushmere::Client {

constexpr Base::Log DefinitionLog("MultiplayerDefinitions");
constexpr const char *CAMPAIGN_SUBDIR = "campaigns", *LEVELCONFIG_SUBDIR = "levelconfigs", *FILE_EXTENSION = ".json";

// Several times the size of the game's own rules
constexpr Multiplayer::AnswerLimits RuleLimits{.Entries = 20'000};

static Campaign::CampaignPtr ReadCampaignText(const std::string& text) {
    Multiplayer::RequireWithin(RuleLimits, text);
    auto read = std::make_shared<const Campaign::Campaign>(Campaign::ReadCampaign(text));
    RequireSupportedTown(*read);
    return read;
}

// Returns the path of the file with the checksum, which detects damaged definitions.
static std::filesystem::path GetChecksumFile(std::filesystem::path file) { return file += ".sum"; }

static std::string ReadCached(const std::filesystem::path& file) {
    std::string text = Base::ReadText(file);
    if (Base::ReadText(GetChecksumFile(file)) != Base::Sha256(text))
        throw std::runtime_error(file.string() + " is damaged");
    return text;
}

// Returns whether a name from a server is safe as a file name: it only consists of letters, digits, "_" and "-".
static bool IsValidFileName(std::string_view name) {
    constexpr size_t Longest = 100;
    return !name.empty() && name.size() <= Longest && std::ranges::all_of(name, [](char letter) {
        return (letter >= 'a' && letter <= 'z') || (letter >= 'A' && letter <= 'Z') ||
               (letter >= '0' && letter <= '9') || letter == '_' || letter == '-';
    });
}

// Deletes all stored definitions once they need too much space, since a server could list new ones for ever. They are
// requested again when they are needed.
static void LimitCache() {
    constexpr uintmax_t MostBytes = 10 << 20;
    const auto folder = GetRunningApp().Options.UserFolder / SavefileHelper::CACHE_DIR;
    uintmax_t bytes = 0;
    std::error_code none;
    for (std::filesystem::recursive_directory_iterator file(folder, none), end; file != end; file.increment(none)) {
        const uintmax_t size = file->file_size(none);
        if (!none) bytes += size;
    }
    if (bytes > MostBytes) SavefileHelper::Instance()->ClearMultiplayerCache();
}

// Stores a definition in the background. A failure isn't repeated, because the saves would have to wait for it.
static void Keep(const std::filesystem::path& file, const std::string& text) {
    LimitCache();
    const auto write = [](const std::filesystem::path& path, std::string_view contents) {
        try {
            Base::WriteFileSafely(path, contents);
        } catch (const std::exception& error) {
            DefinitionLog.Warn("Could not write cached definitions: {}", error.what());
        }
    };
    // Writes the checksum first, so that it is always there when the definition is read.
    GetFileWriter().Write(GetChecksumFile(file), Base::Sha256(text), write);
    GetFileWriter().Write(file, text, write);
}

template <class T, class Read, class Fetch>
static Engine::Promise<T> Get(const std::filesystem::path& file, Read read, Fetch fetch) {
    if (std::error_code none; std::filesystem::exists(file, none)) {
        try {
            return Engine::Promise<T>::Resolved(read(ReadCached(file)));
        } catch (const std::exception& error) {
            DefinitionLog.Warn("Could not read cached definition: {}", error.what());
        }
    }
    return fetch().Then(Engine::NoOwner, [file, read](const std::string& text) {
        T definition = read(text);
        if (!file.empty()) Keep(file, text);
        return definition;
    });
}

MultiplayerDefinitions MultiplayerDefinitions::ForCurrentServer() {
    return MultiplayerDefinitions(GetRunningApp().Options.UserFolder / SavefileHelper::CACHE_DIR /
                                  SavefileHelper::CleanServerAddress(MultiplayerManager::Instance()->FindHome()));
}

// Returns the path for storing a definition, or an empty path if its name isn't suitable for a file.
std::filesystem::path MultiplayerDefinitions::FindFile(const char* folder, const std::string& name, int version) const {
    if (!IsValidFileName(name)) return {};
    return directory / folder / (name + "_" + std::to_string(version) + FILE_EXTENSION);
}

Engine::Promise<Campaign::CampaignPtr> MultiplayerDefinitions::GetCampaign(const std::string& name, int version) const {
    return Get<Campaign::CampaignPtr>(FindFile(CAMPAIGN_SUBDIR, name, version), ReadCampaignText, [&] {
        return MultiplayerManager::Instance()
            ->Ask(Endpoints::GetCampaignDefinitionByName, {{"name", name}, {"version", std::to_string(version)}}, {},
                  {.ShowSpinner = false})
            .Then(Engine::NoOwner,
                  [](const Models::GetCampaignDefinition& answer) { return answer.CampaignDefinition; });
    });
}

Engine::Promise<LevelConfig> MultiplayerDefinitions::GetLevelConfig(const std::string& name, int version) const {
    return Get<LevelConfig>(FindFile(LEVELCONFIG_SUBDIR, name, version), ReadLevelRules, [&] {
        return MultiplayerCampaign::Instance()
            ->GetLevelConfig(name, version)
            .Then(Engine::NoOwner, [](const Models::GetLevelConfig& answer) { return answer.LevelConfig; });
    });
}

}  // namespace Gushmere::Client
