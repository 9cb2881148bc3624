#pragma once
#include <cstdlib>

// What whoever runs a test by hand asks for: PEOPLE=1000 runs so many.
inline unsigned ReadNumber(const char* name, unsigned otherwise) {
    const char* wanted = std::getenv(name);
    return wanted ? static_cast<unsigned>(std::atoi(wanted)) : otherwise;
}
