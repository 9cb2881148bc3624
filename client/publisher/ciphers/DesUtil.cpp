#include "client/publisher/ciphers/DesUtil.hpp"

#include <fmt/format.h>
#include <openssl/evp.h>

#include <charconv>
#include <memory>
#include <stdexcept>

namespace Gushmere::Client {

static std::vector<uint8_t> MakeBlock(const std::string& text, size_t size) {
    std::vector<uint8_t> block(text.begin(), text.end());
    block.resize(size);
    return block;
}

static std::string WriteDigits(const std::vector<uint8_t>& bytes) {
    std::string digits;
    for (const uint8_t byte : bytes) digits += fmt::format("{:02x}", byte);
    return digits;
}

static std::vector<uint8_t> ReadDigits(const std::string& digits) {
    std::vector<uint8_t> bytes(digits.size() / 2);
    for (size_t i = 0; i < bytes.size(); ++i) {
        const char* pair = digits.data() + 2 * i;
        if (std::from_chars(pair, pair + 2, bytes[i], 16).ptr != pair + 2)
            throw std::invalid_argument("The text contains characters that aren't hexadecimal digits.");
    }
    return bytes;
}

static std::string Encrypt(const CryptoServiceProvider& cipher, const std::string& value) {
    return value.empty() ? value : WriteDigits(cipher.Encrypt(value));
}
static std::string Decrypt(const CryptoServiceProvider& cipher, const std::string& value) {
    return value.empty() ? value : cipher.Decrypt(ReadDigits(value));
}

// ---- The cipher

CryptoServiceProvider::CryptoServiceProvider(const evp_cipher_st* cipher, std::vector<uint8_t> key,
                                             std::vector<uint8_t> vector)
    : cipher(cipher), key(std::move(key)), vector(std::move(vector)) {
    const auto fits = [](const std::vector<uint8_t>& bytes, int size) { return bytes.size() == size_t(size); };
    if (!fits(this->key, EVP_CIPHER_get_key_length(cipher)) || !fits(this->vector, EVP_CIPHER_get_iv_length(cipher)))
        throw std::invalid_argument("The key has the wrong length.");
}

std::vector<uint8_t> CryptoServiceProvider::Encrypt(std::string_view text) const {
    return Run({reinterpret_cast<const uint8_t*>(text.data()), text.size()}, true);
}

std::string CryptoServiceProvider::Decrypt(std::span<const uint8_t> bytes) const {
    const std::vector<uint8_t> plain = Run(bytes, false);
    return {plain.begin(), plain.end()};
}

std::vector<uint8_t> CryptoServiceProvider::Run(std::span<const uint8_t> bytes, bool encrypts) const {
    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> context(EVP_CIPHER_CTX_new(),
                                                                                  &EVP_CIPHER_CTX_free);
    const auto check = [](int isDone) {
        if (!isDone) throw std::runtime_error("The text can't be decrypted with this key.");
    };
    std::vector<uint8_t> result(bytes.size() + EVP_MAX_BLOCK_LENGTH);
    int size = 0, last = 0;
    check(EVP_CipherInit_ex(context.get(), cipher, nullptr, key.data(), vector.empty() ? nullptr : vector.data(),
                            encrypts));
    check(EVP_CipherUpdate(context.get(), result.data(), &size, bytes.data(), static_cast<int>(bytes.size())));
    check(EVP_CipherFinal_ex(context.get(), result.data() + size, &last));
    result.resize(static_cast<size_t>(size + last));
    return result;
}

// ---- Encryption and decryption

// OpenSSL doesn't offer single DES any more. Triple DES with three equal keys gives the same result.
CryptoServiceProvider DesUtil::CreateCryptoServiceProvider(Text secretKey, Text iv) {
    const std::vector<uint8_t> once = MakeBlock(secretKey, 8);
    std::vector<uint8_t> key;
    for (int i = 0; i < 3; ++i) key.insert(key.end(), once.begin(), once.end());
    if (iv.empty()) return {EVP_des_ede3_ecb(), key, {}};
    return {EVP_des_ede3_cbc(), key, MakeBlock(iv, 8)};
}

CryptoServiceProvider DesUtil::CreateAesCryptoServiceProvider(Text secretKey, Text iv) {
    if (iv.empty()) return {EVP_aes_256_ecb(), MakeBlock(secretKey, 32), {}};
    return {EVP_aes_256_cbc(), MakeBlock(secretKey, 32), MakeBlock(iv, 16)};
}

std::string DesUtil::DesEncrypt(Text value, Text secretKey, Text iv) {
    return Encrypt(CreateCryptoServiceProvider(secretKey, iv), value);
}
std::string DesUtil::DesDecrypt(Text value, Text secretKey, Text iv) {
    return Decrypt(CreateCryptoServiceProvider(secretKey, iv), value);
}
std::string DesUtil::AesEncrypt(Text value, Text secretKey, Text iv) {
    return Encrypt(CreateAesCryptoServiceProvider(secretKey, iv), value);
}
std::string DesUtil::AesDecrypt(Text value, Text secretKey, Text iv) {
    return Decrypt(CreateAesCryptoServiceProvider(secretKey, iv), value);
}

}  // namespace Gushmere::Client
