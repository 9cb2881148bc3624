#include "client/publisher/ciphers/AesHelper.hpp"

#include <openssl/evp.h>

#include "base/Binary.hpp"
#include "base/Log.hpp"
#include "client/publisher/ciphers/DesUtil.hpp"

namespace Gushmere::Client {

constexpr Base::Log CipherLog("AesHelper");

static CryptoServiceProvider MakeCipher() {
    const std::string &key = AesHelper::KEY, &vector = AesHelper::IV;
    return {EVP_aes_128_cbc(), {key.begin(), key.end()}, {vector.begin(), vector.end()}};
}

std::string AesHelper::KEY = GUSHMERE_PUBLISHER_KEY;
std::string AesHelper::IV = GUSHMERE_PUBLISHER_IV;

std::string AesHelper::Encrypt(const std::string& plainText) {
    try {
        return Base::ToBase64(MakeCipher().Encrypt(plainText));
    } catch (const std::exception& error) {
        CipherLog.Error("AES加密失败: {}", error.what());
        return {};
    }
}

std::string AesHelper::Decrypt(const std::string& cipherText) {
    try {
        return MakeCipher().Decrypt(Base::FromBase64(cipherText));
    } catch (const std::exception& error) {
        CipherLog.Error("AES解密失败: {}", error.what());
        return {};
    }
}

}  // namespace Gushmere::Client
