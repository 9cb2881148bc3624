#pragma once
#include "server/Call.hpp"

namespace Gushmere::Server {

// Increments the user's statistic with the given label: see UserStatLabels.
inline void CountForUser(Call& call, int32_t user, const char* label) {
    call.Db.Do(
        "INSERT INTO userstats (UserID, Label, Value) VALUES (?, ?, 1) "
        "ON CONFLICT (UserID, Label) DO UPDATE SET Value = userstats.Value + 1",
        user, label);
}

}  // namespace Gushmere::Server
