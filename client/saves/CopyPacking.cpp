#include "client/saves/CopyPacking.hpp"

#include <stdexcept>

namespace Gushmere::Client {

Base::Bytes PackCopy(const CloudSaveData& saves) {
    Base::BinaryWriter writer;
    Write(writer, saves);
    if (writer.Data().size() > Base::MaxUnpackedBytes) throw std::length_error("The saves are too large for a copy.");
    return Base::GzipCompress(writer.Data());
}

static CloudSaveData ReadWhole(std::span<const uint8_t> bytes) {
    Base::BinaryReader reader(bytes);
    CloudSaveData saves = ReadCloudSaveData(reader);
    if (!reader.AtEnd()) throw Base::BinaryError("Did not reach end of stream after reading cloudsave.");
    return saves;
}

CloudSaveData UnpackCopy(std::span<const uint8_t> packed) {
    const bool isPacked = packed.size() > 2 && packed[0] == 0x1F && packed[1] == 0x8B;
    return isPacked ? ReadWhole(Base::GzipDecompress(packed)) : ReadWhole(packed);
}

}  // namespace Gushmere::Client
