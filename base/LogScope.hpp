#pragma once
#include "base/Log.hpp"

namespace Base {

// Hides all log lines except warnings and errors while it exists. Intended for work that is repeated thousands of
// times. Can't be nested.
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
