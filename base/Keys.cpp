#include "base/Keys.hpp"

#include <fmt/ranges.h>
#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/hmac.h>
#include <openssl/pem.h>
#include <openssl/x509.h>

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

std::string ToHex(std::span<const uint8_t> bytes) { return fmt::format("{:02x}", fmt::join(bytes, "")); }

Key MakePrivateKey(const Bytes& secret) {
    return {EVP_PKEY_new_raw_private_key(EVP_PKEY_ED25519, nullptr, secret.data(), secret.size()), EVP_PKEY_free};
}

void Check(bool isDone) {
    if (!isDone) throw std::runtime_error("The key can't be used.");
}

using Text = std::unique_ptr<BIO, decltype(&BIO_free)>;
std::string Read(const Text& text) {
    char* start = nullptr;
    const auto size = BIO_get_mem_data(text.get(), &start);
    return {start, static_cast<size_t>(size)};
}

Key MakePublicKey(std::string_view text) {
    Bytes bytes;
    try {
        bytes = FromBase64(text);
    } catch (const BinaryError&) {
        return {nullptr, EVP_PKEY_free};
    }
    if (bytes.size() != SeedBytes) return {nullptr, EVP_PKEY_free};
    return {EVP_PKEY_new_raw_public_key(EVP_PKEY_ED25519, nullptr, bytes.data(), bytes.size()), EVP_PKEY_free};
}

Bytes Digest(std::string_view text) {
    Bytes hash(SeedBytes);
    Check(EVP_Digest(text.data(), text.size(), hash.data(), nullptr, EVP_sha256(), nullptr) == 1);
    return hash;
}

}  // namespace

std::string Sha256(std::string_view text) { return ToHex(Digest(text)); }

std::string Hmac(std::string_view key, std::string_view text) {
    std::array<uint8_t, EVP_MAX_MD_SIZE> hash{};
    unsigned size = 0;
    Check(HMAC(EVP_sha256(), key.data(), static_cast<int>(key.size()), BytesOf(text), text.size(), hash.data(), &size));
    return ToHex(std::span(hash).first(size));
}

bool AreEqual(std::string_view a, std::string_view b) {
    return a.size() == b.size() && CRYPTO_memcmp(a.data(), b.data(), a.size()) == 0;
}

SigningKey::SigningKey(std::string_view seed) : secret(Digest(seed)) {
    const Key key = MakePrivateKey(secret);
    std::array<uint8_t, SeedBytes> bytes{};
    size_t size = bytes.size();
    Check(key && EVP_PKEY_get_raw_public_key(key.get(), bytes.data(), &size) == 1);
    Public = ToBase64(bytes);
}

std::string SigningKey::Sign(std::string_view text) const {
    const Key key = MakePrivateKey(secret);
    const Work work(EVP_MD_CTX_new(), EVP_MD_CTX_free);
    std::array<uint8_t, SignatureBytes> signature{};
    size_t size = signature.size();
    Check(EVP_DigestSignInit(work.get(), nullptr, nullptr, nullptr, key.get()) == 1 &&
          EVP_DigestSign(work.get(), signature.data(), &size, BytesOf(text), text.size()) == 1);
    return ToBase64(signature);
}

SigningKey::TlsIdentity SigningKey::MakeTlsIdentity() const {
    // The certificate's validity, long enough for clients with a wrong clock.
    constexpr long Century = 100L * 365 * 24 * 3600;
    const Key key = MakePrivateKey(secret);
    const std::unique_ptr<X509, decltype(&X509_free)> certificate(X509_new(), X509_free);
    X509* const all = certificate.get();
    X509_NAME* const name = X509_get_subject_name(all);
    const auto* own = reinterpret_cast<const unsigned char*>("Gushmere");
    const Text keyText(BIO_new(BIO_s_mem()), BIO_free), text(BIO_new(BIO_s_mem()), BIO_free);
    Check(key && X509_set_version(all, 2) == 1 && ASN1_INTEGER_set(X509_get_serialNumber(all), 1) == 1 &&
          X509_time_adj_ex(X509_getm_notBefore(all), 0, -Century / 10, nullptr) &&
          X509_time_adj_ex(X509_getm_notAfter(all), 0, Century, nullptr) &&
          X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, own, -1, -1, 0) == 1 &&
          X509_set_issuer_name(all, name) == 1 && X509_set_pubkey(all, key.get()) == 1 &&
          X509_sign(all, key.get(), nullptr) > 0);
    Check(PEM_write_bio_PKCS8PrivateKey(keyText.get(), key.get(), nullptr, nullptr, 0, nullptr, nullptr) == 1 &&
          PEM_write_bio_X509(text.get(), all) == 1);
    return {Read(keyText), Read(text)};
}

bool IsSignedBy(std::string_view publicKey, std::string_view text, std::string_view signature) {
    Bytes proof;
    try {
        proof = FromBase64(signature);
    } catch (const BinaryError&) {
        return false;
    }
    const Key key = MakePublicKey(publicKey);
    const Work work(EVP_MD_CTX_new(), EVP_MD_CTX_free);
    return key && proof.size() == SignatureBytes &&
           EVP_DigestVerifyInit(work.get(), nullptr, nullptr, nullptr, key.get()) == 1 &&
           EVP_DigestVerify(work.get(), proof.data(), proof.size(), BytesOf(text), text.size()) == 1;
}

std::string GetPin(std::string_view publicKey) {
    const Key key = MakePublicKey(publicKey);
    unsigned char* coded = nullptr;
    const int size = key ? i2d_PUBKEY(key.get(), &coded) : 0;
    if (size <= 0) return "";
    const Bytes hash = Digest({reinterpret_cast<const char*>(coded), static_cast<size_t>(size)});
    OPENSSL_free(coded);
    return "sha256//" + ToBase64(hash);
}

}  // namespace Base
