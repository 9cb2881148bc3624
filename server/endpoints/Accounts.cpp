#include <fmt/format.h>

#include <algorithm>
#include <charconv>

#include "base/Keys.hpp"
#include "core/multiplayer/Sites.hpp"
#include "core/multiplayer/UserNames.hpp"
#include "server/BannedWords.hpp"
#include "server/Names.hpp"
#include "server/endpoints/Endpoints.hpp"
#include "server/games/StorageLimits.hpp"

// Accounts, logins and user names.
namespace Gushmere::Server {
namespace {

// Letters for friend codes, without characters that look alike.
constexpr std::string_view CodeLetters = "ABCDEFGHJKLMNPQRSTUVWXYZ23456789";
constexpr size_t CodeLength = 8;

std::string MakeFriendCode() {
    std::string code;
    for (uint64_t random = RandomNumber(); code.size() < CodeLength; random /= CodeLetters.size()) {
        code += CodeLetters[random % CodeLetters.size()];
    }
    return code;
}

// Returns the account name for a key. The prefix keeps both kinds of accounts apart: a publisher's user number is
// public, so anybody could otherwise use it as a key.
std::string GetKeyAccountName(const std::string& key) { return "key " + key; }
std::string GetPublisherAccountName(const std::string& userId) { return "publisher " + userId; }

std::optional<User> FindAccount(Call& call, const std::string& account) {
    return call.Db.Find<User>("WHERE Account = ?", account);
}

// Returns false if the account exists already.
bool CreateAccount(Call& call, const std::string& account, const std::string& tokenHash = "") {
    if (FindAccount(call, account)) return false;
    User user = MakeNewUser(call);
    user.Account = account;
    user.TokenHash = tokenHash;
    user.Mark = std::to_string(RandomNumber());
    do {
        user.ID = RandomID();
        user.FriendCode = MakeFriendCode();
        user.NameKey = user.NameLook = " " + user.FriendCode;  // a placeholder; no real name begins with a space
        if (call.Db.Insert(user)) return true;
    } while (!FindAccount(call, account));  // stops if another request has just created the account
    return false;
}

bool CreatePublisherAccount(Call& call, const std::string& userId, const std::string& token) {
    if (userId.empty() || token.empty()) throw Refusal("bad_request");
    return CreateAccount(call, GetPublisherAccountName(userId), HashSecret(token));
}

Models::HalvaneAuthUserResponse OpenSession(Call& call, const User& user, bool isNew = false) {
    RecordVisit(call, user);
    const Session session{user.ID, IsAdministrator(call.Server.Settings, user),
                          call.InHours(24.0 * call.Server.Settings.TokenDays), user.Mark};
    return {call.Server.Tokens.Write(session, user.Name, call.Now),
            user.Name,
            user.ID,
            user.Blocked,
            user.FriendCode,
            isNew};
}

// ---- Login by key. The question contains the time until which it can be answered, signed by this server.

constexpr double QuestionSeconds = 600;
std::string MakeLoginQuestion(Call& call, DateTime until) {
    const std::string moment = std::to_string(until.Ticks);
    return moment + "." + call.Server.Tokens.Sign(moment);
}

bool IsOpenQuestion(Call& call, const std::string& question) {
    int64_t ticks = 0;
    std::from_chars(question.data(), question.data() + question.size(), ticks);
    return call.Now < DateTime{ticks} && AreEqual(question, MakeLoginQuestion(call, {ticks}));
}

bool HasChosenName(const User& user) { return user.Name.find_first_not_of("0123456789") != std::string::npos; }

const std::string HasSimilarName = "(NameKey = ? OR NameLook = ?) AND ID <> ?";
std::optional<User> FindLookalikeName(Call& call, const std::string& name) {
    return call.Db.Find<User>("WHERE " + HasSimilarName, NameKey(name), NameLook(name), call.User.ID);
}

void CheckName(Call& call, const std::string& name) {
    if (std::string fault = Multiplayer::FindNameFault(name); !fault.empty()) throw Refusal(std::move(fault));
    if (MixesScripts(name)) throw Refusal("username_mixes_scripts");
    if (HasBannedWord(name, call.Server.Settings.BannedWords)) throw Refusal("username_contains_banned_word");
    if (const auto other = FindLookalikeName(call, name))
        throw Refusal(other->NameKey == NameKey(name) ? "already_in_use" : "username_looks_taken");
}

// Checks and sets the name in a single statement, because two users may request the same name at the same time.
void ClaimName(Call& call, const std::string& name) {
    const std::string key = NameKey(name), look = NameLook(name);
    const int64_t taken = call.Db.Do(
        "UPDATE users SET Name = ?, NameKey = ?, NameLook = ? WHERE ID = ? AND NOT EXISTS "
        "(SELECT 1 FROM users WHERE " +
            HasSimilarName + ")",
        name, key, look, call.User.ID, key, look, call.User.ID);
    if (taken == 0) throw Refusal("already_in_use");
}

double DaysUntilNameChange(const Call& call) {
    if (call.User.NameChanged == 0) return 0;
    constexpr double TicksPerDay = 24.0 * 3600 * DateTime::TicksPerSecond;
    const double since = static_cast<double>(call.Now.Ticks - call.User.NameChanged) / TicksPerDay;
    return std::max(0.0, call.Server.Settings.NameChangeDays - since);
}

User FindPublicUser(Call& call) {
    return Require(call.Db.Find<User>("WHERE ID = ? AND IsLeaving = 0", call.Number("id")));
}

}  // namespace

// ---- Logging in

Models::RequestHalvaneUser RequestHalvaneUser(Call& call, const Models::PostHalvaneUser& login) {
    return {CreatePublisherAccount(call, login.UserId, login.Token)};
}

Models::HalvaneAuthUserResponse AuthHalvaneUser(Call& call, const Models::HalvaneAuthUserRequest& login) {
    CreatePublisherAccount(call, login.UserId, login.Token);
    const User user = FindAccount(call, GetPublisherAccountName(login.UserId)).value();
    call.CheckLogin(login.UserId, [&] { return AreEqual(user.TokenHash, HashSecret(login.Token)); });
    return OpenSession(call, user);
}

Models::LoginQuestion GetLoginQuestion(Call& call) {
    const std::string question = MakeLoginQuestion(call, call.In(QuestionSeconds));
    const Base::SigningKey& own = call.Server.Key;
    return {own.Public, question, own.Sign(Multiplayer::MakeLoginText(call.Request.Login, question))};
}

Models::HalvaneAuthUserResponse LogInWithKey(Call& call, const Models::KeyLogin& login) {
    const std::string text = Multiplayer::MakeLoginText(call.Request.Login, login.Question);
    call.CheckLogin(login.Key, [&] {
        return IsOpenQuestion(call, login.Question) && Base::IsSignedBy(login.Key, text, login.Signature);
    });
    const std::string account = GetKeyAccountName(login.Key);
    const bool isNew = CreateAccount(call, account);
    return OpenSession(call, FindAccount(call, account).value(), isNew);
}

void ValidateCurrentSession(Call&) {}  // the login has already been checked

// ---- Names

// Returns true for every user. Otherwise, the start screen would offer the user's number as a name and discard a chosen
// name.
bool GetAllowedUsername(Call&) { return true; }

void RequestNumericUsername(Call& call) {
    if (HasChosenName(call.User)) throw Refusal("already_has_username");
    if (!call.User.Name.empty()) return;  // the request was repeated; the account already has a name
    constexpr uint64_t Numbers = 100'000'000;
    std::string number;
    do number = fmt::format("{:08}", RandomNumber() % Numbers);
    while (FindLookalikeName(call, number));
    ClaimName(call, number);
}

// Sets the player's name. Players can replace their automatically assigned name once without waiting.
Models::RequestHalvaneUser RequestHalvaneUsername(Call& call, const Models::RequestUsernameRequest& wish) {
    if (HasChosenName(call.User) && call.User.Name != wish.Username) throw Refusal("already_has_username");
    CheckName(call, wish.Username);
    ClaimName(call, wish.Username);
    return {true};
}

bool UsernameValid(Call& call) {
    CheckName(call, call.Text("Username"));
    return true;
}

void PostUsernameChange(Call& call, const Models::RequestUsernameRequest& wish) {
    if (call.User.Name == wish.Username) return;
    CheckName(call, wish.Username);
    if (DaysUntilNameChange(call) > 0) throw Refusal("username_changed_lately");
    ClaimName(call, wish.Username);
    if (!HasChosenName(call.User)) return;
    call.Db.Do("UPDATE users SET NameChanged = ? WHERE ID = ?", call.Now.Ticks, call.User.ID);
}

bool GetTimerAllowsUsernameChange(Call& call) { return DaysUntilNameChange(call) == 0; }
double GetUsernameChangeTimeRemaining(Call& call) { return DaysUntilNameChange(call); }

// ---- Public information

Models::FindUser FindUser(Call& call) {
    const User user = FindPublicUser(call);
    return {0, user.FriendCode, user.Name, user.Blocked};
}

Models::FindUserID FindUserID(Call& call) {
    const auto user = call.Db.Find<User>("WHERE NameKey = ?", NameKey(call.Text("displayname")));
    if (!user) throw Refusal("user_with_name_not_found");
    return {0, user->ID};
}

Models::GetUserStats GetUserStats(Call& call) {
    const User user = FindPublicUser(call);
    Models::GetUserStats stats{user.ID, user.Name, {}};
    for (const UserStat& stat : call.Db.List<UserStat>("WHERE UserID = ? ORDER BY Label", user.ID)) {
        stats.Stats.push_back({stat.Label, static_cast<double>(stat.Value)});
    }
    return stats;
}

// This server has no penalties for leaving games.
Models::GetAmountOfGamesLeft GetAmountOfGamesLeft(Call&) { return {}; }

// Returns whether an AI has taken over a seat because the user was absent. Current clients ask again until the player
// has confirmed the message, because an answer can get lost. Older clients ask only once and never confirm.
Models::AFKNotice GetAFKNotice(Call& call) {
    const bool isToStay = call.Number("seen", 1) == 0;
    const char* question = "SELECT COUNT(*) FROM lostseats WHERE UserID = ?";
    if (isToStay) return {call.Db.Number(question, call.User.ID) > 0};
    return {call.Db.Do("DELETE FROM lostseats WHERE UserID = ?", call.User.ID) > 0};
}

}  // namespace Gushmere::Server
