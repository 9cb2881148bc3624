#include "base/Chance.hpp"

#include <openssl/rand.h>

#include <atomic>
#include <stdexcept>

namespace Base {
namespace {

uint64_t ReadSystemRandom() {
    uint64_t number = 0;
    if (RAND_bytes(reinterpret_cast<unsigned char*>(&number), sizeof number) != 1)
        throw std::runtime_error("no random numbers");
    return number;
}

std::atomic<RandomSource> source = ReadSystemRandom;

}  // namespace

uint64_t RandomBits() { return source.load()(); }

void SetRandomSource(RandomSource next) { source = next; }

}  // namespace Base
