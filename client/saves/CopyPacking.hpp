#pragma once
#include <span>
#include <string_view>

#include "base/Binary.hpp"
#include "client/saves/SaveRecords.hpp"

namespace Gushmere::Client {

// A copy as it goes to the server, with a seal by the player's own key behind it: who holds the copy can't change it.
// Without a key it has no seal, and each copy counts as the player's. One that isn't packed is read as well. Throws
// Base::BinaryError on what is none.
Base::Bytes PackCopy(const CloudSaveData& saves, std::string_view key = {});
struct UnpackedCopy {
    CloudSaveData Saves;
    bool IsPlayers = false;  // nobody else has changed it
};
UnpackedCopy UnpackCopy(std::span<const uint8_t> packed, std::string_view key = {});

}  // namespace Gushmere::Client
