#pragma once
#include <exception>

#include "client/foundation/popups/GlobalPopup.hpp"

namespace Gushmere::Client {

// Reports a lost connection, with a single popup for any number of failed requests.
class NoConnectionPopup {
public:
    static GlobalPopup& Display(const char* textKey = "startup_no_connection");
    // Shows the popup if the request got no answer at all. Returns null for other errors, which the caller has to
    // handle.
    static GlobalPopup* ShowIfNetworkError(const std::exception& error, const char* textKey = "startup_no_connection");

private:
    inline static Engine::Handle<GlobalPopup> openPopup;
};

}  // namespace Gushmere::Client
