#include "server/Call.hpp"

#include <sys/resource.h>
#include <unistd.h>

#include <ctime>
#include <filesystem>
#include <thread>

#include "base/ParseNumber.hpp"
#include "core/multiplayer/LevelCheck.hpp"

namespace Gushmere::Server {
namespace {

double ProcessorSeconds() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

// Returns the folder for rejected levels, or an empty text if the folder already contains more levels than anybody
// would inspect.
std::string FindFolderForRejected(const Settings& settings) {
    namespace fs = std::filesystem;
    constexpr std::ptrdiff_t MostFiles = 1000;
    const fs::path folder = settings.RejectedLevels;
    if (folder.empty() || !fs::exists(folder)) return folder;
    return std::distance(fs::directory_iterator(folder), {}) < MostFiles ? folder.string() : "";
}

}  // namespace

void RunWithLowPriority(const std::function<void()>& work) {
    constexpr int Niceness = 10;
    std::exception_ptr failure;
    std::thread([&] {
        // Despite its name, PRIO_PROCESS affects only the current thread on Linux.
        setpriority(PRIO_PROCESS, static_cast<id_t>(gettid()), Niceness);
        try {
            work();
        } catch (...) {
            failure = std::current_exception();
        }
    }).join();
    if (failure) std::rethrow_exception(failure);
}

bool IsAdministrator(const Settings& settings, const User& user) {
    return user.Administrator ||
           std::ranges::find(settings.Administrators, user.FriendCode) != settings.Administrators.end();
}

std::string Call::Text(std::string_view name) const {
    const auto given = std::ranges::find(Parameters, name, &Multiplayer::Parameters::value_type::first);
    return given == Parameters.end() ? "" : given->second;
}

int32_t Call::Number(std::string_view name) const {
    const auto number = Base::ParseNumber<int32_t>(Text(name));
    if (!number) throw Refusal("bad_request");
    return *number;
}

int32_t Call::Number(std::string_view name, int32_t otherwise) const {
    return Text(name).empty() ? otherwise : Number(name);
}

std::string Call::AddressOf(const std::string& owner) const { return owner.empty() ? Request.Site : owner; }

std::string Call::NameOf(int32_t user) {
    if (user < 0) return "";
    if (const auto known = names.find(user); known != names.end()) return known->second;
    const auto found = Db.Find<Gushmere::Server::User>("WHERE ID = ?", user);
    return names[user] = found ? found->Name : "";
}

void Call::Limit(Limits::Use use, int64_t amount) {
    if (!Server.Limits.TryUse(use, GetClientOwner(), Now, amount)) throw Refusal(429);
}

void Call::CheckLogin(const std::string& name, const std::function<bool()>& isRight) {
    Owner who = GetClientOwner();
    // The key contains only a part of the name's hash, so that an attacker can't fill the memory with invented names.
    who.Player = who.Household + " " + HashSecret(name).substr(0, 4);
    if (!Server.Limits.HasRemainingLimit(Limits::Use::WrongLogins, who, Now)) throw Refusal(429);
    if (isRight()) return;
    Server.Limits.TryUse(Limits::Use::WrongLogins, who, Now);
    throw Refusal(401);
}

void Call::RunOutsideTransaction(const std::function<void()>& work) {
    Db.RunBetweenTransactions([&] { RunWithLowPriority(work); });
    const auto user = Db.Find<Gushmere::Server::User>("WHERE ID = ?", User.ID);
    // The account was deleted in the meantime.
    if (!user || user->Mark != User.Mark || user->IsLeaving) throw Refusal(401);
}

void Call::Run(Multiplayer::LevelCheck& check) {
    RunOutsideTransaction([&] {
        const double end = ProcessorSeconds() + Server.Settings.LevelSeconds;
        check.Run(FindFolderForRejected(Server.Settings), [end] { return ProcessorSeconds() > end; });
    });
}

}  // namespace Gushmere::Server
