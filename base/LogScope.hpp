#pragma once
#include "base/Log.hpp"

namespace Base {

// While it lives, only warnings and worse are logged: for what is done thousands of times over. One at a time.
class OnlyWarnings {
public:
    OnlyWarnings();
    ~OnlyWarnings();
    OnlyWarnings(const OnlyWarnings&) = delete;
    OnlyWarnings& operator=(const OnlyWarnings&) = delete;

private:
    LogLevel before;
};

}  // namespace Base
