#include "core/multiplayer/UserNames.hpp"
#include "server/Names.hpp"
#include "server/endpoints/Endpoints.hpp"
#include "server/games/Clearing.hpp"

// Friends and friend requests. If two users send each other a request, they become friends.
namespace Gushmere::Server {
namespace {

constexpr int MostFound = 20;
constexpr int MostFriendRequests = 200;  // friend requests per user; the oldest ones are deleted

bool AreFriends(Call& call, int32_t other) {
    return call.Db.Find<Friendship>("WHERE UserID = ? AND FriendID = ?", call.User.ID, other).has_value();
}

// Deletes a friend request. Returns false if there was none.
bool DeleteFriendRequest(Call& call, int32_t from, int32_t to) {
    return call.Db.Do("DELETE FROM friendwishes WHERE FromID = ? AND ToID = ?", from, to) > 0;
}

void MakeFriends(Call& call, int32_t other) {
    call.Db.Insert(Friendship{call.User.ID, other});
    call.Db.Insert(Friendship{other, call.User.ID});
}

void AskForFriendship(Call& call, const std::optional<User>& other, const char* unknownKey) {
    call.Limit(Limits::Use::Invitations);
    if (!other) throw Refusal(unknownKey);
    if (other->ID == call.User.ID) throw Refusal("friend_yourself");
    // Locks both users, so that two simultaneous requests to each other are recognised as mutual.
    LockPlayers(call, {call.User.ID, other->ID});
    if (!IsHere(call, other->ID)) throw Refusal(unknownKey);
    if (AreFriends(call, other->ID)) return;
    if (DeleteFriendRequest(call, other->ID, call.User.ID)) {
        DeleteFriendRequest(call, call.User.ID, other->ID);
        return MakeFriends(call, other->ID);
    }
    call.Db.Insert(FriendRequestRow{call.User.ID, other->ID, call.Now.Ticks});
    call.Db.Do(
        "DELETE FROM friendwishes WHERE FromID = ? AND ToID NOT IN (SELECT ToID FROM friendwishes WHERE FromID = ? "
        "ORDER BY Created DESC LIMIT ?)",
        call.User.ID, call.User.ID, MostFriendRequests);
}

std::string ReadCode(const Call& call) {
    std::string code = call.Text("code");
    for (char& letter : code) letter = letter >= 'a' && letter <= 'z' ? static_cast<char>(letter - 'a' + 'A') : letter;
    return code;
}

std::vector<Models::FriendRequest> ListFriendRequests(Call& call, const char* own, int32_t FriendRequestRow::*other) {
    std::vector<Models::FriendRequest> requests;
    for (const auto& wish :
         call.Db.List<FriendRequestRow>(std::string("WHERE ") + own + " = ? ORDER BY Created", call.User.ID)) {
        const auto user = call.Db.Find<User>("WHERE ID = ?", wish.*other);
        if (user) requests.push_back({user->Name, user->ID, wish.Created, user->FriendCode});
    }
    return requests;
}

}  // namespace

std::vector<Models::Friend> GetFriends(Call& call) {
    std::vector<Models::Friend> friends;
    for (const User& user : call.Db.List<User>(
             "JOIN friendships ON friendships.FriendID = users.ID WHERE friendships.UserID = ? ORDER BY NameKey",
             call.User.ID)) {
        friends.push_back({user.Name, user.ID, 0, user.FriendCode});
    }
    return friends;
}

std::vector<Models::FriendRequest> GetOpenIncommingRequests(Call& call) {
    return ListFriendRequests(call, "ToID", &FriendRequestRow::FromID);
}
std::vector<Models::FriendRequest> GetOpenOutgoingRequests(Call& call) {
    return ListFriendRequests(call, "FromID", &FriendRequestRow::ToID);
}

// Accepts a user's name or ID. A number is always taken as an ID, though assigned names are numbers, too.
void MakeFriendRequest(Call& call) {
    const std::string text = call.Text("friend");
    const bool isID = text.find_first_not_of("0123456789") == std::string::npos;
    AskForFriendship(call,
                     isID ? call.Db.Find<User>("WHERE ID = ? AND IsLeaving = 0", call.Number("friend"))
                          : call.Db.Find<User>("WHERE NameKey = ?", NameKey(text)),
                     "user_with_name_not_found");
}

void MakeFriendCodeFriendRequest(Call& call) {
    call.Limit(Limits::Use::FriendCodes);
    AskForFriendship(call, call.Db.Find<User>("WHERE FriendCode = ?", ReadCode(call)), "user_with_code_not_found");
}

std::optional<Models::SearchFriendResults::SearchMatch> GetFriendCodeSearchResult(Call& call) {
    call.Limit(Limits::Use::FriendCodes);
    const User user = Require(call.Db.Find<User>("WHERE FriendCode = ?", ReadCode(call)));
    return Models::SearchFriendResults::SearchMatch{user.Name, user.ID, user.FriendCode};
}

Models::SearchFriendResults GetFriendSearchResults(Call& call) {
    call.Limit(Limits::Use::Searches);
    constexpr size_t LongestPart = 16 * Multiplayer::LongestUserName;  // in bytes; SQLite refuses very long patterns
    const std::string part = NameKey(call.Text("name"));
    if (part.size() > LongestPart) return {};
    std::string pattern = "%";
    for (const char letter : part) {
        if (letter == '%' || letter == '_' || letter == '!') pattern += '!';
        pattern += letter;
    }
    pattern += '%';
    const std::string fits = "WHERE Name <> '' AND ID <> ? AND NameKey LIKE ? ESCAPE '!'";
    Models::SearchFriendResults results;
    for (const User& user :
         call.Db.List<User>(fits + " ORDER BY NameKey LIMIT " + std::to_string(MostFound), call.User.ID, pattern)) {
        results.Matches.push_back({user.Name, user.ID, user.FriendCode});
    }
    results.TotalMatches =
        static_cast<int32_t>(call.Db.Number("SELECT COUNT(*) FROM users " + fits, call.User.ID, pattern));
    return results;
}

void AcceptFriendRequest(Call& call) {
    const int32_t other = call.Number("friend");
    LockPlayers(call, {call.User.ID, other});
    if (AreFriends(call, other)) return;
    if (!DeleteFriendRequest(call, other, call.User.ID)) throw Refusal("friend_request_gone");
    DeleteFriendRequest(call, call.User.ID, other);
    MakeFriends(call, other);
}

void DenyFriendRequest(Call& call) { DeleteFriendRequest(call, call.Number("friend"), call.User.ID); }
void CancelRequest(Call& call) { DeleteFriendRequest(call, call.User.ID, call.Number("friend")); }

void RemoveFriend(Call& call) {
    const int32_t other = call.Number("friend");
    call.Db.Do("DELETE FROM friendships WHERE (UserID = ? AND FriendID = ?) OR (UserID = ? AND FriendID = ?)",
               call.User.ID, other, other, call.User.ID);
}

}  // namespace Gushmere::Server
