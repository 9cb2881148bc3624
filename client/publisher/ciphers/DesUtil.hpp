#pragma once
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

struct evp_cipher_st;

namespace Gushmere::Client {

// A symmetric cipher with its key. It fills the last block by PKCS#7 and throws where that doesn't fit.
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

// Texts as the publisher's servers exchange them: DES or AES with 256 bits, written as hexadecimal digits. A key is cut
// or filled with zeros to its size; without a vector each block stands alone. Failures are the caller's.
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
