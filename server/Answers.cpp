#include "server/Answers.hpp"

#include <charconv>

namespace Gushmere::Server {
namespace {

constexpr int Places = 32;  // number of answers stored per player; older ones are overwritten
// Longer answers aren't stored. They contain levels or saves, which clients can simply request again.
constexpr size_t LongestAnswer = 4096;

// Returns the slot in which the answer is stored. Clients number their requests consecutively, so an answer isn't
// overwritten for a while. Different devices start with different numbers.
int32_t FindPlace(const std::string& number) {
    uint32_t count = 0;
    const size_t last = number.find_last_not_of("0123456789") + 1;
    std::from_chars(number.data() + last, number.data() + number.size(), count);
    for (const char letter : number.substr(0, last)) count += static_cast<uint8_t>(letter);
    return static_cast<int32_t>(count % Places);
}

// Returns the key under which the answer to a request is stored. The key includes the method and the address, so a
// request to another endpoint with the same number doesn't get this answer.
std::string GetKey(const Request& request) {
    return HashSecret(request.Number + " " + request.Method + " " + request.Target);
}

bool RequireNumber(const Call& call) {
    constexpr size_t LongestNumber = 100;
    const size_t length = call.Request.Number.size();
    if (call.User.ID != 0 && (length == 0 || length > LongestNumber)) throw Refusal("bad_request");
    return call.User.ID != 0;
}

}  // namespace

std::optional<std::string> FindStoredAnswer(Call& call) {
    if (!RequireNumber(call)) return std::nullopt;
    const int32_t place = FindPlace(call.Request.Number);
    if (call.Db.IsPostgres() && call.Db.MayChange()) {
        call.Db.Number("SELECT 1 FROM (SELECT pg_advisory_xact_lock(CAST(? AS INTEGER), CAST(? AS INTEGER))) AS alone",
                       call.User.ID, place);
    }
    const auto given = call.Db.Find<GivenAnswer>("WHERE UserID = ? AND Place = ? AND Number = ?", call.User.ID, place,
                                                 GetKey(call.Request));
    return given ? std::optional(given->Text) : std::nullopt;
}

void StoreAnswer(Call& call, const std::string& text) {
    if (!RequireNumber(call) || !call.Db.HasChanged() || text.size() > LongestAnswer) return;
    call.Db.Do(
        "INSERT INTO answers (UserID, Place, Number, Text) VALUES (?, ?, ?, ?) ON CONFLICT (UserID, Place) DO UPDATE "
        "SET Number = excluded.Number, Text = excluded.Text",
        call.User.ID, FindPlace(call.Request.Number), GetKey(call.Request), text);
}

}  // namespace Gushmere::Server
