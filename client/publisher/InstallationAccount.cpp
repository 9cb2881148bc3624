#include "client/publisher/InstallationAccount.hpp"

#include <fmt/format.h>

#include <algorithm>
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
#include "core/multiplayer/Sites.hpp"
#include "engine/app/Guard.hpp"
#include "engine/storage/Preferences.hpp"
#include "engine/storage/SealedJson.hpp"

namespace Gushmere::Client {
namespace {

namespace fs = std::filesystem;

fs::path AccountFolder() { return GetRunningApp().Options.UserFolder / "account"; }

constexpr const char* Servers = "servers";  // the account's member that maps the keys of known servers to addresses

std::string DrawSecret() {
    std::random_device random;
    std::string secret;
    for (int i = 0; i < 8; ++i) secret += fmt::format("{:08x}", random());
    return secret;
}

fs::path AccountFile() { return AccountFolder() / "account.json"; }
fs::path CopyFile() { return AccountFolder() / "account_backup.json"; }
// Returns the folder with copies of all accounts of this device. It is separate from the account folder, because the
// player may replace that folder or copy it to another device.
fs::path UsedFolder() { return GetRunningApp().Options.UserFolder / "accounts_used"; }
fs::path UsedFile(const std::string& userId) { return UsedFolder() / (Base::Sha256(userId) + ".json"); }

void WriteAccount(const nlohmann::json& account) {
    for (const fs::path& folder : {AccountFolder(), UsedFolder()}) {
        fs::create_directories(folder);
        fs::permissions(folder, fs::perms::owner_all);
    }
    const std::string text = Engine::Seal(account);
    for (const fs::path& file : {AccountFile(), CopyFile(), UsedFile(account.at("userId"))})
        Base::WriteFileSafely(file, text);
}

bool IsCopied(const nlohmann::json& account) {
    const std::string text = Engine::Seal(account);
    const auto holds = [&](const fs::path& file) { return fs::exists(file) && Base::ReadText(file) == text; };
    try {
        return holds(CopyFile()) && holds(UsedFile(account.at("userId")));
    } catch (const std::exception&) {  // an unreadable copy counts as missing and is written again
        return false;
    }
}

// Reads an account's file. Returns null if the file is missing or damaged; the game then creates a new account. Throws
// if the file exists but can't be opened at the moment.
nlohmann::json ReadWhole(const fs::path& path) {
    if (!fs::exists(path)) return {};
    Base::ReadText(path);  // throws if the file can't be read
    nlohmann::json account = Engine::ReadSealed(path);
    const auto has = [&](const char* name) { return account.contains(name) && account[name].is_string(); };
    const bool isWhole =
        account.is_object() && has("userId") && has("key") && account.contains(Servers) && account[Servers].is_object();
    return isWhole ? account : nlohmann::json();
}

// Reads an account's file. A file that can't be opened is ignored, so that it doesn't prevent the login.
nlohmann::json ReadUsed(const fs::path& file) {
    try {
        return ReadWhole(file);
    } catch (const std::exception&) {
        return {};
    }
}

// Returns the other accounts that were used on this device, in a fixed order.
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

// Reads the current account. Since friends and online games depend on it, a damaged file is kept beside the new one,
// and the player gets a message.
nlohmann::json ReadAccount() {
    nlohmann::json account = ReadWhole(AccountFile());
    if (!account.is_null()) return account;
    const bool isDamaged = fs::exists(AccountFile());
    if (isDamaged) Base::SetAside(AccountFile());
    account = ReadWhole(CopyFile());
    const std::string owner = GetRunningApp().Preferences.GetString(InstallationAccount::OwnerOfSaves);
    if (account.is_null() && isDamaged) account = ReadUsed(UsedFile(owner));
    if (!account.is_null()) {
        WriteAccount(account);
        if (isDamaged) GlobalPopup::Display(Localization::GetString("account_restored"));
        return account;
    }
    if (isDamaged) GlobalPopup::Display(Localization::GetString("account_lost"));
    GetRunningApp().Preferences.Remove(InstallationAccount::OwnerOfSaves);
    account = {{"userId", std::to_string(std::random_device()() >> 1)},
               {"key", DrawSecret()},
               {Servers, nlohmann::json::object()}};
    WriteAccount(account);
    return account;
}

bool Holds(const nlohmann::json& places, const std::string& address) {
    return std::ranges::any_of(places, [&](const nlohmann::json& place) { return place == address; });
}

}  // namespace

InstallationAccount InstallationAccount::Open() {
    const nlohmann::json account = ReadAccount();
    if (!IsCopied(account)) Engine::CallGuarded("keeping a copy of the account", [&] { WriteAccount(account); });
    return {account.at("userId"), Base::Hmac(account.at("key").get<std::string>(), "login")};
}

bool InstallationAccount::Owns(const HalvaneLoginCallback& login) {
    if (!fs::exists(AccountFile()) && !fs::exists(CopyFile())) return false;
    const InstallationAccount own = Open();
    if (login.userId != own.UserId && login.userId == GetRunningApp().Preferences.GetString(LastInstalled))
        throw ExchangedAccountError();
    return login.userId == own.UserId && login.token == own.Token;
}

std::string InstallationAccount::GetSealKey() {
    const Engine::Preferences& preferences = GetRunningApp().Preferences;
    const std::string owner = preferences.GetString(OwnerOfSaves);
    if (owner != preferences.GetString(LastInstalled)) return "";  // a publisher's account
    nlohmann::json account = ReadUsed(AccountFile());
    if (account.is_null()) account = ReadUsed(CopyFile());
    if (account.is_null()) throw std::runtime_error("The account can't be read.");
    if (account.at("userId") != owner) throw ExchangedAccountError();
    return Base::Hmac(account.at("key").get<std::string>(), "copies of saves");
}

Multiplayer::Models::KeyLogin InstallationAccount::Answer(const std::string& question, const std::string& serverKey,
                                                          const std::string& site) {
    const Base::SigningKey key(Base::Hmac(ReadAccount().at("key").get<std::string>(), serverKey));
    return {key.Public, question, key.Sign(Multiplayer::MakeLoginText(site, question))};
}

bool InstallationAccount::KnowsOtherServer(const std::string& serverKey,
                                           const std::function<bool(const std::string&)>& isHere) {
    const nlohmann::json account = ReadAccount(), &servers = account.at(Servers);
    // In accounts of earlier versions, a server has a single text instead of a list.
    const auto isAnyHere = [&](const nlohmann::json& places) {
        return std::ranges::any_of(places, [&](const nlohmann::json& place) { return isHere(place); });
    };
    return !servers.contains(serverKey) && std::ranges::any_of(servers, isAnyHere);
}

void InstallationAccount::KeepServer(const std::string& serverKey, const std::string& address) {
    nlohmann::json account = ReadAccount(), &places = account[Servers][serverKey];
    if (Holds(places, address)) return;
    if (places.is_string()) places = nlohmann::json::array({places});
    places.push_back(address);
    Engine::CallGuarded("keeping a server's key", [&] { WriteAccount(account); });
}

bool InstallationAccount::HasFormer() { return !FindFormer().empty(); }

void InstallationAccount::SwitchToFormerAccount() {
    const auto former = FindFormer();
    if (former.empty()) return;
    const auto next = former.upper_bound(ReadAccount().at("userId").get<std::string>());
    WriteAccount(next == former.end() ? former.begin()->second : next->second);
}

}  // namespace Gushmere::Client
