#include "base/Keys.hpp"

#include <fmt/format.h>
#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/hmac.h>

#include <array>
#include <memory>
#include <stdexcept>

#include "base/Binary.hpp"

namespace Base {
namespace {

constexpr size_t SeedBytes = 32, SignatureBytes = 64;

using Key = std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)>;
using Work = std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)>;

const uint8_t* BytesOf(std::string_view text) { return reinterpret_cast<const uint8_t*>(text.data()); }

std::string ToDigits(std::span<const uint8_t> bytes) {
    std::string text;
    for (const uint8_t byte : bytes) text += fmt::format("{:02x}", byte);
    return text;
}

Key ReadSecret(const Bytes& secret) {
    return {EVP_PKEY_new_raw_private_key(EVP_PKEY_ED25519, nullptr, secret.data(), secret.size()), EVP_PKEY_free};
}

void Check(bool isDone) {
    if (!isDone) throw std::runtime_error("A key can't be used.");
}

Bytes Digest(std::string_view text) {
    Bytes hash(SeedBytes);
    Check(EVP_Digest(text.data(), text.size(), hash.data(), nullptr, EVP_sha256(), nullptr) == 1);
    return hash;
}

}  // namespace

std::string Sha256(std::string_view text) { return ToDigits(Digest(text)); }

std::string Hmac(std::string_view key, std::string_view text) {
    std::array<uint8_t, EVP_MAX_MD_SIZE> hash{};
    unsigned size = 0;
    Check(HMAC(EVP_sha256(), key.data(), static_cast<int>(key.size()), BytesOf(text), text.size(), hash.data(), &size));
    return ToDigits(std::span(hash).first(size));
}

bool AreEqual(std::string_view a, std::string_view b) {
    return a.size() == b.size() && CRYPTO_memcmp(a.data(), b.data(), a.size()) == 0;
}

SigningKey::SigningKey(std::string_view seed) : secret(Digest(seed)) {
    const Key key = ReadSecret(secret);
    std::array<uint8_t, SeedBytes> bytes{};
    size_t size = bytes.size();
    Check(key && EVP_PKEY_get_raw_public_key(key.get(), bytes.data(), &size) == 1);
    Public = ToBase64(bytes);
}

std::string SigningKey::Sign(std::string_view text) const {
    const Key key = ReadSecret(secret);
    const Work work(EVP_MD_CTX_new(), EVP_MD_CTX_free);
    std::array<uint8_t, SignatureBytes> signature{};
    size_t size = signature.size();
    Check(EVP_DigestSignInit(work.get(), nullptr, nullptr, nullptr, key.get()) == 1 &&
          EVP_DigestSign(work.get(), signature.data(), &size, BytesOf(text), text.size()) == 1);
    return ToBase64(signature);
}

bool IsSignedBy(std::string_view publicKey, std::string_view text, std::string_view signature) {
    Bytes bytes, proof;
    try {
        bytes = FromBase64(publicKey);
        proof = FromBase64(signature);
    } catch (const BinaryError&) {
        return false;
    }
    if (bytes.size() != SeedBytes || proof.size() != SignatureBytes) return false;
    const Key key(EVP_PKEY_new_raw_public_key(EVP_PKEY_ED25519, nullptr, bytes.data(), bytes.size()), EVP_PKEY_free);
    const Work work(EVP_MD_CTX_new(), EVP_MD_CTX_free);
    return key && EVP_DigestVerifyInit(work.get(), nullptr, nullptr, nullptr, key.get()) == 1 &&
           EVP_DigestVerify(work.get(), proof.data(), proof.size(), BytesOf(text), text.size()) == 1;
}

}  // namespace Base
