#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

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
    std::optional<std::string> Mark{};  // of the account; tokens of before accounts had one lack it
    DateTime Written{};
};

class Tokens {
public:
    explicit Tokens(const std::string& folder);  // keeps its key there, for all processes, readable by the owner only
    std::string Write(const Session& session, const std::string& userName, DateTime now) const;
    std::optional<Session> Read(std::string_view token, DateTime now) const;  // none: forged, foreign or too old
    std::string Sign(std::string_view text) const;                            // says nothing to who hasn't the key

private:
    std::string key;
};

}  // namespace Gushmere::Server
