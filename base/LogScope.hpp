#pragma once
#include "base/Log.hpp"

namespace Base {

// Hides all log lines except warnings and errors while it exists, for work that is repeated thousands of times. It
// affects all threads, so only one of them may use it at a time.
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
