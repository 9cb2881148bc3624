#pragma once
#include "client/foundation/running/Singleton.hpp"

namespace Gushmere::Client {

// Tells whether the game was started with --developer. Without it, developer tools aren't created and their files are
// ignored.
class DeveloperMode : public Singleton<DeveloperMode> {
public:
    bool IsOn = false;
};

}  // namespace Gushmere::Client
