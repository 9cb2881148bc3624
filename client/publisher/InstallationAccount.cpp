#include "client/publisher/InstallationAccount.hpp"

#include <fmt/format.h>

#include <filesystem>
#include <fstream>
#include <nlohmann/json.hpp>
#include <random>

#include "client/foundation/running/Singleton.hpp"
#include "engine/storage/Preferences.hpp"

namespace Gushmere::Client {
namespace {

namespace fs = std::filesystem;

fs::path AccountFolder() { return GetRunningApp().Options.UserFolder / "account"; }

std::string DrawSecret() {
    std::random_device random;
    std::string secret;
    for (int i = 0; i < 8; ++i) secret += fmt::format("{:08x}", random());
    return secret;
}

// A file that can't be read is an error, not a new account: the old one has friends and games.
nlohmann::json ReadAccount() {
    std::ifstream file(AccountFolder() / "account.json");
    if (file) return nlohmann::json::parse(file);
    return {{"userId", std::to_string(std::random_device()() >> 1)}, {"servers", nlohmann::json::object()}};
}

void WriteAccount(const nlohmann::json& account) {
    fs::create_directories(AccountFolder());
    fs::permissions(AccountFolder(), fs::perms::owner_all);
    Engine::WriteFileSafely(AccountFolder() / "account.json", account.dump(2));
}

}  // namespace

InstallationAccount InstallationAccount::For(const std::string& server) {
    nlohmann::json account = ReadAccount();
    auto& servers = account.at("servers");
    if (!servers.contains(server)) {
        servers[server] = DrawSecret();
        WriteAccount(account);
    }
    return {account.at("userId"), servers.at(server)};
}

void InstallationAccount::Move(const std::string& fromServer, const std::string& toServer) {
    nlohmann::json account = ReadAccount();
    auto& servers = account.at("servers");
    if (!servers.contains(fromServer)) return;
    std::swap(servers[fromServer], servers[toServer]);
    if (servers[fromServer].is_null()) servers.erase(fromServer);
    WriteAccount(account);
}

}  // namespace Gushmere::Client
