#pragma once
#include <string>

#include "client/foundation/running/Singleton.hpp"

namespace Gushmere::Client {

// Named events for the publisher. This edition's provider tells nobody.
class AnalyticsFactory : public Singleton<AnalyticsFactory> {
public:
    void CustomEvent(const std::string&, const std::string&, const std::string&) {}  // event, parameter, value
};

}  // namespace Gushmere::Client
