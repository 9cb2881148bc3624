#pragma once
#include "client/foundation/running/Singleton.hpp"

namespace Gushmere::Client {

// Whether the game was started with --developer. Without it nobody's tools exist, and no file of theirs is read.
class DeveloperMode : public Singleton<DeveloperMode> {
public:
    bool IsOn = false;
};

}  // namespace Gushmere::Client
