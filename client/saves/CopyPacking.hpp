#pragma once
#include <optional>
#include <string_view>

#include "base/Binary.hpp"
#include "client/saves/SaveRecords.hpp"

namespace Gushmere::Client {

// Packs a copy of the saves for the server and signs it with the player's key, which no server knows. Players of a
// publisher's accounts have no key and trust their server.
Base::Bytes PackCopy(const CloudSaveData& saves, std::string_view key = {});
// Reads a copy that the server has sent as Base64. Returns nothing if its signature isn't the player's, or if it is
// damaged. Throws Base::NewerVersionError if a newer version of the game has written it.
std::optional<CloudSaveData> UnpackCopy(std::string_view copy, std::string_view key = {});

}  // namespace Gushmere::Client
