#pragma once
#include <string>
#include <string_view>

#include "base/Binary.hpp"

namespace Base {

std::string Sha256(std::string_view text);                      // 64 hexadecimal digits
std::string Hmac(std::string_view key, std::string_view text);  // the same of both: only who has the key can tell it
bool AreEqual(std::string_view a, std::string_view b);          // takes as long whether they are or not

// A pair of keys (Ed25519): who knows only the public one can tell that somebody has the other.
//
//   const SigningKey key(Hmac(secret, "a purpose"));
//   Send(key.Public, key.Sign(question));           // there: IsSignedBy(key, question, signature)
class SigningKey {
public:
    explicit SigningKey(std::string_view seed);  // the same seed gives the same pair
    std::string Sign(std::string_view text) const;
    std::string Public;  // as Base64, like signatures

    // For a server that speaks TLS: both as PEM. The certificate is signed by the key itself, and as good as it: who
    // knows the key doesn't ask for more.
    struct TlsIdentity {
        std::string Key, Certificate;
    };
    TlsIdentity MakeTlsIdentity() const;

private:
    Bytes secret;
};
bool IsSignedBy(std::string_view publicKey, std::string_view text, std::string_view signature);
// By which a TLS connection tells that the other end has the key: "sha256//" and a hash. Empty: it is no key.
std::string GetPin(std::string_view publicKey);

}  // namespace Base
