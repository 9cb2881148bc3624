#pragma once
#include <span>

#include "base/Binary.hpp"
#include "client/saves/SaveRecords.hpp"

namespace Gushmere::Client {

// A copy as it goes to the server. Older ones may have come unpacked. Throws Base::BinaryError on what isn't one.
Base::Bytes PackCopy(const CloudSaveData& saves);
CloudSaveData UnpackCopy(std::span<const uint8_t> packed);

}  // namespace Gushmere::Client
