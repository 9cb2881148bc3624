#pragma once
#include <span>

#include "base/Binary.hpp"
#include "client/saves/SaveRecords.hpp"

namespace Gushmere::Client {

// A copy as it goes to the server. One that isn't packed is read as well. Throws Base::BinaryError on what is none.
Base::Bytes PackCopy(const CloudSaveData& saves);
CloudSaveData UnpackCopy(std::span<const uint8_t> packed);

}  // namespace Gushmere::Client
