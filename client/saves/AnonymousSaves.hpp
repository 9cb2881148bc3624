#pragma once
#include "client/foundation/running/Singleton.hpp"
#include "engine/storage/Preferences.hpp"

namespace Gushmere::Client {

// What was played before the first login lies under the number 0, until whoever logs in first has it.
struct AnonymousSaves {
    static bool AreTaken() { return GetRunningApp().Preferences.Has(Taker); }
    static void NoteTaker(int userID) { GetRunningApp().Preferences.SetInt(Taker, userID); }

private:
    static constexpr const char* Taker = "anonymous_saves_taken";
};

}  // namespace Gushmere::Client
