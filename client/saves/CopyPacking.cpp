/*
 * Turns the saves into the bytes that are sent to a server, and back. Packing writes, compresses
 * and then signs; unpacking goes the other way and checks the signature before it decompresses or
 * parses anything. With an empty key the signature is skipped, so both directions need the same
 * key.
 */
#include "client/saves/CopyPacking.hpp"

#include <stdexcept>

#include "base/Keys.hpp"

namespace Gushmere::Client {

// Must be the length of the text that Base::Hmac returns, because UnpackCopy cuts exactly this
// many bytes off the end.
constexpr size_t SignatureBytes = 64;

static std::string_view TextOf(std::span<const uint8_t> bytes) {
    return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}

Base::Bytes PackCopy(const CloudSaveData& saves, std::string_view key) {
    const Base::Bytes bytes = BytesOf(saves);
    if (bytes.size() > Base::MaxUnpackedBytes) throw std::length_error("The saves are too large for a copy.");
    Base::Bytes packed = Base::GzipCompress(bytes);
    if (key.empty()) return packed;
    const std::string seal = Base::Hmac(key, TextOf(packed));
    packed.insert(packed.end(), seal.begin(), seal.end());
    return packed;
}

std::optional<CloudSaveData> UnpackCopy(std::string_view copy, std::string_view key) {
    try {
        Base::Bytes packed = Base::FromBase64(copy);
        if (!key.empty()) {
            if (packed.size() < SignatureBytes) return std::nullopt;
            const std::span all(packed);
            // Copied out before the resize below cuts these bytes off.
            const std::string signature(TextOf(all.last(SignatureBytes)));
            packed.resize(packed.size() - SignatureBytes);
            if (!Base::AreEqual(signature, Base::Hmac(key, TextOf(packed)))) return std::nullopt;
        }
        // Bytes without gzip's two-byte mark are parsed as they are.
        const bool isPacked = packed.size() > 2 && packed[0] == 0x1F && packed[1] == 0x8B;
        if (isPacked) packed = Base::GzipDecompress(packed);
        Base::BinaryReader reader(packed);
        CloudSaveData saves = ReadSave<CloudSaveData>(reader);
        if (!reader.AtEnd()) throw Base::BinaryError("Did not reach end of stream after reading cloudsave.");
        return saves;
    } catch (const Base::NewerVersionError&) {
        throw;
    } catch (const Base::BinaryError&) {
        return std::nullopt;
    }
}

}  // namespace Gushmere::Client
