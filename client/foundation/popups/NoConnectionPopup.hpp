#pragma once
#include <exception>

#include "client/foundation/popups/GlobalPopup.hpp"

namespace Gushmere::Client {

// Tells that the server can't be reached: once, however many requests fail.
class NoConnectionPopup {
public:
    static GlobalPopup& Display(const char* textKey = "startup_no_connection");
    // For a request that got no answer at all. Null for all other failures, which the caller handles itself.
    static GlobalPopup* ShowIfNetworkError(const std::exception& error);

private:
    inline static Engine::Handle<GlobalPopup> openPopup;
};

}  // namespace Gushmere::Client
