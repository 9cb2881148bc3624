#include "core/multiplayer/MatchMessages.hpp"

#include "core/level/BinaryRecords.hpp"

namespace Gushmere::Multiplayer::Models {

DateTime ActiveCampaign::timeStamp() const { return MySQLTimeStampToDateTime(TimeStamp.Bytes); }

}  // namespace Gushmere::Multiplayer::Models
