#pragma once
#include <cstdlib>

// What whoever runs a test by hand asks for: PEOPLE=1000 runs so many.
inline unsigned ReadNumber(const char* name, unsigned otherwise) {
    const char* wanted = std::getenv(name);
    return wanted ? static_cast<unsigned>(std::atoi(wanted)) : otherwise;
}

// Where a test's chance begins. GUSHMERE_SEED=7 leads all tests elsewhere, a name of his own only this one: PERSON=12.
inline unsigned ReadSeed(unsigned usual, const char* name = "") {
    constexpr unsigned Apart = 10'000;  // some tests try a few seeds from there on
    return ReadNumber(name, usual + Apart * ReadNumber("GUSHMERE_SEED", 0));
}
