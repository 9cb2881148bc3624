#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

#include "base/Keys.hpp"
#include "core/level/DateTime.hpp"

namespace Gushmere::Server {

// Returns the SHA-256 hash in hexadecimal form. Only for secrets that are long and random.
std::string HashSecret(std::string_view secret);
std::string DrawSecret();  // returns a new secret that is too long to be guessed
uint64_t RandomNumber();   // from a cryptographically secure source
// Returns a random ID for a new user, game and so on. Players' saves are identified by these IDs. Consecutive IDs would
// be the same on different servers, so that saves could be confused.
int32_t RandomID();
using Base::AreEqual;

// The user who is logged in. Each request contains this data as a JSON web token, signed with HS256, the only accepted
// method.
struct Session {
    int32_t UserID = 0;
    bool Administrator = false;
    DateTime Until;
    std::string Mark{};  // Must equal Mark in the account, so that a token can't open a later account with the same ID.
};

// Returns the server's master secret, from which all its other keys are derived. The secret is in the file server.key
// in the server's folder. The file is created if it doesn't exist, and only its owner can read it.
std::string ReadServerKey(const std::string& folder);
inline Base::SigningKey MakeServerKey(const std::string& secret) {
    return Base::SigningKey(Base::Hmac(secret, "server"));
}
// Replaces the server's key with the given one. The file of the old key is kept under another name.
void RestoreServerKey(const std::string& folder, const std::string& secret);

class Tokens {
public:
    explicit Tokens(std::string key) : key(std::move(key)) {}
    std::string Write(const Session& session, const std::string& userName, DateTime now) const;
    // Returns the session, or nothing if the token is forged, expired or from another server.
    std::optional<Session> Read(std::string_view token, DateTime now) const;
    std::string Sign(std::string_view text) const;  // a hash that can't be computed without the key

private:
    std::string key;
};

}  // namespace Gushmere::Server
