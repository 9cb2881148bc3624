#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

#include "base/Keys.hpp"
#include "core/level/DateTime.hpp"

namespace Gushmere::Server {

// Hexadecimal SHA-256, for secrets that are long and random already.
std::string HashSecret(std::string_view secret);
std::string DrawSecret();  // long enough for all times
uint64_t RandomNumber();   // nobody can foretell it
// Of a user, a game and so on. Counted from 1, ids would be the same on every server, and players keep saves by id.
int32_t RandomID();
using Base::AreEqual;

// Who is logged in, as he shows it with each request: a JSON web token, HS256 and nothing else.
struct Session {
    int32_t UserID = 0;
    bool Administrator = false;
    DateTime Until;
    std::string Mark{};  // of the account
};

// All that a server knows itself and its players by comes from one secret. This reads it from server.key in its folder,
// readable by the owner only, and makes one at the first start.
std::string ReadServerKey(const std::string& folder);
inline Base::SigningKey MakeServerKey(const std::string& secret) {
    return Base::SigningKey(Base::Hmac(secret, "server"));
}
// In place of the one that is there, which is set aside.
void PutBackServerKey(const std::string& folder, const std::string& secret);

class Tokens {
public:
    explicit Tokens(std::string key) : key(std::move(key)) {}
    std::string Write(const Session& session, const std::string& userName, DateTime now) const;
    std::optional<Session> Read(std::string_view token, DateTime now) const;  // none: forged, foreign or too old
    std::string Sign(std::string_view text) const;                            // says nothing to who hasn't the key

private:
    std::string key;
};

}  // namespace Gushmere::Server
