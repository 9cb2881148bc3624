/*
 * Creates and stores the server's master secret, draws random numbers, and signs and reads session
 * tokens. ReadServerKey creates a missing key but then reads the file in every case, so processes
 * that start simultaneously end up with the same key. Tokens::Write joins header, claims and
 * signature with dots, and Tokens::Read checks them in the reverse spirit: the signature comes
 * first, and only then are the claims parsed.
 */
#include "server/Secrets.hpp"

#include <fcntl.h>
#include <fmt/format.h>
#include <openssl/evp.h>
#include <openssl/hmac.h>
#include <openssl/rand.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <cerrno>
#include <filesystem>
#include <iterator>
#include <nlohmann/json.hpp>
#include <stdexcept>

#include "base/Binary.hpp"
#include "base/Chance.hpp"
#include "base/Files.hpp"
#include "base/Keys.hpp"

namespace Gushmere::Server {
namespace {

// Read compares a token's first part with the encoded form of exactly this text, so even a
// different order of the fields makes a token invalid.
constexpr std::string_view TokenHeader = R"({"alg":"HS256","typ":"JWT"})";
constexpr size_t KeyBytes = 32;

std::span<const uint8_t> BytesOf(std::string_view text) {
    return {reinterpret_cast<const uint8_t*>(text.data()), text.size()};
}

// Tokens use the URL alphabet of Base64 without padding: "+" becomes "-", "/" becomes "_", and the
// "=" at the end are dropped.
std::string ToUrlBase64(std::string_view text) {
    std::string coded = Base::ToBase64(BytesOf(text));
    coded.erase(coded.find_last_not_of('=') + 1);
    for (char& letter : coded) letter = letter == '+' ? '-' : letter == '/' ? '_' : letter;
    return coded;
}

std::string FromUrlBase64(std::string_view text) {
    std::string coded(text);
    for (char& letter : coded) letter = letter == '-' ? '+' : letter == '_' ? '/' : letter;
    // Restores the padding to a multiple of four: 43 letters get one "=", and 44 get none because
    // of the outer remainder.
    coded.append((4 - coded.size() % 4) % 4, '=');
    const Base::Bytes bytes = Base::FromBase64(coded);
    return {bytes.begin(), bytes.end()};
}

void FillRandomly(std::span<uint8_t> bytes) {
    // Any result other than 1 means that the bytes may not be random, so no secret may be made
    // from them.
    if (RAND_bytes(bytes.data(), static_cast<int>(bytes.size())) != 1) throw std::runtime_error("no random numbers");
}

// Writes the key to a temporary file and links it, so that no process can read an incomplete key, and an existing key
// isn't replaced.
void WriteKey(const std::filesystem::path& path, const std::string& text) {
    // The process ID keeps servers that start simultaneously from sharing a temporary file. It
    // lies in the same folder because hard links can't cross file systems.
    const std::string aside = fmt::format("{}.{}", path.string(), getpid());
    const int file = open(aside.c_str(), O_CREAT | O_EXCL | O_WRONLY | O_CLOEXEC, S_IRUSR | S_IWUSR);
    // The order matters: only a completely written text is flushed to disk, and only a flushed
    // file is linked below.
    const bool isWritten = file >= 0 && write(file, text.data(), text.size()) == std::ssize(text) && !fsync(file);
    if (file >= 0) close(file);
    // If the link can't be created, another process has already written a key, which is fine.
    if (isWritten && link(aside.c_str(), path.c_str()) != 0) errno = 0;
    // This removes just the temporary name. If the link was created, the key remains under its
    // final name.
    unlink(aside.c_str());
}

std::filesystem::path KeyFile(const std::string& folder) { return std::filesystem::path(folder) / "server.key"; }

}  // namespace

// WriteKey doesn't report failures. They show up here, when the file is read back and checked.
std::string ReadServerKey(const std::string& folder) {
    const std::filesystem::path path = KeyFile(folder);
    if (!std::filesystem::exists(path)) WriteKey(path, DrawSecret());
    std::string key;
    try {
        key = Base::ReadText(path);
        key.erase(key.find_last_not_of(" \r\n") + 1);
        // Decoding only serves to check the length. Callers get the Base64 text itself, so that
        // text is the secret, not the 32 bytes.
        if (Base::FromBase64(key).size() == KeyBytes) return key;
    } catch (const std::exception&) {  // the error below covers this case
    }
    throw std::runtime_error(
        "There is no valid key in " + path.string() +
        ". Restore the original file, for example from a backup: players' games recognise the server by it.");
}

void RestoreServerKey(const std::string& folder, const std::string& secret) {
    const std::filesystem::path path = KeyFile(folder);
    if (std::filesystem::exists(path)) {
        if (Base::ReadText(path) == secret) return;
        // The old file must be moved away first, since WriteKey never replaces an existing key.
        Base::SetAside(path);
    }
    WriteKey(path, secret);
}

std::string HashSecret(std::string_view secret) { return Base::Sha256(secret); }

std::string DrawSecret() {
    std::array<uint8_t, KeyBytes> bytes{};
    FillRandomly(bytes);
    return Base::ToBase64(bytes);
}

uint64_t RandomNumber() { return Base::RandomBits(); }

// The shift leaves 31 of 64 bits, so the number fits in an int32_t and can't be negative. A 0
// becomes 1, so IDs are always positive.
int32_t RandomID() { return std::max(1, static_cast<int32_t>(RandomNumber() >> 33)); }

std::string Tokens::Sign(std::string_view text) const {
    std::array<uint8_t, EVP_MAX_MD_SIZE> hash{};
    unsigned size = 0;
    const auto bytes = BytesOf(text);
    // HMAC stores the real length in size: SHA-256 fills 32 bytes of the larger array, which
    // become 43 letters.
    HMAC(EVP_sha256(), key.data(), static_cast<int>(key.size()), bytes.data(), bytes.size(), hash.data(), &size);
    return ToUrlBase64({reinterpret_cast<const char*>(hash.data()), size});
}

std::string Tokens::Write(const Session& session, const std::string& userName, DateTime now) const {
    const nlohmann::json claims{{"sub", std::to_string(session.UserID)},
                                {"mark", session.Mark},
                                {"unique_name", userName},
                                {"role", session.Administrator ? "admin" : "user"},
                                {"iat", now.UnixSeconds()},
                                {"nbf", now.UnixSeconds()},
                                {"exp", session.Until.UnixSeconds()}};
    // The signature covers the encoded header, the dot and the encoded claims. Read must sign
    // exactly the same piece of text.
    const std::string text = ToUrlBase64(TokenHeader) + "." + ToUrlBase64(claims.dump());
    return text + "." + Sign(text);
}

std::optional<Session> Tokens::Read(std::string_view token, DateTime now) const {
    const size_t first = token.find('.'), second = token.rfind('.');
    // The positions are equal if there is only one dot or none (both are npos then), so such a
    // text is rejected before it is cut up.
    if (first == second || token.substr(0, first) != ToUrlBase64(TokenHeader)) return std::nullopt;
    if (!AreEqual(token.substr(second + 1), Sign(token.substr(0, second)))) return std::nullopt;
    try {
        // In "h.c.s" the dots are at 1 and 3, so this takes 1 letter from position 2: "c".
        const auto claims = nlohmann::json::parse(FromUrlBase64(token.substr(first + 1, second - first - 1)));
        Session session{std::stoi(claims.at("sub").get<std::string>()), claims.at("role") == "admin",
                        DateTime::FromUnixSeconds(claims.at("exp").get<int64_t>()),
                        claims.at("mark").get<std::string>()};
        // A token is no longer valid in the very second in which it expires. Comparing Mark with
        // the account is left to the caller.
        return session.Until > now ? std::optional(std::move(session)) : std::nullopt;
    } catch (const std::exception&) {  // the signature is valid, but the text doesn't describe a session
        return std::nullopt;
    }
}

}  // namespace Gushmere::Server
