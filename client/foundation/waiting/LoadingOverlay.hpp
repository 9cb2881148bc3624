#pragma once
#include "engine/scene/Scene.hpp"

namespace Gushmere::Client {

// Covers the current scene until the node is destroyed:
//
//   Engine::Handle<Engine::Node> overlay = LoadingOverlay::Display();
//   server.Login().Finally(this, [overlay] { if (overlay) overlay->Destroy(); });
class LoadingOverlay {
public:
    static Engine::Node& Display(float timeoutSeconds = 0);  // 0: until its caller destroys it
};

}  // namespace Gushmere::Client
