#pragma once
#include <string>
#include <string_view>

#include "base/Binary.hpp"

namespace Base {

std::string Sha256(std::string_view text);                      // returns 64 hexadecimal digits
std::string Hmac(std::string_view key, std::string_view text);  // returns the HMAC-SHA-256 as 64 hexadecimal digits
bool AreEqual(std::string_view a, std::string_view b);          // compares secrets in constant time

// An Ed25519 key pair. Its signatures can be checked by anybody who knows the public key.
//
//   const SigningKey key(Hmac(secret, "a purpose"));
//   Send(key.Public, key.Sign(question));           // the receiver calls IsSignedBy(key, question, signature)
class SigningKey {
public:
    explicit SigningKey(std::string_view seed);  // the same seed gives the same key pair
    std::string Sign(std::string_view text) const;
    std::string Public;  // the public key, encoded as Base64

    // The key and a self-signed certificate for it, both as PEM, for a TLS server. Clients recognise the server by its
    // public key (see GetPin), so the certificate needs no authority behind it.
    struct TlsIdentity {
        std::string Key, Certificate;
    };
    TlsIdentity MakeTlsIdentity() const;

private:
    Bytes secret;
};
bool IsSignedBy(std::string_view publicKey, std::string_view text, std::string_view signature);
// Returns the pin by which a TLS client recognises this key, "sha256//" and a hash. Empty if the text isn't a public
// key.
std::string GetPin(std::string_view publicKey);

}  // namespace Base
