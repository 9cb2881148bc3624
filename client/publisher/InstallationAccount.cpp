#include "client/publisher/InstallationAccount.hpp"

#include <fmt/format.h>

#include <filesystem>
#include <map>
#include <nlohmann/json.hpp>
#include <random>

#include "base/Files.hpp"
#include "base/Keys.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/running/Singleton.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/publisher/HalvaneSdkHelper.hpp"
#include "engine/app/Guard.hpp"
#include "engine/storage/Preferences.hpp"
#include "engine/storage/SealedJson.hpp"

namespace Gushmere::Client {
namespace {

namespace fs = std::filesystem;

fs::path AccountFolder() { return GetRunningApp().Options.UserFolder / "account"; }

constexpr const char* Inside = "local://server";  // its secret never left the device
constexpr const char* Met = "met";                // servers' own names, by their addresses

std::string DrawSecret() {
    std::random_device random;
    std::string secret;
    for (int i = 0; i < 8; ++i) secret += fmt::format("{:08x}", random());
    return secret;
}

fs::path AccountFile() { return AccountFolder() / "account.json"; }
fs::path CopyFile() { return AccountFolder() / "account_backup.json"; }
// Outside the folder that the player takes along, or replaces by another one.
fs::path UsedFolder() { return GetRunningApp().Options.UserFolder / "accounts_used"; }
fs::path UsedFile(const std::string& userId) { return UsedFolder() / (Base::Sha256(userId) + ".json"); }

void WriteAccount(const nlohmann::json& account) {
    for (const fs::path& folder : {AccountFolder(), UsedFolder()}) {
        fs::create_directories(folder);
        fs::permissions(folder, fs::perms::owner_all);
    }
    const std::string text = Engine::Seal(account);
    for (const fs::path& file : {AccountFile(), CopyFile(), UsedFile(account.at("userId"))})
        Engine::WriteFileSafely(file, text);
}

bool IsCopied(const nlohmann::json& account) {
    const std::string text = Engine::Seal(account);
    const auto holds = [&](const fs::path& file) { return fs::exists(file) && Base::ReadText(file) == text; };
    try {
        return holds(CopyFile()) && holds(UsedFile(account.at("userId")));
    } catch (const std::exception&) {  // one that can't be opened is written anew
        return false;
    }
}

// An older game leaves a sum as it was. But it writes both files alike, and damage doesn't.
nlohmann::json ReadOlder(const std::string& text) {
    if (!fs::exists(AccountFile()) || !fs::exists(CopyFile())) return {};
    if (Base::ReadText(AccountFile()) != text || Base::ReadText(CopyFile()) != text) return {};
    nlohmann::json account = nlohmann::json::parse(text, nullptr, false);
    if (account.is_object()) account.erase("sum");
    return account;
}

// Null where there is none or it is damaged. A file that can't be opened just now is an error, not a new account.
nlohmann::json ReadWhole(const fs::path& path) {
    if (!fs::exists(path)) return {};
    const std::string text = Base::ReadText(path);
    nlohmann::json account = Engine::ReadSealed(path);
    if (account.is_null()) account = ReadOlder(text);
    const bool isWhole = account.is_object() && account.contains("userId") && account["userId"].is_string() &&
                         account.contains("servers") && account["servers"].is_object();
    return isWhole ? account : nlohmann::json();
}

// One that can't be opened keeps nobody from logging in.
nlohmann::json ReadUsed(const fs::path& file) {
    try {
        return ReadWhole(file);
    } catch (const std::exception&) {
        return {};
    }
}

// The folder may come from before he went to some servers. Only here it is known who he is there.
nlohmann::json AddUsed(nlohmann::json account) {
    const nlohmann::json used = ReadUsed(UsedFile(account.at("userId")));
    if (used.is_null()) return account;
    nlohmann::json servers = used.at("servers");
    servers.update(account.at("servers"));
    account["servers"] = std::move(servers);
    if (!account.contains("key") && used.contains("key")) account["key"] = used.at("key");
    return account;
}

// Without the one that is open, in an order that stays.
std::map<std::string, nlohmann::json> FindFormer() {
    std::map<std::string, nlohmann::json> former;
    std::error_code none;
    for (const auto& file : fs::directory_iterator(UsedFolder(), none)) {
        const nlohmann::json account = ReadUsed(file.path());
        if (!account.is_null()) former.emplace(account.at("userId"), account);
    }
    const nlohmann::json open = ReadWhole(AccountFile());
    if (!open.is_null()) former.erase(open.at("userId"));
    return former;
}

// Friends and games hang on it: a damaged one is kept beside the new one, and the player is told.
nlohmann::json ReadAccount() {
    nlohmann::json account = ReadWhole(AccountFile());
    if (!account.is_null()) return AddUsed(std::move(account));
    const bool isDamaged = fs::exists(AccountFile());
    if (isDamaged) Base::SetAside(AccountFile());
    account = ReadWhole(CopyFile());
    const std::string owner = GetRunningApp().Preferences.GetString(InstallationAccount::OwnerOfSaves);
    if (account.is_null() && isDamaged) account = ReadUsed(UsedFile(owner));
    if (!account.is_null()) {
        account = AddUsed(std::move(account));
        WriteAccount(account);
        if (isDamaged) GlobalPopup::Display(Localization::GetString("account_restored"));
        return account;
    }
    if (isDamaged) GlobalPopup::Display(Localization::GetString("account_lost"));
    GetRunningApp().Preferences.Remove(InstallationAccount::OwnerOfSaves);
    return {{"userId", std::to_string(std::random_device()() >> 1)}, {"servers", nlohmann::json::object()}};
}

// One for all servers. Devices that shared an older account find the same one: they have the secret of the server
// inside in common.
std::string TakeKey(nlohmann::json& account) {
    if (!account.contains("key") || !account["key"].is_string()) {
        const auto& servers = account.at("servers");
        account["key"] =
            servers.contains(Inside) ? Base::Hmac(servers.at(Inside).get<std::string>(), "installation") : DrawSecret();
        WriteAccount(account);
    }
    return account.at("key");
}

}  // namespace

bool InstallationAccount::Owns(const HalvaneLoginCallback& login, const std::string& server) {
    if (!fs::exists(AccountFile()) && !fs::exists(CopyFile())) return false;
    const InstallationAccount own = For(server);
    return login.userId == own.UserId && login.token == own.Token;
}

Multiplayer::Models::KeyLogin InstallationAccount::Answer(const Multiplayer::Models::LoginQuestion& question,
                                                          const std::string& server) {
    nlohmann::json account = ReadAccount();
    const Base::SigningKey key(Base::Hmac(TakeKey(account), question.Server));
    const std::string text = question.Text();
    Multiplayer::Models::KeyLogin login{key.Public, question.Question, key.Sign(text), account.at("userId"), "", {}};
    for (const auto& [address, secret] : account.at("servers").items()) {
        const std::string hash = Base::Sha256(secret.get<std::string>());
        if (address == server) login.TokenHash = hash;
        login.Proofs.push_back(Base::Hmac(hash, text + " " + key.Public));
    }
    return login;
}

InstallationAccount InstallationAccount::For(const std::string& server) {
    nlohmann::json account = ReadAccount();
    auto& servers = account.at("servers");
    if (!servers.contains(server)) {
        servers[server] = DrawSecret();
        WriteAccount(account);
    } else if (!IsCopied(account)) {
        Engine::Guarded("keeping a copy of the account", [&] { WriteAccount(account); });
    }
    return {account.at("userId"), servers.at(server)};
}

std::string InstallationAccount::FindFormerAddress(const std::string& serverName, const std::string& server) {
    const nlohmann::json account = ReadAccount(), met = account.value(Met, nlohmann::json::object());
    std::string former;
    for (const auto& [address, name] : met.items()) {
        if (name != serverName) continue;
        if (address == server) return "";
        former = address;
    }
    return former;
}

void InstallationAccount::KeepAddress(const std::string& serverName, const std::string& server) {
    nlohmann::json account = ReadAccount();
    auto& name = account[Met][server];
    if (name == serverName) return;
    name = serverName;
    Engine::Guarded("keeping a server's address", [&] { WriteAccount(account); });
}

void InstallationAccount::Move(const std::string& fromServer, const std::string& toServer) {
    nlohmann::json account = ReadAccount();
    auto& servers = account.at("servers");
    if (!servers.contains(fromServer)) return;
    std::swap(servers[fromServer], servers[toServer]);
    if (servers[fromServer].is_null()) servers.erase(fromServer);
    WriteAccount(account);
}

bool InstallationAccount::HasFormer() { return !FindFormer().empty(); }

void InstallationAccount::ChangeToFormer() {
    const auto former = FindFormer();
    if (former.empty()) return;
    const auto next = former.upper_bound(ReadAccount().at("userId").get<std::string>());
    WriteAccount(next == former.end() ? former.begin()->second : next->second);
}

}  // namespace Gushmere::Client
