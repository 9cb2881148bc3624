#pragma once
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

struct evp_cipher_st;

namespace Gushmere::Client {

// A symmetric cipher with its key. Uses PKCS#7 padding and throws if the padding is invalid.
class CryptoServiceProvider {
public:
    CryptoServiceProvider(const evp_cipher_st* cipher, std::vector<uint8_t> key, std::vector<uint8_t> vector);
    std::vector<uint8_t> Encrypt(std::string_view text) const;
    std::string Decrypt(std::span<const uint8_t> bytes) const;

private:
    std::vector<uint8_t> Run(std::span<const uint8_t> bytes, bool encrypts) const;

    const evp_cipher_st* cipher;
    std::vector<uint8_t> key, vector;
};

// Encrypts texts in the formats of the publisher's servers: DES or AES-256, written as hexadecimal digits. Keys are
// truncated or padded with zeros. Without an initialisation vector, each block is encrypted independently. Errors are
// passed on to the caller. For other editions.
class DesUtil {
public:
    using Text = const std::string&;
    static std::string DesEncrypt(Text value, Text secretKey, Text iv);
    static std::string DesDecrypt(Text value, Text secretKey, Text iv);
    static std::string AesEncrypt(Text value, Text secretKey, Text iv);
    static std::string AesDecrypt(Text value, Text secretKey, Text iv);

    static CryptoServiceProvider CreateCryptoServiceProvider(Text secretKey, Text iv);
    static CryptoServiceProvider CreateAesCryptoServiceProvider(Text secretKey, Text iv);
};

using EncryptUtil = DesUtil;

}  // namespace Gushmere::Client
