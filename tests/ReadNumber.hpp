#pragma once
#include <cstdlib>

// Reads a number from an environment variable, or returns `otherwise`. For example, PEOPLE=1000 makes a test simulate
// 1000 people.
inline unsigned ReadNumber(const char* name, unsigned otherwise) {
    const char* wanted = std::getenv(name);
    return wanted ? static_cast<unsigned>(std::atoi(wanted)) : otherwise;
}

// Returns the seed for a test's random numbers. GUSHMERE_SEED=7 changes the seeds of all tests. The variable `name`,
// such as PERSON=12, only changes the seed of one test.
inline unsigned ReadSeed(unsigned usual, const char* name = "") {
    constexpr unsigned Apart = 10'000;  // the step between seeds, because some tests use several consecutive ones
    return ReadNumber(name, usual + Apart * ReadNumber("GUSHMERE_SEED", 0));
}
