#include "client/saves/CopyPacking.hpp"

#include <stdexcept>

#include "base/Keys.hpp"

namespace Gushmere::Client {

namespace {

constexpr size_t SignatureBytes = 64;
// The maximum size in bytes of a copy of the saves that isn't signed with the player's key, and may therefore be
// forged. Its archived saves become part of all later copies, so they must not be large.
constexpr size_t MaxUnsignedBytes = 1 << 20;

std::string_view TextOf(std::span<const uint8_t> bytes) {
    return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}

bool IsSealed(std::span<const uint8_t> packed, std::string_view key) {
    if (packed.size() < SignatureBytes) return false;
    const auto seal = packed.last(SignatureBytes);
    return Base::AreEqual(TextOf(seal), Base::Hmac(key, TextOf(packed.first(packed.size() - SignatureBytes))));
}

}  // namespace

Base::Bytes PackCopy(const CloudSaveData& saves, std::string_view key) {
    Base::BinaryWriter writer;
    Write(writer, saves);
    if (writer.Data().size() > Base::MaxUnpackedBytes) throw std::length_error("The saves are too large for a copy.");
    Base::Bytes packed = Base::GzipCompress(writer.Data());
    if (key.empty()) return packed;
    const std::string seal = Base::Hmac(key, TextOf(packed));
    packed.insert(packed.end(), seal.begin(), seal.end());
    return packed;
}

static CloudSaveData ReadWhole(std::span<const uint8_t> bytes) {
    Base::BinaryReader reader(bytes);
    CloudSaveData saves = ReadCloudSaveData(reader);
    if (!reader.AtEnd()) throw Base::BinaryError("Did not reach end of stream after reading cloudsave.");
    return saves;
}

UnpackedCopy UnpackCopy(std::span<const uint8_t> packed, std::string_view key) {
    const bool isPacked = packed.size() > 2 && packed[0] == 0x1F && packed[1] == 0x8B,
               isAuthentic = key.empty() || IsSealed(packed, key);
    const size_t most = isAuthentic ? Base::MaxUnpackedBytes : MaxUnsignedBytes;
    if (!isPacked && packed.size() > most) throw Base::BinaryError("The copy is too large.");
    return {isPacked ? ReadWhole(Base::GzipDecompress(packed, most)) : ReadWhole(packed), isAuthentic};
}

}  // namespace Gushmere::Client
