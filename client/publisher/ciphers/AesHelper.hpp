#pragma once
#include <string>

namespace Gushmere::Client {

// Seals what passes between the game and the publisher's login server: AES with 128 bits, written as Base64. Both share
// the key, which only the build's settings know.
class AesHelper {
public:
    static std::string KEY, IV;  // 16 characters each; empty: this build has none
    static bool IsReady() { return KEY.size() == 16 && IV.size() == 16; }

    // Empty, and logged, if it fails.
    static std::string Encrypt(const std::string& plainText);
    static std::string Decrypt(const std::string& cipherText);
};

}  // namespace Gushmere::Client
