#include <fmt/format.h>

#include <algorithm>
#include <charconv>

#include "base/Keys.hpp"
#include "core/multiplayer/UserNames.hpp"
#include "server/BannedWords.hpp"
#include "server/Names.hpp"
#include "server/endpoints/Endpoints.hpp"
#include "server/games/Holdings.hpp"

// Who somebody is, and what he is called.
namespace Gushmere::Server {
namespace {

// No two of them look alike.
constexpr std::string_view CodeLetters = "ABCDEFGHJKLMNPQRSTUVWXYZ23456789";
constexpr size_t CodeLength = 8;

std::string MakeFriendCode() {
    std::string code;
    for (uint64_t random = RandomNumber(); code.size() < CodeLength; random /= CodeLetters.size()) {
        code += CodeLetters[random % CodeLetters.size()];
    }
    return code;
}

std::optional<User> FindAccount(Call& call, const std::string& publisherID) {
    return call.Db.Find<User>("WHERE PublisherID = ?", publisherID);
}

// False: somebody has this one. Everybody sees a publisher's number, and anybody may say that it is his: so the
// account's own is this server's alone.
bool CreateAccount(Call& call, const std::string& publisherID, const std::string& tokenHash) {
    if (FindAccount(call, publisherID)) return false;
    ExpectRoomForNewcomer(call);
    User user;
    user.PublisherID = publisherID;
    user.TokenHash = tokenHash;
    user.Created = user.Seen = call.Now.Ticks;
    user.Home = GetHome(call);
    user.Mark = std::to_string(RandomNumber());
    do {
        user.ID = RandomID();
        user.FriendCode = MakeFriendCode();
        user.NameKey = " " + user.FriendCode;  // which no name begins with
        if (call.Db.Insert(user)) return true;
    } while (!FindAccount(call, publisherID));  // else somebody was faster
    return false;
}

bool CreateAccountOfPublisher(Call& call, const std::string& publisherID, const std::string& token) {
    if (publisherID.empty() || token.empty()) throw Refusal("bad_request");
    return CreateAccount(call, publisherID, HashSecret(token));
}

Models::HalvaneAuthUserResponse OpenSession(Call& call, const User& user, bool isNew = false) {
    NoteVisit(call, user.ID);
    const Session session{user.ID, IsAdministrator(call.Server.Settings, user),
                          call.InHours(24.0 * call.Server.Settings.TokenDays), user.Mark};
    return {call.Server.Tokens.Write(session, user.Name, call.Now),
            user.Name,
            user.ID,
            user.Blocked,
            user.FriendCode,
            isNew};
}

// ---- By key. A question is a moment, until which it may be answered, and this server's seal on it.

constexpr double QuestionSeconds = 600;
constexpr size_t MostProofs = 100;

Identity GetIdentity(Call& call) { return call.Db.Find<Identity>("WHERE ID = 1").value(); }

std::string WriteQuestion(const Identity& own, DateTime until) {
    const std::string moment = std::to_string(until.Ticks);
    return moment + "." + Base::Hmac(own.Secret, moment);
}

bool IsOpenQuestion(const Identity& own, const std::string& question, DateTime now) {
    int64_t ticks = 0;
    std::from_chars(question.data(), question.data() + question.size(), ticks);
    return now < DateTime{ticks} && AreEqual(question, WriteQuestion(own, {ticks}));
}

std::optional<User> FindByKey(Call& call, const std::string& key) {
    const auto known = call.Db.Find<UserKey>("WHERE PublicKey = ?", key);
    return known ? call.Db.Find<User>("WHERE ID = ?", known->UserID) : std::nullopt;
}

// One that an older game made: by its number, which says nothing, and a secret, which only he knows and the servers
// that he gave it to. One of those could have made the account, and wait for him: so it must be the secret for this
// address, except for accounts of before these had marks, which may have moved since.
std::optional<User> FindFormerAccount(Call& call, const Models::KeyLogin& login, const std::string& text) {
    const auto user = FindAccount(call, login.UserId);
    if (!user || user->TokenHash.empty()) return std::nullopt;
    if (!user->Mark.empty() && !AreEqual(user->TokenHash, login.TokenHash)) return std::nullopt;
    const std::string proof = Base::Hmac(user->TokenHash, text + " " + login.Key);
    const bool isHis = std::ranges::any_of(login.Proofs, [&](const auto& given) { return AreEqual(given, proof); });
    return isHis ? user : std::nullopt;
}

bool HasChosenName(const User& user) { return user.Name.find_first_not_of("0123456789") != std::string::npos; }

void CheckName(Call& call, const std::string& name) {
    if (std::string fault = Multiplayer::FindNameFault(name); !fault.empty()) throw Refusal(std::move(fault));
    if (MixesScripts(name)) throw Refusal("username_mixes_scripts");
    if (HasBannedWord(name, call.Server.Settings.BannedWords)) throw Refusal("username_contains_banned_word");
    const auto owner = call.Db.Find<User>("WHERE NameKey = ?", NameKey(name));
    if (owner && owner->ID != call.User.ID) throw Refusal("already_in_use");
}

// Two may ask for the same at the same time.
void TakeName(Call& call, const std::string& name) {
    const int64_t taken = call.Db.Do(
        "UPDATE users SET Name = ?, NameKey = ? WHERE ID = ? AND NOT EXISTS (SELECT 1 FROM users AS u "
        "WHERE u.NameKey = ? AND u.ID <> ?)",
        name, NameKey(name), call.User.ID, NameKey(name), call.User.ID);
    if (taken == 0) throw Refusal("already_in_use");
}

double DaysUntilNameChange(const Call& call) {
    if (call.User.NameChanged == 0) return 0;
    constexpr double TicksPerDay = 24.0 * 3600 * DateTime::TicksPerSecond;
    const double since = static_cast<double>(call.Now.Ticks - call.User.NameChanged) / TicksPerDay;
    return std::max(0.0, call.Server.Settings.NameChangeDays - since);
}

User FindPublicUser(Call& call) {
    const auto user = call.Db.Find<User>("WHERE ID = ? AND IsLeaving = 0", call.Number("id"));
    if (!user) throw Refusal(404);
    return *user;
}

}  // namespace

// ---- Logging in

Models::RequestHalvaneUser RequestHalvaneUser(Call& call, const Models::PostHalvaneUser& login) {
    return {CreateAccountOfPublisher(call, login.UserId, login.Token)};
}

Models::HalvaneAuthUserResponse AuthHalvaneUser(Call& call, const Models::HalvaneAuthUserRequest& login) {
    CreateAccountOfPublisher(call, login.UserId, login.Token);
    const User user = FindAccount(call, login.UserId).value();
    call.ExpectLogin(login.UserId, [&] { return AreEqual(user.TokenHash, HashSecret(login.Token)); });
    return OpenSession(call, user);
}

Models::LoginQuestion GetLoginQuestion(Call& call) {
    const Identity own = GetIdentity(call);
    return {own.Name, WriteQuestion(own, call.In(QuestionSeconds))};
}

// The key says whose account it is. A number that another key has gives no way in: its player gets a new account.
Models::HalvaneAuthUserResponse LogInWithKey(Call& call, const Models::KeyLogin& login) {
    if (login.Proofs.size() > MostProofs) throw Refusal("bad_request");
    const Identity own = GetIdentity(call);
    const std::string text = Models::LoginQuestion{own.Name, login.Question}.Text();
    call.ExpectLogin(login.Key, [&] {
        return IsOpenQuestion(own, login.Question, call.Now) && Base::IsSignedBy(login.Key, text, login.Signature);
    });
    if (const auto known = FindByKey(call, login.Key)) return OpenSession(call, *known);
    auto user = FindFormerAccount(call, login, text);
    const bool isNew = !user;
    if (!user) {
        std::string name = login.UserId;
        const bool hasNumber = !name.empty() && !login.TokenHash.empty() && CreateAccount(call, name, login.TokenHash);
        if (!hasNumber) CreateAccount(call, name = DrawSecret(), "");
        user = FindAccount(call, name);
    }
    if (!call.Db.Insert(UserKey{login.Key, user.value().ID})) user = FindByKey(call, login.Key);  // asked twice at once
    return OpenSession(call, user.value(), isNew);
}

void ValidateCurrentSession(Call&) {}  // whoever comes this far is logged in

// ---- Names

// Else the start screen would ask for a number as name, and a chosen one would be gone.
bool GetAllowedUsername(Call&) { return true; }

void RequestNumericUsername(Call& call) {
    if (!call.User.Name.empty()) throw Refusal("already_has_username");
    constexpr uint64_t Numbers = 100'000'000;
    std::string number;
    do number = fmt::format("{:08}", RandomNumber() % Numbers);
    while (call.Db.Find<User>("WHERE NameKey = ?", number));
    TakeName(call, number);
}

// The first choice is free, that after a number, too.
Models::RequestHalvaneUser RequestHalvaneUsername(Call& call, const Models::RequestUsernameRequest& wish) {
    if (HasChosenName(call.User) && call.User.Name != wish.Username) throw Refusal("already_has_username");
    CheckName(call, wish.Username);
    TakeName(call, wish.Username);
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
    TakeName(call, wish.Username);
    if (!HasChosenName(call.User)) return;
    call.Db.Do("UPDATE users SET NameChanged = ? WHERE ID = ?", call.Now.Ticks, call.User.ID);
}

bool GetTimerAllowsUsernameChange(Call& call) { return DaysUntilNameChange(call) == 0; }
double GetUsernameChangeTimeRemaining(Call& call) { return DaysUntilNameChange(call); }

// ---- What everybody may know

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

// Nobody is punished here for leaving.
Models::GetAmountOfGamesLeft GetAmountOfGamesLeft(Call&) { return {}; }

// An answer may get lost: so it is given until the player has seen it. Games that don't speak of that ask once.
Models::AFKNotice GetAFKNotice(Call& call) {
    const bool isToStay = call.Number("seen", 1) == 0;
    const char* question = "SELECT COUNT(*) FROM lostseats WHERE UserID = ?";
    if (isToStay) return {call.Db.Number(question, call.User.ID) > 0};
    return {call.Db.Do("DELETE FROM lostseats WHERE UserID = ?", call.User.ID) > 0};
}

}  // namespace Gushmere::Server
