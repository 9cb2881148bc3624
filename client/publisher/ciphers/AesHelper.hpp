#pragma once
#include <string>

namespace Gushmere::Client {

// Encrypts data between the game and the publisher's login server with AES-128, encoded as Base64. Both sides know the
// key, which is a build setting.
class AesHelper {
public:
    static std::string KEY, IV;  // 16 characters each; empty if the build has none
    static bool IsReady() { return KEY.size() == 16 && IV.size() == 16; }

    // Returns the encrypted text. If an error occurs, logs it and returns an empty text.
    static std::string Encrypt(const std::string& plainText);
    static std::string Decrypt(const std::string& cipherText);
};

}  // namespace Gushmere::Client
