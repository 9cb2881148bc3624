#pragma once
#include <span>
#include <string_view>

#include "base/Binary.hpp"
#include "client/saves/SaveRecords.hpp"

namespace Gushmere::Client {

// Packs a copy for the server and signs it with the player's key, so that the server can't change it unnoticed. Without
// a key there is no signature, and every copy is trusted. Unpacking also accepts uncompressed copies, and throws
// Base::BinaryError for invalid data.
Base::Bytes PackCopy(const CloudSaveData& saves, std::string_view key = {});
struct UnpackedCopy {
    CloudSaveData Saves;
    bool IsAuthentic = false;  // whether the signature proves that nobody else has changed the copy
};
UnpackedCopy UnpackCopy(std::span<const uint8_t> packed, std::string_view key = {});

}  // namespace Gushmere::Client
